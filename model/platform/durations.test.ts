import { expect, test } from 'vitest'
import { readDuration } from './durations'

test.each([
  ['20s', 20],
  ['10m', 600],
  ['1.5h', 5400],
  ['1,5 H', 5400],
  ['90', 90],
  ['', undefined],
  ['soon', undefined],
  ['10m 20s', undefined],
])('"%s" lasts %s seconds', (typed, seconds) => expect(readDuration(typed)).toBe(seconds))
