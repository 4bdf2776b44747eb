/**
 * Numbers of Azerbaijan: country code 994, then 9 digits, dialled with a 0 in front. Baku (area code 12) has 7-digit
 * numbers of its own. People type them in every spelling, so numbers are compared here and never as texts.
 */
const mobilePrefixes = ['50', '51', '55', '70', '77', '99']
const baku = '12'

const withoutZeros = (digits: string) => digits.replace(/^0+/, '')

/** The number itself, without an extension or a second number behind it: "(012) 404-55-66 ext. 12". */
function itselfIn(number: string): string {
  const parts = partsOf(number)
  return parts.find(part => figuresOf(part).length >= fewestDigits) ?? parts.join('')
}
/** The host of "sip:0501234567@10.0.0.1" has digits, too. */
const partsOf = (number: string) => numbersIn(number).flatMap(one => one.split(/@\S*|[\p{L}#,;:]+/u))

/** Whoever writes "+44 (0)20 7946 0958" dials the zero only at home; Italians dial theirs from everywhere. */
const homeZero = /^(\D*(?:\+|00)(?!39)\d{1,3}\D{0,2})\(0\)/
const figuresOf = (text: string) => text.replace(homeZero, '$1').replace(/\D/g, '')

/** The longest number of ours has 13 digits, with the zero that many write behind the country code. */
const mayBeSeveral = /[/\\|]|^(?:\D*\d){14}|^(?:\D*\d){11,13}$(?<=[–-] ?\d\d?)/

/** The digits of a number, with what may stand between them. */
const digits = (count: string) => String.raw`(?:[^\d\p{L}+]{0,3}\d)${count}(?!\d)`
const beginnings = [
  String.raw`(?:(?:\+|00)?994|0)${digits('{9}')}`,
  `[1-9]${digits('{6}')}`,
  String.raw`\+${digits('{9,15}')}(?=\s*(?:\+|$))`,
]
const wholeNumber = new RegExp(String.raw`(?<![\d+])\(?(?:${beginnings.join('|')})`, 'gu')

const parting = /[/\\|](?<=(?:\d[^\d/\\|]{0,3}){7}.)|[–-](?= ?\d\d?$)(?<=^\D*(?:(?:00)?994|0)(?:\D{0,3}\d){9} ?.)/

/**
 * Several numbers that somebody wrote into one field, each as it stands there. A slash parts them behind a whole number:
 * "050/777-45-67" is one. So does a dash in "012 404 55 66-67".
 */
export function numbersIn(text: string): string[] {
  if (!mayBeSeveral.test(text)) return [text.trim()]
  return text.split(parting).flatMap(part => {
    const found = mayBeSeveral.test(part) ? (part.match(wholeNumber) ?? []) : []
    return found.length > 1 && figuresOf(found.join('')) === figuresOf(part) ? found : part.trim()
  })
}

/** A number without country code, zeros and signs; a foreign one keeps all its digits, else it would be a local one. */
export function cleanNumber(number = ''): string {
  const digits = withoutZeros(figuresOf(itselfIn(number)))
  return /^9940?\d{9}$/.test(digits) ? withoutZeros(digits.slice(-9)) : digits
}

/** Numbers of Azerbaijan, in whatever spelling. */
const isLocal = (clean: string) => clean.length === 9 || clean.length === 7

/**
 * A number as we keep it, to be dialled again. One that does not begin with a country is dialled as people write it:
 * "8 912 345 67 89", "020 7946 0958".
 */
export function plainNumber(number = ''): string {
  const clean = cleanNumber(number)
  if (!clean || isLocal(clean)) return clean
  const typed = itselfIn(number)
  const digits = figuresOf(typed)
  return /^\D*\+/.test(typed) || digits.startsWith('00') ? `+${withoutZeros(digits)}` : withCountrySign(digits)
}

/** Whether a text is a whole phone number, in any spelling: "+994 50 123" is only half of one. */
export function isPhoneNumber(typed: string): boolean {
  if (!/^[\d\s()+./-]+$/.test(typed)) return false
  const { length } = cleanNumber(typed)
  const digits = withoutZeros(typed.replace(/\D/g, ''))
  const isNational = !/^\s*(\+|00)/.test(typed)
  if (digits.startsWith('994') && !(isNational && length === 9)) return digits.length >= 12 && length === 9
  // Those of Baku have no area code there, and then no 0 either.
  return length === 7 ? /^\s*[1-9]/.test(typed) : length >= 9 && length <= 15
}

/** The numbers of one field, each to be shown and reached by itself, unless names or a "-67" behind them would be lost. */
export function separateNumbers(text: string): string[] {
  const numbers = numbersIn(text)
  const rest = numbers.reduce((left, number) => left.replace(number, ''), text)
  return numbers.every(isPhoneNumber) && !/[^\s,;/\\|]/.test(rest) ? numbers : [text]
}

/** The same text for every spelling of one number, to keep and look up beside the number as it was typed. */
export function phoneKey(number?: string): string {
  const clean = cleanNumber(number)
  return clean && clean.length <= 7 ? baku + clean : clean
}

/** The keys of all numbers that stand in one field. */
export const phoneKeysIn = (text: string) => numbersIn(text).map(phoneKey).filter(Boolean)

export function samePhone(a?: string, b?: string): boolean {
  const key = phoneKey(a)
  return key !== '' && key === phoneKey(b)
}

/** What an exchange says of a number; nothing where it is withheld, which it calls "anonymous", "<unknown>" or "0". */
export const numberSaid = (said = '') => (cleanNumber(said) ? said : '')

/**
 * Exchanges name callers from abroad without the "+" before their country, and spreadsheets leave it out. Numbers at home
 * are shorter, but for an "8" before ten digits, with which Russians dial, and a 9 for an outside line before "050 …".
 */
export const withCountrySign = (said = '') =>
  /^(?!994|8\d{10}$|90\d{9}$)[1-9]\d{10,14}$/.test(said) ? `+${said}` : said

/** All numbers of an entry as one dials them here, to be found by any part of them. */
export function dialledNumbers(entry = ''): string[] {
  const numbers = partsOf(entry)
    .map(figuresOf)
    .filter(digits => digits.length >= fewestDigits)
  return (numbers.length > 0 ? numbers : [figuresOf(itselfIn(entry))])
    .map(phoneKey)
    .filter(Boolean)
    .map(key => (key.length === 9 ? `0${key}` : key))
}

/** The same for what somebody has typed of a number. */
export const dialledPart = (typed: string) =>
  figuresOf(typed)
    .replace(/^00/, '')
    .replace(/^9940?(?=\d)/, '0')
    // Longer ones are of other countries, and compared without it.
    .replace(/^0(?=\d{10})/, '')

/** How the keys of the numbers begin that somebody may be typing; none while it could still be anybody's. */
export function keyBeginnings(typed: string): string[] {
  return possibleKeys(typed).filter(beginning => beginning.length >= fewestDigits)
}
const fewestDigits = 5

function possibleKeys(typed: string): string[] {
  const digits = figuresOf(typed)
  const clean = withoutZeros(digits)
  if (/^0[1-9]/.test(digits)) return [clean]
  const afterCountry = withoutZeros(clean.replace(/^994/, ''))
  if (typed.trim().startsWith('+') || digits !== clean) return [afterCountry]
  return [clean, afterCountry, ...(clean.length <= 7 ? [baku + clean] : [])]
}

/** What to dial from Baku. */
export function getCallableNumber(number?: string): string {
  const clean = cleanNumber(number)
  if (clean.length !== 9) return plainNumber(number).replace('+', '00')
  return clean.startsWith(baku) ? clean.slice(2) : `0${clean}`
}

/** What a phone dials from anywhere. Short numbers, such as "103", are the same for all. */
export function phoneNumberToDial(number?: string): string {
  return isLocal(cleanNumber(number)) ? `+994${phoneKey(number)}` : plainNumber(number)
}

/** The number as people read it: "050 014 99 24". */
export function shownNumber(number = ''): string {
  const clean = cleanNumber(number)
  if (clean.length > 9) return plainNumber(number)
  if (clean.length === 9) return `0${clean}`.replace(/^(...)(...)(..)(..)$/, '$1 $2 $3 $4')
  return clean.length === 7 ? clean.replace(/^(...)(..)(..)$/, '$1 $2 $3') : number
}

/** The same for people from anywhere: "+994 50 014 99 24". */
export const fullNumber = (number?: string) => shownNumber(number).replace(/^0(?=\d\d )/, '+994 ')

/** Whether an SMS or a WhatsApp message can reach it. */
export function isLocalMobileNumber(number?: string): boolean {
  const clean = cleanNumber(number)
  return clean.length === 9 && mobilePrefixes.includes(clean.slice(0, 2))
}
