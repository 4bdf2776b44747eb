import type { TextOf } from './TextIndex'

/** Whether a document passes. */
export interface Test<Doc> {
  (document: Doc): boolean
  /** The same for a look at a whole table, whose indexes find at once what would take long one by one. */
  inTable?(find: FindText<Doc>): SlotTest<Doc>
}

export type SlotTest<Doc> = (document: Doc, slot: number) => boolean

/** Marks the slots of all documents whose text has this part. */
export type FindText<Doc> = (textOf: TextOf<Doc>, part: string) => Uint8Array

/** Passes what passes all of them; nothing where there are none. */
export function allOf<Doc>(tests: readonly (Test<Doc> | undefined)[]): Test<Doc> | undefined {
  const asked = tests.filter(test => test !== undefined)
  if (asked.length < 2) return asked[0]
  return Object.assign((document: Doc) => asked.every(test => test(document)), {
    inTable(find: FindText<Doc>): SlotTest<Doc> {
      // What the indexes have found costs next to nothing, so it comes first.
      const parts = [...asked.filter(test => test.inTable), ...asked.filter(test => !test.inTable)].map(inTable(find))
      return (document, slot) => parts.every(test => test(document, slot))
    },
  })
}

export const anyOf = <Doc>(tests: readonly Test<Doc>[]): Test<Doc> =>
  Object.assign((document: Doc) => tests.some(test => test(document)), {
    inTable(find: FindText<Doc>): SlotTest<Doc> {
      const parts = tests.map(inTable(find))
      return (document, slot) => parts.some(test => test(document, slot))
    },
  })

export const not = <Doc>(test: Test<Doc>): Test<Doc> =>
  Object.assign((document: Doc) => !test(document), {
    inTable(find: FindText<Doc>): SlotTest<Doc> {
      const passes = inTable(find)(test)
      return (document, slot) => !passes(document, slot)
    },
  })

export const inTable =
  <Doc>(find: FindText<Doc>) =>
  (test: Test<Doc>): SlotTest<Doc> =>
    test.inTable?.(find) ?? test

/** So many documents are looked through sooner than the index. */
const fewMarked = 1_000

/**
 * Passes documents whose texts have all parts of one of these lists, each part in any of the texts. `textsOf` are the same
 * functions each time, since a table keeps an index for each.
 */
export function hasParts<Doc>(textsOf: readonly TextOf<Doc>[], lists: readonly string[][]): Test<Doc> {
  // The longest is the rarest, mostly.
  const sorted = lists.map(parts => parts.toSorted((a, b) => b.length - a.length))
  function test(document: Doc) {
    const texts = textsOf.map(textOf => textOf(document))
    return sorted.some(parts => parts.every(part => texts.some(text => text.includes(part))))
  }
  function inTable(find: FindText<Doc>): SlotTest<Doc> {
    let isSettled = true
    const marks = sorted.map(parts => {
      const found = (part: string) => textsOf.map(textOf => find(textOf, part)).reduce(either)
      let marks = found(parts[0]!)
      for (const part of parts.slice(1)) {
        if (countOf(marks) < fewMarked) isSettled = false
        else marks = both(marks, found(part))
      }
      return marks
    })
    const marked = marks.reduce(either)
    return (document, slot) => marked[slot] === 1 && (isSettled || test(document))
  }
  return Object.assign(test, { inTable })
}

function either(one: Uint8Array, other: Uint8Array): Uint8Array {
  for (let slot = 0; slot < one.length; slot++) one[slot]! |= other[slot]!
  return one
}

function both(one: Uint8Array, other: Uint8Array): Uint8Array {
  for (let slot = 0; slot < one.length; slot++) one[slot]! &= other[slot]!
  return one
}

function countOf(marks: Uint8Array): number {
  let count = 0
  for (let slot = 0; slot < marks.length; slot++) count += marks[slot]!
  return count
}
