const isPlain = /^[\0-\x7f]*$/

/**
 * Lets texts be compared without case in all three languages: Azerbaijani has a dotted and a dotless i, so "ŞƏKİ",
 * "Şəki" and "şəkı" become the same.
 */
export function fold(text: string): string {
  // Addresses, numbers and most ids: nothing but the case to care for
  if (isPlain.test(text)) return text.toLowerCase()
  return text.normalize('NFC').replace(/[İIı]/g, 'i').toLowerCase().replaceAll('\u0307', '')
}

const alphabet = 'abcçdeəfgğhxijkqlmnoöprsştuüvwyzабвгдеёжзийклмнопрстуфхцчшщъыьэюя'
const places = new Map([...alphabet].map((letter, index) => [letter.charCodeAt(0), 0x100 + index]))

const longestKey = 1000

/** A text whose plain comparison follows the Azerbaijani alphabet, with the Russian one after it. */
export function alphabetKey(text: string): string {
  // What is the same for so long may stand in any order.
  const folded = fold(text.slice(0, longestKey))
  const codes: number[] = []
  for (let index = 0; index < folded.length; index++) {
    const code = folded.charCodeAt(index)
    codes.push(places.get(code) ?? code)
  }
  return String.fromCharCode(...codes)
}

/** Some characters are pairs. Text that was cut inside one ends with half of it. */
export const withoutHalves = (text: string) => text.replace(/\p{Surrogate}/gu, '')
