/*
 * Checks how stored entries become form rows and how rows become entries again, with spaces,
 * blanks and unchosen types.
 */
import { expect, test } from 'vitest'
import { collectEntries, newRow, valueRows } from './valueRows'

test('a form opens with the stored entries, or with one empty row', () => {
  expect(valueRows('phones', [{ type: 'extension', number: ' 12' }])).toMatchObject([
    { type: 'extension', text: ' 12' },
  ])
  expect(valueRows('social')).toMatchObject([{ type: 'facebook', text: '' }])
})

test('rows become entries in their order; empty and blank ones are dropped', () => {
  const row = (text: string, type = '') => ({ key: text, type, text })
  // The last row has no type, so it gets `work`; the phone number keeps its outer spaces.
  expect(collectEntries('phones', [row(''), row('  '), row(' 050 123 ', 'mobile'), row('012')])).toEqual([
    { type: 'mobile', number: ' 050 123 ' },
    { type: 'work', number: '012' },
  ])
  expect(collectEntries('emails', [row(' a@b.az ', 'other')])).toEqual([{ type: 'other', value: 'a@b.az' }])
  // `newRow` leaves the type empty here, and collecting fills in `facebook`.
  expect(collectEntries('social', [{ ...newRow('social'), text: '@ann' }])).toEqual([
    { type: 'facebook', link: '@ann' },
  ])
})
