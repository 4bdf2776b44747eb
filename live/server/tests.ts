import type { TextOf } from './TextIndex'

/** Whether a document passes. */
export interface Test<Doc> {
  (document: Doc): boolean
  /** The same for a look at a whole table, whose indexes find at once what would take long one by one. */
  inTable?(find: FindText<Doc>): InTable<Doc>
}

type SlotTest<Doc> = (document: Doc, slot: number) => boolean

/** The slots that pass are marked with 1, or each is asked where only the document tells. */
export type InTable<Doc> = Uint8Array | SlotTest<Doc>

/** Marks the slots of all documents whose text has this part. The marks are the caller's own. */
export type FindText<Doc> = (textOf: TextOf<Doc>, part: string) => Uint8Array

export const inTable = <Doc>(test: Test<Doc>, find: FindText<Doc>): InTable<Doc> => test.inTable?.(find) ?? test

/** Passes what passes all of them; nothing where there are none. */
export function allOf<Doc>(tests: readonly (Test<Doc> | undefined)[]): Test<Doc> | undefined {
  const asked = tests.filter(test => test !== undefined)
  if (asked.length < 2) return asked[0]
  return Object.assign((document: Doc) => asked.every(test => test(document)), {
    inTable(find: FindText<Doc>): InTable<Doc> {
      const { marks, others } = split(asked, find, both)
      if (others.length === 0) return marks!
      return (document, slot) => marks?.[slot] !== 0 && others.every(test => test(document, slot))
    },
  })
}

export const anyOf = <Doc>(tests: readonly Test<Doc>[]): Test<Doc> =>
  Object.assign((document: Doc) => tests.some(test => test(document)), {
    inTable(find: FindText<Doc>): InTable<Doc> {
      const { marks, others } = split(tests, find, either)
      if (others.length === 0) return marks ?? (() => false)
      return (document, slot) => marks?.[slot] === 1 || others.some(test => test(document, slot))
    },
  })

export const not = <Doc>(test: Test<Doc>): Test<Doc> =>
  Object.assign((document: Doc) => !test(document), {
    inTable(find: FindText<Doc>): InTable<Doc> {
      const passes = inTable(test, find)
      return passes instanceof Uint8Array
        ? passes.map(mark => 1 - mark)
        : (document: Doc, slot: number) => !passes(document, slot)
    },
  })

/** What indexes have found becomes one, and costs next to nothing from then on. */
function split<Doc>(tests: readonly Test<Doc>[], find: FindText<Doc>, merge: typeof either) {
  const parts = tests.map(test => inTable(test, find))
  const marks = parts.filter(part => part instanceof Uint8Array)
  return {
    marks: marks.length > 0 ? marks.reduce(merge) : undefined,
    others: parts.filter((part): part is SlotTest<Doc> => !(part instanceof Uint8Array)),
  }
}

/** So many documents are looked through sooner than the index. */
const fewMarked = 1_000

/**
 * Passes documents whose texts have all parts of one of these lists, each part in any of the texts. `textsOf` are the same
 * functions each time, since a table keeps an index for each.
 */
export function hasParts<Doc>(textsOf: readonly TextOf<Doc>[], lists: readonly string[][]): Test<Doc> {
  // The longest is the rarest, mostly.
  const sorted = lists.map(parts => [...new Set(parts)].sort((a, b) => b.length - a.length))
  function test(document: Doc) {
    const texts = textsOf.map(textOf => textOf(document))
    return sorted.some(parts => parts.every(part => texts.some(text => text.includes(part))))
  }
  function inTable(find: FindText<Doc>): InTable<Doc> {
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
    return isSettled ? marked : (document: Doc, slot: number) => marked[slot] === 1 && test(document)
  }
  return Object.assign(test, { inTable })
}

// Marks stand in whole blocks, so four of them are merged at once.
const fours = ({ buffer }: Uint8Array) => new Int32Array(buffer)

function either(one: Uint8Array, other: Uint8Array): Uint8Array {
  const [ones, others] = [fours(one), fours(other)]
  for (let index = 0; index < ones.length; index++) ones[index]! |= others[index]!
  return one
}

function both(one: Uint8Array, other: Uint8Array): Uint8Array {
  const [ones, others] = [fours(one), fours(other)]
  for (let index = 0; index < ones.length; index++) ones[index]! &= others[index]!
  return one
}

function countOf(marks: Uint8Array): number {
  let count = 0
  for (let slot = 0; slot < marks.length; slot++) count += marks[slot]!
  return count
}
