import { dialledPart } from './phones'

/** What keyboards lack or people leave out is typed as the letter that looks like it. */
const alike: Record<string, string> = { ə: 'e', ı: 'i', ş: 's', ç: 'c', ğ: 'g', ö: 'o', ü: 'u', ё: 'е', '\u0307': '' }

const isPlain = /^[\0-\x7f]*$/

/** A text as it is searched: without case, and with one letter for all that are typed for one another. */
export function searchable(text: string): string {
  const lower = text.toLowerCase()
  if (isPlain.test(lower)) return lower
  return lower.normalize('NFC').replace(/[^\0-\x7f]/g, letter => alike[letter] ?? letter)
}

/** A comma is a part of a number, and otherwise ends a word. */
const wordsOf = (text: string) => searchable(text).match(/(?:[^\s\0,]|(?<=\d),(?=\d))+/g) ?? []

/** "250q" for what is written "250 q". */
const withUnitsApart = (typed: string) => typed.replace(/(?<!\S)(\d[\d.,]*)(\p{L}{1,3})(?!\S)/gu, '$1 $2')

/** The text with each phone number as one word, however it is spaced. */
export const withNumbersWhole = (typed: string) => typed.replace(/\+?\(?\d[\d\s().-]*\d/g, dialledPart)

/**
 * The words that a text has to have, in any order; a phone number is one word or several. Nothing for a text that asks
 * nothing.
 */
export function readingsOf(typed: string): string[][] {
  const readings = new Set([typed, withNumbersWhole(typed), withUnitsApart(typed)])
  return [...readings].map(wordsOf).filter(words => words.length > 0)
}

/** The test that a text passes which has all that is typed. */
export function wordTest(typed: string): (text: string) => boolean {
  const readings = readingsOf(typed)
  if (readings.length === 0) return () => true
  return text => {
    const searched = searchable(text)
    return readings.some(words => words.every(word => searched.includes(word)))
  }
}
