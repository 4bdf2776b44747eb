/*
 * Checks the test that `wordTest` builds, across spellings, word order, units and phone numbers.
 */
import { expect, test } from 'vitest'
import { wordTest } from './words'

// "1,5" stays one word, as its comma stands between digits, so separate 5 and 1 do not match. A
// lone comma asks nothing and fits any text.
test.each([
  ['Püstə, 250 q', '250 pus', true],
  ['Püstə, 250 q', 'püstə 250 ', true],
  ['Püstə, 250 q', '250, PÜSTƏ', true],
  ['Püstə, 250 q', 'pus 250q', true],
  ['Püstə, 250 q', 'püstə,250', true],
  ['Su, 1,5 l', 'su 1,5l', true],
  ['Su, 5 l, 1 ədəd', 'su 1,5', false],
  ['Püstə, 250 q', '500 pus', false],
  ['Səlimov Rauf', 'rauf selimov', true],
  ['IŞIQ və İşçi', 'isiq isci', true],
  ['Çiçək Öğün', 'cicek ogun', true],
  ['Seki', 'Şəki', true],
  ['Ёлка', 'елк', true],
  ['A.C. partners', 'a.c', true],
  ['abc', 'a.c', false],
  ['100% (.*[', '(.*[', true],
  ['Anything', ' , ', true],
  ['Səlimov 0501234567', 'selimov +994 (50) 123-45', true],
  ['0501234567', '050-123 45', true],
  ['0501234567', '055 123 45', false],
])('"%s" has "%s": %s', (text, typed, found) => expect(wordTest(typed)(text)).toBe(found))
