/*
 * Checks with a table what numberToDial makes of typed text: '*21#' gives nothing, since a code
 * needs a digit first.
 */
import { expect, test } from 'vitest'
import { numberToDial } from './numberToDial'

test.each([
  ['+994 50 123 45 67', '0501234567'],
  ['(051) 014-90-04', '0510149004'],
  ['+7 950 123 45 67', '0079501234567'],
  ['103', '103'],
  ['103*5#', '103*5#'],
  ['*21#', ''],
  ['Aysel', ''],
])('"%s" is dialled as "%s"', (typed, dialled) => expect(numberToDial(typed)).toBe(dialled))
