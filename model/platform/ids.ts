const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'
/** Nobody takes one of these for another. */
const clearLetters = letters.replace(/[lIO0]/g, '')

/** Drawn in one go: a product may have a hundred thousand places, each with an id of its own. */
let drawn = new Uint8Array()
let used = 0

function randomByte(): number {
  if (used === drawn.length) {
    drawn = crypto.getRandomValues(new Uint8Array(4096))
    used = 0
  }
  return drawn[used++]!
}

/** Random letters and digits, good enough for a secret. */
export function randomText(length: number, from = letters): string {
  let text = ''
  while (text.length < length) {
    const byte = randomByte()
    // Only whole rounds of the alphabet, else its first letters would come more often.
    if (byte < 4 * from.length) text += from[byte % from.length]
  }
  return text
}

/** The id of a new record. The form makes it, so a save that is sent twice stores one record. */
export const newId = () => randomText(17)

export const newTenantId = () => `A${newId()}S`

/** The number of an expense report, short enough to read out. */
export const newReportNumber = () => `${randomText(3, clearLetters)}-${randomText(3, clearLetters)}`

/** A whole number with exactly so many digits: a barcode for a product that has none. */
export const getRandomNumber = (digits: number) => Math.floor(10 ** (digits - 1) * (1 + 9 * Math.random()))
