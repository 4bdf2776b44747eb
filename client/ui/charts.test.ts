import { expect, test } from 'vitest'
import { barsOf, type Plot, roundSteps, sliceOf } from './charts'

test.each([
  [0, 0, [0, 1]],
  [0, 4, [0, 1, 2, 3, 4]],
  [0, 27, [0, 5, 10, 15, 20, 25, 30]],
  [0, 103_625.74, [0, 30_000, 60_000, 90_000, 120_000]],
  [0, 3999, [0, 1000, 2000, 3000, 4000]],
  // More was given back than taken in.
  [-130, 40, [-150, -100, -50, 0, 50]],
])('from %s to %s in round steps', (least, most, steps) => expect(roundSteps(least, most)).toEqual(steps))

test('a loss hangs below the line of 0, and where nothing was stands nothing', () => {
  const plot = { apart: 10, xOf: (index: number) => index * 10 + 5, yOf: (value: number) => 100 - value } as Plot
  const ends = (values: number[]) =>
    [...barsOf(plot, values).matchAll(/M\S+ (\S+?)V([\d.]+)/g)].map(([, ...ends]) => ends)
  expect(ends([40, 0, -30])).toEqual([
    ['100', '62'],
    ['100', '130'],
  ])
})

test('a slice that is the whole still has an outline', () => {
  const [, start, end] = /^M(\S+ \S+)A.* (\S+ \S+)L/.exec(sliceOf(0, 1, 50))!
  expect(end).not.toBe(start)
})
