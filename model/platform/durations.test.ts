/*
 * Parses typed durations into seconds and writes numbers back as clock text, with one row of input
 * and expected output per case.
 */
import { expect, test } from 'vitest'
import { durationText, hoursText, readDuration } from './durations'

test.each([
  ['20s', 20],
  ['10m', 600],
  ['1.5h', 5400],
  ['1,5 H', 5400],
  ['90', 90],
  ['', undefined],
  ['soon', undefined],
  ['10m 20s', undefined],
  ['10 мин', 600],
  ['2Ч', 7200],
  ['5dəq', 300],
])('"%s" lasts %s seconds', (typed, seconds) => expect(readDuration(typed)).toBe(seconds))

// Rounding comes before the split, so 3599.6 becomes 3600 and carries into the hour instead of
// showing 60 seconds.
test.each([
  [0, '00:00:00'],
  [75, '00:01:15'],
  [3599.6, '01:00:00'],
  [101 * 3600 + 59, '101:00:59'],
])('%d seconds are written as %s', (seconds, text) => expect(durationText(seconds)).toBe(text))

test('a task of 75 minutes says 01:15', () => expect(hoursText(75)).toBe('01:15'))
