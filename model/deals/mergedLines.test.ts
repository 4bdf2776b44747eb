/*
 * Checks how the lines of an offer are merged from three states: stored, seen and sent. Lines are
 * written as short text, merged, and turned back into text, where brackets hold what a colleague
 * has made of the same line.
 */
import { expect, test } from 'vitest'
import { mergedLines } from './mergedLines'
import type { OfferItem } from './offers'

/** "tea 3" is three packets of tea. */
const linesOf = (text: string): OfferItem[] =>
  text
    .split(', ')
    .filter(Boolean)
    .map(line => ({ _id: line.split(' ')[0]!, count: Number(line.split(' ')[1]) }))
const textOf = ({ _id, count }: OfferItem) => `${_id} ${count}`

// Stored comes before sent; seen is "tea 1, nuts 1" in each row. In the last row tea went from 1
// to 5 in the store but was not sent, so it follows the sent nuts.
test.each([
  ['both stay where they touch different lines', 'tea 1, nuts 5', 'tea 2, nuts 1', 'tea 2, nuts 5'],
  ['what a colleague adds or takes out stays so', 'tea 1, figs 1', 'tea 2, nuts 1', 'tea 2, figs 1'],
  ['what he takes out himself goes', 'tea 1, nuts 1, figs 1', 'nuts 1', 'nuts 1, figs 1'],
  ['a save that comes twice changes nothing', 'tea 2, nuts 1', 'tea 2, nuts 1', 'tea 2, nuts 1'],
  ['of one line his own stands', 'tea 5, nuts 1', 'tea 2, nuts 1', 'tea 2 (tea 5), nuts 1'],
  ['his own line that a colleague takes out comes back', 'nuts 1', 'tea 2, nuts 1', 'tea 2 (gone), nuts 1'],
  ['what somebody works on is not taken out unseen', 'tea 5, nuts 1', 'nuts 1', 'nuts 1, tea 5 (tea 5)'],
])('%s', (_, stored, sent, expected) => {
  const merged = mergedLines(linesOf(stored), linesOf('tea 1, nuts 1'), linesOf(sent))
  const said = merged.map(({ line, theirs }) => {
    // `undefined` means no conflict and null a line taken out, so a check for truth alone would
    // mix them up.
    const other = theirs === undefined ? '' : ` (${theirs ? textOf(theirs) : 'gone'})`
    return textOf(line) + other
  })
  expect(said.join(', ')).toBe(expected)
})
