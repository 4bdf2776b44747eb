/*
 * Checks on two promises of the back-end's memory: caches that share one allowance push out each
 * other's entries, and a running total over a table equals a fresh sum.
 */
import { expect, test } from 'vitest'
import { Allowance, Recent } from './server/Recent'
import { Table } from './server/Table'

test('what is kept has an end in bytes: what was asked for longest ago goes, whoever keeps it', () => {
  const allowance = new Allowance(10_000)
  const [one, other] = [new Recent<string>(allowance), new Recent<string>(allowance)]
  one.set('a', 'a'.repeat(3_000))
  other.set('b', 'b'.repeat(3_000))
  one.set('c', 'c'.repeat(3_000))
  one.get('a')
  // The fourth text would make 12,000 of 10,000. `b` goes, though `a` is older, because `a` was
  // just read.
  other.set('d', 'd'.repeat(3_000))
  expect([one.get('a')?.length, other.get('b'), one.size]).toEqual([3_000, undefined, 2])
  // Over the limit by itself, it drives out everything else, `d` too, yet stays as the newest
  // entry.
  other.set('far too long', 'e'.repeat(20_000))
  expect([one.size, other.size]).toEqual([0, 1])
  other.delete('far too long')
  one.set('f', 'f'.repeat(9_000))
  expect([one.size, other.size]).toEqual([1, 0])
  other.set('g', 'g')
  expect(allowance.empty()).toBeGreaterThan(9_000)
  // A second `empty()` finds nothing left to free, hence 0.
  expect([one.size, other.size, allowance.empty()]).toEqual([0, 0, 0])
})

test('a total is right, however large the documents are that have changed', () => {
  const notes = new Table<{ _id: string; text: string }>()
  const lengths = () =>
    notes.total('length', undefined, {
      none: () => ({ length: 0 }),
      add(total, { text }, sign) {
        total.length += sign * text.length
      },
    }).length
  const put = (id: number, length: number) => notes.put(`${id}`, { _id: `${id}`, text: 'x'.repeat(length) })
  for (const length of [300_000, 10, 400_000]) {
    for (let id = 0; id < 12; id++) {
      put(id, length)
      // Reading only at ids 0, 5 and 10 lets several changes gather between reads. In the second
      // round, id 5 gives 6 * 10 + 6 * 300,000 = 1,800,060.
      if (id % 5 === 0) expect(lengths()).toBe(notes.find().reduce((sum, { text }) => sum + text.length, 0))
    }
    expect(lengths()).toBe(12 * length)
  }
})
