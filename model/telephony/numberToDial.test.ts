import { expect, test } from 'vitest'
import { numberToDial, withoutLast } from './numberToDial'

test.each([
  ['+994 50 123 45 67', '0501234567'],
  ['(051) 014-90-04', '0510149004'],
  ['+7 950 123 45 67', '0079501234567'],
  ['103', '103'],
  ['103*5#', '103*5#'],
  ['*21#', ''],
  ['Aysel', ''],
])('"%s" is dialled as "%s"', (typed, dialled) => expect(numberToDial(typed)).toBe(dialled))

test.each([
  ['1020', '0'],
  ['0102', '0'],
  ['102', '102'],
  ['050 102 33 44', '050 102 33 44'],
])('after a call to 102, "%s" in its field becomes "%s"', (typed, next) => expect(withoutLast(typed, '102')).toBe(next))
