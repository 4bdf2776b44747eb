/*
 * Checks `linkedDiff` with lists written as words, including a repeated pick that must count once.
 */
import { expect, test } from 'vitest'
import { linkedDiff } from './linkedDiff'

test.each([
  ['nothing was touched', 'a b', 'a b', 'a b', '', ''],
  ['one is replaced and one taken away', 'a b c', 'd c', 'd c', 'a b', 'd'],
  ['one is picked in two rows', 'a', 'b a b', 'b a', '', 'b'],
])('%s', (_, shown, picked, chosen, removed, added) => {
  // Splitting an empty string gives [''], so the filter is needed to get an empty list.
  const list = (ids: string) => ids.split(' ').filter(Boolean)
  const diff = { chosen: list(chosen), removed: list(removed), added: list(added) }
  expect(linkedDiff(list(shown), list(picked))).toEqual(diff)
})
