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

const wordsOf = (text: string) => searchable(text).match(/[^\s\0]+(?<!,)/g) ?? []

/**
 * The words that a text has to have, in any order; a phone number is one word, however it is spaced, or several. Nothing
 * for a text that asks nothing.
 */
export function readingsOf(typed: string): string[][] {
  const dialled = typed.replace(/\+?\(?\d[\d\s().-]*\d/g, dialledPart)
  const readings = dialled === typed ? [typed] : [typed, dialled]
  return readings.map(wordsOf).filter(words => words.length > 0)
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
