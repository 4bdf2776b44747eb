/**
 * In whole cents, halves away from zero, so that a refund is as much as the payment was. Binary fractions carry noise in
 * their last digits, which must not decide: 1.005 is 1.01.
 */
export function centsOf(amount: number): number {
  const cents = Math.abs(amount) * 100
  const whole = Math.round(cents)
  // Only halves need the slow way: figures ask for a million amounts at once.
  const isHalf = Math.abs(cents - whole) > 0.49
  return Math.sign(amount) * (isHalf ? Math.round(Number(cents.toPrecision(15))) : whole) || 0
}

export const roundToTwo = (amount: number) => centsOf(amount) / 100

/** What amounts add up to: many small ones make no crumbs. */
export function sumOf(amounts: Iterable<number>): number {
  let cents = 0
  for (const amount of amounts) cents += centsOf(amount)
  return cents / 100
}

/** The price with its tax, as text with two decimals. */
export const findPriceBasedOnTaxRate = (price: number | string, percent: number | string) =>
  roundToTwo(Number(price) * (1 + Number(percent) / 100)).toFixed(2)

// Reading and showing

/** "1.234,50", "1,234.50" and "1,234,567": as amounts stand in lists and on receipts, to be copied from there. */
const withThousands = /^[-−]?\d{1,3}([.,])\d{3}((\1\d{3})+|(\1\d{3})*(?!\1)[.,]\d{1,2})$/

/**
 * The amount that somebody typed: "12,5", "12.5", ".5", "1 234,50", "1.234,50" and "-3". Before exactly three last digits a
 * sign means what it does in the language: "1,234" is 1234 in English, and 1.23 in Azerbaijani.
 */
export function readAmount(text: string, language: string): number | undefined {
  const copied = text.trim()
  const [thousands] = signs[language] ?? signs.en!
  const isThousand = /^[-−]?[1-9]\d{0,2}[.,]\d{3}$/.test(copied) && copied.at(-4) === thousands
  const plain = isThousand || withThousands.test(copied) ? copied.replace(/[.,](?=\d{3})/g, '') : copied
  const typed = plain.replace(/(\d)[\s'](?=\d{3}(?!\d))/g, '$1')
  if (!/^[-−]?(\d+([.,]\d{1,3})?|[.,]\d{1,3})$/.test(typed)) return undefined
  return roundToTwo(Number(typed.replace(',', '.').replace('−', '-')))
}

/** The percentage that somebody typed. Nobody means thousands, and some taxes have three decimals: 8.875 %. */
export function readPercent(text: string): number | undefined {
  const typed = text.trim().replace(',', '.').replace('−', '-')
  return /^-?(\d+(\.\d{1,3})?|\.\d{1,3})$/.test(typed) ? Number(typed) : undefined
}

/** So large that nobody has it, and small enough for sums to be exact. */
export const largestAmount = 1e12

/** What stands between thousands, and before the cents. Browsers know it for some languages only, and take long to look. */
const signs: Record<string, [thousands: string, cents: string]> = {
  az: ['.', ','],
  en: [',', '.'],
  ru: ['\u00a0', ','],
}

function written(digits: string, language: string) {
  const [whole = '', rest] = digits.split('.')
  const [thousands, cents] = signs[language] ?? signs.en!
  return whole.replace(/\B(?=(\d{3})+$)/g, thousands) + (rest ? cents + rest : '')
}

/** 1234567 as "1,234,567", or as the language writes it. */
export const addCommaAfter3Number = (number = 0, language = 'en') => written(String(number), language)

/** An amount as it stands in a field where somebody may change it: "2700" and "2700.80". */
export const plainAmount = (amount?: number, language = 'en') =>
  amount === undefined ? '' : Number.isInteger(amount) ? String(amount) : plainCents(amount, language)

/** The amount with its cents: "2700.00". */
export const plainCents = (amount = 0, language = 'en') =>
  amount.toFixed(2).replace('.', (signs[language] ?? signs.en!)[1])

/** Money has two decimals wherever it has cents: "2,700" and "2,700.80". */
export function showAmount(amount = 0, language = 'en') {
  const rounded = roundToTwo(amount)
  return written(Number.isInteger(rounded) ? String(rounded) : rounded.toFixed(2), language)
}

/** Where amounts stand below each other, each has its cents: "2,700.00". */
export const showCents = (amount = 0, language = 'en') => written(roundToTwo(amount).toFixed(2), language)
