/** To the cent, halves upwards. Binary fractions carry noise in their last digits, which must not decide: 1.005 is 1.01. */
export const roundToTwo = (amount: number) => Math.round(Number((amount * 100).toPrecision(15))) / 100

/** The price with its tax, as text with two decimals. */
export const findPriceBasedOnTaxRate = (price: number | string, percent: number | string) =>
  roundToTwo(Number(price) * (1 + Number(percent) / 100)).toFixed(2)

const grouped = new Intl.NumberFormat('en-US', { maximumFractionDigits: 20 })

/** 1234567 as "1,234,567". */
export const addCommaAfter3Number = (amount = 0) => grouped.format(amount)
