/*
 * Sends values through encode and decode and expects equals back, then checks the rough count that
 * is taken without parsing.
 */
import { expect, test } from 'vitest'
import { countValues, decode, encode } from './wire'

test.each([
  ['dates in lists', [new Date(0), { at: new Date('2026-02-28T10:00:00Z') }]],
  ['an invalid date', new Date(Number.NaN)],
  ['undefined and null apart', { a: undefined, b: null, c: [undefined] }],
  ['numbers that JSON lacks', [Number.NaN, Infinity, -Infinity, -1.5]],
  ['documents that look like our own marks', { $date: 5, inner: { $$x: { $date: 'x', at: new Date(1) } } }],
])('%s survive the wire', (_, value) => expect(decode(encode(value))).toEqual(value))

// In the second, three commas, two brackets and one brace make 6; in the third, signs inside
// quotes don't count.
test.each([
  ['{"ping":1}', 1],
  ['[1,[2,{}],3]', 6],
  ['["a,[{\\",[","b"]', 2],
  ['['.repeat(1000), 1000],
])('%s has about %i values', (text, count) => expect(countValues(Buffer.from(text))).toBe(count))
