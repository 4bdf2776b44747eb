/*
 * Drives `ClockWatch` with two invented clocks and compares what it says at five checks, 35
 * minutes apart, with the expected row.
 */
import { expect, test, vi } from 'vitest'
import { ClockWatch } from './clock'

const minute = 60_000
const day = 24 * 60 * minute

// Each pair in `set` moves the clock by `by` just before the check with index `after`. A jump
// noticed at check 1 is still doubted at check 2, after 35 minutes, and believed at check 3, after
// 70.
test.each<{ what: string; set: [after: number, by: number][]; right: boolean[] }>([
  { what: 'a night in which the machine slept', set: [], right: [true, true, true, true, true] },
  { what: 'a clock that was an hour late', set: [[1, 60 * minute]], right: [true, true, true, true, true] },
  {
    what: 'a clock that is two years ahead for a moment',
    set: [
      [1, 730 * day],
      [2, -730 * day],
    ],
    right: [true, false, true, true, true],
  },
  { what: 'a clock that was wrong at the start', set: [[1, 20_000 * day]], right: [true, false, false, true, true] },
  {
    what: 'a clock that goes on jumping',
    set: [
      [1, 10 * day],
      [3, 10 * day],
    ],
    right: [true, false, false, false, false],
  },
])('$what', ({ set, right }) => {
  vi.spyOn(console, 'error').mockReturnValue()
  let [now, sinceStart] = [new Date(2026, 0).getTime(), 0]
  const watch = new ClockWatch({ now: () => now, sinceStart: () => sinceStart })
  const told = right.map((_, index) => {
    for (const [after, by] of set) if (after === index) now += by
    const isRight = watch.isRight()
    now += 35 * minute
    sinceStart += 35 * minute
    return isRight
  })
  expect(told).toEqual(right)
})
