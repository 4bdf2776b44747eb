/*
 * Checks how a sent list is merged with one that others have changed meanwhile, first by entries
 * written as letters, then by whole forms.
 */
import { expect, test } from 'vitest'
import { mergedChanges, mergedList } from './mergedChanges'

// The columns after the title are stored, seen, sent and merged. In the second row `b` is new at
// index 1 of what was sent, so it goes before `x`.
test.each([
  ['nobody else was there', 'a b', 'a b', 'c b d', 'c b d'],
  ['both add one', 'a x', 'a', 'a b', 'a b x'],
  ['both add the same, or the save comes twice', 'a b', 'a', 'a b', 'a b'],
  ['both change the first', 'x b', 'a b', 'c b', 'c x b'],
  ['one removes what stands beside the other one', 'a b x', 'a b', 'b', 'b x'],
  ['what was removed meanwhile does not come back', 'b', 'a b', 'a b c', 'b c'],
  ['one of two that are alike is removed', 'a a x', 'a a', 'a', 'a x'],
  ['another becomes the first here', 'a b x', 'a b', 'b a', 'b a x'],
  ['another became the first there', 'b a', 'a b', 'a b c', 'b a c'],
])('%s', (_, stored, seen, sent, merged) => {
  const list = (names: string) => names.split(' ').map(number => ({ type: 'work', number }))
  expect(mergedList(list(stored), list(seen), list(sent))).toEqual(list(merged))
})

test('a list of which nobody says what was seen, and what is no list, is stored as it was sent', () => {
  const stored = { tagIds: ['new'], emails: ['new'], post: 'Cook' }
  const sent = { tagIds: ['mine'], emails: ['mine'], post: 'Chef' }
  // Nothing was seen in `emails`, so `mine` counts as added at index 0, before `new`.
  expect(mergedChanges(stored, { emails: [], post: '' }, sent)).toEqual({ ...sent, emails: ['mine', 'new'] })
})
