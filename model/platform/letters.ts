/**
 * Lets texts be compared without case in all three languages: Azerbaijani has a dotted and a dotless i, so "ŞƏKİ",
 * "Şəki" and "şəkı" become the same.
 */
export function fold(text: string): string {
  return text.normalize('NFC').replace(/[İIı]/g, 'i').toLowerCase().replaceAll('\u0307', '')
}

export const containsText = (text: string | undefined, wanted: string) => !!text && fold(text).includes(fold(wanted))

const alphabet = 'abcçdeəfgğhxijkqlmnoöprsştuüvwyzабвгдеёжзийклмнопрстуфхцчшщъыьэюя'
const places = new Map([...alphabet].map((letter, place) => [letter, String.fromCharCode(0x100 + place)]))

/** A text whose plain comparison follows the Azerbaijani alphabet, with the Russian one after it. */
export function alphabetKey(text: string): string {
  let key = ''
  for (const letter of fold(text)) key += places.get(letter) ?? letter
  return key
}

/** Some characters are pairs. Text that was cut inside one ends with half of it. */
export const withoutHalves = (text: string) => text.replace(/\p{Surrogate}/gu, '')
