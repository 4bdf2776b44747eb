/*
 * Checks how lanesOf spreads overlapping spans, and that its answers keep the order of the input.
 */
import { expect, test } from 'vitest'
import { lanesOf } from './lanes'

// 540–720 starts first and takes lane 0; at 660 lane 1 is free again; at 720 all have ended.
test('only what overlaps shares the width, and a lane that is free again is taken', () => {
  const places = lanesOf([
    { from: 600, to: 660 },
    { from: 540, to: 720 },
    { from: 660, to: 700 },
    { from: 720, to: 780 },
  ])
  expect(places).toEqual([
    { lane: 1, lanes: 2 },
    { lane: 0, lanes: 2 },
    { lane: 1, lanes: 2 },
    { lane: 0, lanes: 1 },
  ])
})
