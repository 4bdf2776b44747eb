/*
 * Checks `fittingWidths` with too little room, with plenty, and with too little even for the least
 * widths.
 */
import { expect, test } from 'vitest'
import { fittingWidths, totalWidth } from './widths'

const columns = (width: number, ...keys: string[]) => keys.map(key => ({ key, width }))

test('dates and numbers stay whole where room is short: the longest texts give way, and fill the room', () => {
  const uncut = { name: 340, emails: 210, phones: 150, createdAtDate: 132, createdAt: 179 }
  const widths = fittingWidths(columns(187, ...Object.keys(uncut)), uncut, 800)
  expect(widths.slice(2)).toEqual([150, 132, 179])
  // The spare room is shared out to 800, then five widths are rounded down by less than a pixel
  // each.
  expect(totalWidth(widths)).toBeGreaterThan(795)
  expect(totalWidth(widths)).toBeLessThanOrEqual(800)
})

test('with room to spare each column has its usual width, and a long text more; the rest stays empty', () => {
  const widths = fittingWidths(columns(187, 'name', 'phones'), { name: 390, phones: 120 }, 1200)
  expect(widths).toEqual([390, 187])
})

test('what can never fit scrolls, at widths that can be read', () => {
  const many = columns(252, ...Array.from({ length: 9 }, (_, index) => `text${index}`))
  const uncut = Object.fromEntries(many.map(({ key }) => [key, 300]))
  // Even at 164 each, nine columns need 1476 of the 1000 pixels, so the fallback of 220 applies.
  expect(fittingWidths(many, uncut, 1000)).toEqual(many.map(() => 220))
})
