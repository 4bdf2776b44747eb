/*
 * Compares names by their folded form, then sorts them by keys in place of the letters themselves.
 */
import { expect, test } from 'vitest'
import { alphabetKey, fold } from './letters'

test.each([
  ['Şəki MMC', 'ŞƏKİ MMC', true],
  ['INFO Servis', 'info servis', true],
  ['Qızıl Ulduz', 'QIZIL ULDUZ', true],
  ['Ёлка', 'ёЛКА', true],
  ['Şəki', 'Seki', false],
])('%s is called %s: %s', (a, b, same) => expect(fold(a) === fold(b)).toBe(same))

test('names stand in the order of the Azerbaijani alphabet', () => {
  const names = ['Яна', 'Zəhra', 'Əli', 'Xəyal', 'Çinarə', 'Elvin', 'Iqbal', 'Cavid', 'Həsən', '2K']
  // Alphabet letters get codes from 0x100 upwards while digits keep theirs, so "2K" comes first
  // and "Ç" directly after "C".
  const byKey = (a: string, b: string) => (alphabetKey(a) < alphabetKey(b) ? -1 : 1)
  expect(names.sort(byKey)).toEqual([
    '2K',
    'Cavid',
    'Çinarə',
    'Elvin',
    'Əli',
    'Həsən',
    'Xəyal',
    'Iqbal',
    'Zəhra',
    'Яна',
  ])
})
