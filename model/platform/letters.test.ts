import { expect, test } from 'vitest'
import { alphabetKey, containsText } from './letters'

test.each([
  ['Şəki MMC', 'ŞƏKİ', true],
  ['INFO Servis', 'info', true],
  ['Qızıl Ulduz', 'QIZIL', true],
  ['Ёлка', 'ёЛ', true],
  ['Şəki', 'seki', false],
  [undefined, '', false],
])('%s contains %s: %s', (text, wanted, found) => expect(containsText(text, wanted)).toBe(found))

test('names stand in the order of the Azerbaijani alphabet', () => {
  const names = ['Яна', 'Zəhra', 'Əli', 'Xəyal', 'Çinarə', 'Elvin', 'Iqbal', 'Cavid', 'Həsən', '2K']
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
