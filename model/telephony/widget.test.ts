/*
 * Checks the offered days, the chosen moment, the call at once and the match of pages. The moment
 * is passed in, so no result hangs on the real clock.
 */
import { expect, test } from 'vitest'
import { canCallNow, chosenMoment, isPageUnder, openDays } from './widget'

/** Thursday, 14:30 in Baku. */
const now = Date.parse('2026-12-24T10:30:00Z')
/**
 * Keys are weekdays from 1 for Monday to 7 for Sunday, so the hour under 7 falls on 27 December.
 */
const schedule = { 4: ['14:00', '15:00'], 5: ['09:00'], 7: ['20:00'] }

test('a visitor is offered what is left of the coming days, by the clock of the company', () => {
  // At 14:30 the hour 14:00 has begun and is left out; Friday keeps all its hours.
  expect(openDays({ schedule }, now).map(({ day, hours }) => [day, ...hours])).toEqual([
    ['2026-12-24', '15:00'],
    ['2026-12-25', '09:00'],
    ['2026-12-27', '20:00'],
  ])
  expect(chosenMoment({ schedule }, '2026-12-25', '09:00', now)).toEqual(new Date('2026-12-25T05:00:00Z'))
  expect(chosenMoment({ schedule }, '2026-12-24', '14:00', now)).toBeUndefined()
})

// 14:30 counts as the hour 14:00, which is in the schedule; two hours later it is 16:00, which is
// not.
test.each([
  ['somebody is there in working hours', { online: true }, now, true],
  ['nobody is there', { online: false }, now, false],
  ['the day is over', { online: true }, now + 2 * 3_600_000, false],
])('a call at once, when %s: %s', (_, who, moment, can) => {
  expect(canCallNow({ schedule, assigned: [{ userId: 'ann', ...who }] }, moment)).toBe(can)
})

test.each([
  ['https://shop.example/', 'https://shop.example/tea?x=1', true],
  ['http://shop.example', 'https://shop.example/', true],
  ['https://shop.example/tea', 'https://shop.example/teapots', false],
  ['https://shop.example', 'https://shop.example.evil/', false],
  ['https://shop.example', 'https://other.example/https://shop.example', false],
  ['nonsense', 'nonsense', false],
])('of the pages of %s, %s is one: %s', (address, page, is) => expect(isPageUnder(page, [address])).toBe(is))
