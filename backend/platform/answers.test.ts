/*
 * Tries what checkArgs lets through and how it refuses, and which dropped fields refuseLoss
 * objects to, mostly with small contracts built on the spot.
 */
import { methods } from 'model/api'
import { method } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { list, text } from 'model/platform/schema'
import { TagRecord } from 'model/record/dictionaries'
import { expect, test, vi } from 'vitest'
import { z } from 'zod'
import { checkArgs, refuseLoss } from './answers'

test.each([400, 300_000])('of %i wrong entries hardly any is looked at', count => {
  const read = vi.fn()
  // The getter counts how often an entry is read. One object fills all places of the list, so a
  // single counter covers them.
  const nonsense = Object.defineProperty({}, 'name', { get: read, enumerable: true })
  expect(() => checkArgs(method([list(TagRecord)], z.void()), [Array(count).fill(nonsense)])).toThrow()
  expect(read.mock.calls.length).toBeLessThan(5)
})

// The first and the last year allowed are 1 and 9999. An invalid date compares false with both
// bounds, so the schema has to refuse it.
test.each([
  ['2026-06-01', true],
  ['0001-06-01', true],
  ['+010000-06-01', false],
  ['-000001-06-01', false],
  ['no date', false],
])('a deadline on %s is taken: %s', (day, isTaken) => {
  const check = () => checkArgs(methods.changeTaskDeadline, ['task', new Date(day)])
  if (isTaken) expect(check()).toHaveLength(2)
  else expect(check).toThrow()
})

test('whoever types too much hears how much fits', () => {
  const most = 20_000
  // One letter above the limit is enough, and the refusal has to carry the limit itself.
  const long = () => checkArgs(method([text({ max: most })], z.void()), ['a'.repeat(most + 1)])
  expect(long).toThrow(expect.objectContaining({ error: TolvanErrorReasons.longText(most) }))
})

// An unknown field that is empty loses nothing when it is dropped; "red" would be lost, so the
// whole form is refused.
test.each([
  [{ _id: 'expo', name: 'Expo' }, true],
  [{ _id: 'expo', name: 'Expo', colour: '' }, true],
  [{ _id: 'expo', name: 'Expo', colour: 'red' }, false],
])('a form of an earlier version that sends %o is saved as a whole: %s', (tag, isSaved) => {
  const sent = [[tag]]
  const check = () => refuseLoss(sent, checkArgs(method([list(TagRecord)], z.void()), sent))
  if (isSaved) check()
  else expect(check).toThrow(expect.objectContaining({ error: TolvanErrorReasons.invalidObject }))
})
