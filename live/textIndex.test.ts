/*
 * Changes a table at random and holds each search against a plain filter over all documents, by
 * ids and by page length. Every fifth round makes up to 599 changes, the others up to 8, so
 * searches follow both large and small changes.
 */
import { expect, test } from 'vitest'
import { Table } from './server/Table'
import { allOf, anyOf, hasParts, not, type Test } from './server/tests'

interface Thing {
  _id: string
  name: string
  code: string
}

/**
 * One function for all searches, since a table keeps an index for each; an arrow written inline
 * would count as another text.
 */
const nameOf = ({ name }: Thing) => name
const codeOf = ({ code }: Thing) => code

const searches: Test<Thing>[] = [
  hasParts([nameOf], [['ab']]),
  hasParts([nameOf], [['a', 'c']]),
  hasParts([nameOf, codeOf], [['b', '1'], ['cc']]),
  not(hasParts([codeOf], [['2']])),
  allOf([hasParts([nameOf], [['b']]), ({ code }) => code > '2'])!,
  anyOf([hasParts([nameOf], [['ba']]), ({ code }) => code === '33']),
]

test('what a table finds by its texts while records come, change and go is what fits one by one', () => {
  const things = new Table<Thing>()
  const ids = Array.from({ length: 700 }, (_, index) => `${index}`)
  // Always the same day, with no pattern in it.
  let seed = 1
  // The product stays far below 2^53, so no digit is lost and each run repeats the same changes.
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed % below
  }
  const text = (letters: string) => Array.from({ length: random(5) }, () => letters[random(letters.length)]).join('')
  // One in four puts removes the record or leaves it missing.
  const put = (_id: string) => things.put(_id, random(4) ? { _id, name: text('abc\0 '), code: text('123') } : undefined)
  for (let round = 0; round < 30; round++) {
    for (let changes = random(round % 5 ? 9 : 600); changes > 0; changes--) put(ids[random(ids.length)]!)
    if (round === 1) things.prepareTexts(codeOf)
    const all = things.find()
    for (const search of searches) {
      const found = all.filter(thing => search(thing)).map(({ _id }) => _id)
      expect([...things.idsOf(search)].sort()).toEqual(found.sort())
      expect(things.page({ sort: { name: 1 }, only: search }, 0, 1000)).toHaveLength(found.length)
    }
  }
})
