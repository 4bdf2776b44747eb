/*
 * Checks the numbers and texts behind the charts: axis steps, what is told at one place, and the
 * outlines of bars and slices, from whose path strings single coordinates are picked by pattern.
 */
import { expect, test } from 'vitest'
import { barsOf, type Plot, pointsAt, roundSteps, sliceOf } from './charts'

// From 0 to 27 a quarter is 6.75, which gives steps of 5, and the top rises to 30.
test.each([
  [0, 0, [0, 1]],
  [0, 4, [0, 1, 2, 3, 4]],
  [0, 27, [0, 5, 10, 15, 20, 25, 30]],
  [0, 103_625.74, [0, 30_000, 60_000, 90_000, 120_000]],
  [0, 3999, [0, 1000, 2000, 3000, 4000]],
  // More was given back than taken in.
  [-130, 40, [-150, -100, -50, 0, 50]],
])('from %s to %s in round steps', (least, most, steps) => expect(roundSteps(least, most)).toEqual(steps))

test.each([
  [
    'a dozen, and how many are left out',
    [...Array(20).keys()],
    ['19', '18', '17', '16', '15', '14', '13', '12', '11', '10', '9', '8', '+7'],
  ],
  ['no zeros', [0, -3, 0, 5], ['5', '-3']],
  ['one zero where nothing was', [0, 0], ['0']],
])('under the pointer stands %s', (_, values, told) => {
  const series = values.map(value => ({ name: 'somebody', colour: 'red', values: [value] }))
  const lines = pointsAt(0, { series, amountText: String })
  // The closing "+7" has an empty value, so its name is compared instead.
  expect(lines.map(({ name, value }) => value || name)).toEqual(told)
})

test('a loss hangs below the line of 0, and where nothing was stands nothing', () => {
  const plot = { apart: 10, xOf: (index: number) => index * 10 + 5, yOf: (value: number) => 100 - value } as Plot
  const ends = (values: number[]) =>
    [...barsOf(plot, values).matchAll(/M\S+ (\S+?)V([\d.]+)/g)].map(([, ...ends]) => ends)
  // 40 lies at 60, but its side stops at 62 to leave 2 for the round corner; a loss has none and
  // reaches 130.
  expect(ends([40, 0, -30])).toEqual([
    ['100', '62'],
    ['100', '130'],
  ])
})

test('a slice that is the whole still has an outline', () => {
  const [, start, end] = /^M(\S+ \S+)A.* (\S+ \S+)L/.exec(sliceOf(0, 1, 50))!
  expect(end).not.toBe(start)
})
