import type { CompanyRecord } from 'model/companies/companies'
import type { ContactRecord } from 'model/contacts/contacts'
import { fold } from 'model/platform/letters'
import { cleanNumber, numbersIn } from 'model/platform/phones'
import { fileDates } from 'model/record/fileDates'

/** What stands in the file and does not arrive, or not whole. */
export interface Told {
  type: 'leftOut' | 'lostLetters'
  /** The key of the field, or the name that the company gave it. */
  name: string
  value: string
}
export type Tell = (value: string, type?: Told['type']) => void

export interface Value {
  text: string
  /** The kind of phone, e-mail address or profile. */
  type?: string
}

/** What the record is so far that a row becomes. */
export type Row = ContactRecord | CompanyRecord

/** What the cells of a field come to. */
export type Meaning = (values: Value[], tell: Tell, row?: Row) => unknown

/** What Excel has written in place of a value: a long number that it rounds, a column too narrow, a formula that fails. */
export const isRuined = (text: string) => /^\d([.,]\d+)?E\+\d+$|^#+$|^#([\p{L}/0]+[!?]|N\/A|Н\/Д)$/iu.test(text)

/** In lists typed by hand, a dash says that there is nothing. */
export const saysAnything = (text: string) => /[^\p{P}\s]/u.test(text)

/** What programs and people write where there is nothing. Words that are names, too, such as "Nil", are missing here. */
const nothing = new Set(
  `0, null, none, undefined, n/a, \\n, no, unknown, not specified, empty, blank,
  yox, yoxdur, yoxdu, boş, naməlum, məlum deyil, bilinmir, qeyd olunmayıb, yok, yoktur, bilinmiyor, belirtilmemiş,
  нет, нету, н/д, неизвестно, не указано, не указан, не указана, пусто, отсутствует`
    .split(/,\s+/)
    .map(fold),
)

/** "(null)" says as little as "NULL". */
export const saysNothing = (text: string) => nothing.has(fold(text.replace(/^[(<[]|[)>\]]$/g, '')))

export const partsOf = (text: string) =>
  text
    .split(/[,;\n]|:::| \/ /)
    .map(part => part.trim())
    .filter(saysAnything)

/** A letter that its code page lacks is a question mark; Excel's plain "CSV" has none for ə. */
const lostLetter = /[\uFFFD\x80-\x9F]|\?\p{L}|(?<!\S)\?{2}/u

export function wholeText(text: string, tell: Tell): string {
  // In an address, a question mark is one.
  if (lostLetter.test(text) && !text.includes('/')) tell(text, 'lostLetters')
  return text
}

/** Nobody has more phones, and a cell may hold thousands. */
const mostEntries = 100

/** Each cell may hold several. */
const entries =
  (key: string, foundIn: (text: string, tell: Tell) => string[]): Meaning =>
  (values, tell) => {
    const all = values.flatMap(({ text, type }) => foundIn(text, tell).map(found => ({ type, [key]: found })))
    for (const entry of all.slice(mostEntries)) tell(entry[key]!)
    return all.slice(0, mostEntries)
  }

const longestNumber = 15
const shortestWhole = 7
/** "994,501,234,567.00" is how a sheet writes large numbers. */
const asAmount = /^((?:994,\d{3}|[5-9]\d\d),\d{3},\d{3})(?:\.0+)?$/

function phonesIn(text: string, tell: Tell): string[] {
  const amount = asAmount.exec(text)?.[1]
  const numbers = partsOf(amount?.replaceAll(',', '') ?? text).flatMap(numbersIn)
  const hasWhole = numbers.some(number => cleanNumber(number).length >= shortestWhole)
  return numbers.filter(number => {
    const { length } = cleanNumber(number)
    // "404-55-66/67" has another number, but not all of it.
    const isNumber = length > 0 && length <= longestNumber && (length >= 5 || !hasWhole)
    if (!isNumber) tell(number)
    return isNumber
  })
}

const part = String.raw`[^\s<>()[\]"'|/\\:@]{1,250}`
const address = new RegExp(`${part}@${part}`, 'g')

const addressesIn = (text: string, tell: Tell): string[] =>
  partsOf(text).flatMap(one => {
    const found = one.match(address) ?? []
    if (found.length === 0) tell(one)
    return found
  })

/** A link leads somewhere. */
const withoutNothing = (links: string[], tell: Tell) =>
  links.filter(link => {
    if (saysNothing(link)) tell(link)
    return !saysNothing(link)
  })

export const cellMeanings: Record<string, Meaning> = {
  phones: entries('number', phonesIn),
  emails: entries('value', addressesIn),
  social: entries('link', (text, tell) => withoutNothing(partsOf(text), tell)),
  web_site([value], tell) {
    const sites = value!.text.split(/[\s;]+|, |:::/).filter(saysAnything)
    const [site, ...others] = withoutNothing(sites, tell)
    for (const other of others) tell(other)
    return site
  },
}

/** How programs say that nobody has entered one: "0/0/00" in Outlook, "00.01.1900" in Excel, "01.01.0001" in others. */
const noDate = /^[0\s./:-]*$|(?<!\d)(0001|1899|1900|4501)(?!\d)/
/** Phones and Google keep birthdays without their year: "--12-24". */
const dayAlone = /^\W*\d{1,2}\W\d{1,2}\W*$/

/** Reads the dates of a file that writes them in this format; one that cannot be read is no valid date. */
export function datesLike(format: string): Meaning {
  const dates = fileDates(format)
  return ([value], tell) => {
    const { text } = value!
    if (noDate.test(text)) return undefined
    if (dayAlone.test(text) || !/\d/.test(text)) return void tell(text)
    return dates?.read(text) ?? new Date(Number.NaN)
  }
}
