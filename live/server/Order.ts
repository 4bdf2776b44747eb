import {
  compareKeys,
  compareSorted,
  type Document,
  type Sort,
  type SortKey,
  sortKey,
  type TextOrder,
  valueAt,
} from '../selector'
import { sizeOf } from './Recent'
import type { Slots } from './Slots'
import { finish } from './steps'
import { type FindText, inTable, type Test } from './tests'

interface Entry {
  id: string
  keys: SortKey[]
}

/** What the ids in a field stand for. Another version means that some name is another one now. */
export interface SortNames {
  version: number
  /** Which of its names, where a value has several. */
  variant: string
  of(value: unknown): unknown
}

/** Changed documents that nobody asked to see in order: with more, keeping it costs more than making it again. */
const mostWaiting = 20_000
/** After so many documents, a page that is not full yet takes the quicker way for the rest. */
const mostSingly = 500
/** So many changes are put in their places one by one. */
const fewChanges = 50
/** So many documents are a step on the way to an order. */
const stepSize = 500

/** All documents of a table in one order, kept while they change, so that a page is cut out without sorting. */
export class Order<Doc extends Document> {
  /** All slots, in order. */
  #inOrder: number[] = []
  /** What each slot is ordered by. */
  #entries: (Entry | undefined)[] = []
  /** Slots that have changed wait here until somebody reads: an import of thousands then costs one sort. */
  readonly #waiting = new Set<number>()
  /** While the order is being made. */
  #making?: Iterator<void>
  readonly #paths: [string, 1 | -1][]
  /** Since somebody wanted to forget it: a list may need another one, too, which is still being made. */
  #isAsked = false
  #latest?: { document: Doc; entry: Entry }

  constructor(
    sort: Sort,
    private readonly slots: Slots<Doc>,
    private readonly find: FindText<Doc>,
    private readonly textOrder: TextOrder | undefined,
    readonly names?: SortNames,
  ) {
    this.#paths = Object.entries(sort)
    this.#making = this.#make()
  }

  get isForgotten() {
    return this.#waiting.size > mostWaiting
  }

  /** Unless it is in use: whoever asks for it next has it made anew. Gives about how many bytes it took. */
  forget(): number {
    const isAsked = this.#isAsked
    this.#isAsked = false
    if (this.#making || isAsked) return 0
    const size = sizeOf(this.#entries)
    this.#inOrder = []
    this.#entries = []
    this.#waiting.clear()
    this.#making = this.#make()
    return size
  }

  all(): Doc[] {
    this.#settle()
    return this.#inOrder.map(slot => this.slots.at(slot)!)
  }

  /** So many documents that pass, after `from` others, and whether a later change alters this page. */
  page(only: Test<Doc> | undefined, from: number, count: number) {
    this.#settle()
    const page = only ? this.#passing(only, from, count) : this.#inOrder.slice(from, from + count)
    const first = this.#entries[page[0] ?? -1]
    const last = page.length === count ? this.#entries[page.at(-1) ?? -1] : undefined
    const partOf = (document: Doc | undefined): 'before' | 'on' | 'after' => {
      if (!document || (only && !only(document))) return 'after'
      const entry = this.#entry(document)
      if (!first || this.#compare(entry, first) < 0) return 'before'
      return last && this.#compare(entry, last) > 0 ? 'after' : 'on'
    }
    return {
      documents: page.map(slot => this.slots.at(slot)!),
      touchedBy(before: Doc | undefined, after: Doc | undefined) {
        const part = partOf(after)
        return part === 'on' || part !== partOf(before)
      },
    }
  }

  /** Those whose first key is a number from one to the other. */
  between(first: number, last: number): Doc[] {
    this.#settle()
    const isBefore = (slot: number, bound: number) => compareKeys(this.#entries[slot]!.keys[0], bound) < 0
    const from = firstWhere(this.#inOrder, slot => !isBefore(slot, first))
    const to = firstWhere(this.#inOrder, slot => compareKeys(this.#entries[slot]!.keys[0], last) > 0)
    return this.#inOrder.slice(from, to).map(slot => this.slots.at(slot)!)
  }

  change(slot: number) {
    this.#waiting.add(slot)
  }

  #passing(only: Test<Doc>, from: number, count: number) {
    const page: number[] = []
    let marks: Uint8Array | undefined
    let passed = 0
    for (let index = 0; index < this.#inOrder.length && page.length < count; index++) {
      if (index === mostSingly) marks = this.slots.testAll(inTable(only, this.find))
      const slot = this.#inOrder[index]!
      const passes = marks ? marks[slot] === 1 : only(this.slots.at(slot)!)
      if (passes && passed++ >= from) page.push(slot)
    }
    return page
  }

  /** Makes some more of it; `true` when it is there. */
  step(): boolean {
    if (this.#making?.next().done) {
      this.#making = undefined
      this.#isAsked = true
    }
    return !this.#making
  }

  *#make() {
    for (const [slot, document] of this.slots.entries()) {
      this.#entries[slot] = this.#entry(document)
      if (this.#inOrder.push(slot) % stepSize === 0) yield
    }
    let runs: number[][] = []
    for (let from = 0; from < this.#inOrder.length; from += stepSize) {
      runs.push(this.#inOrder.slice(from, from + stepSize).sort(this.#compareSlots))
      yield
    }
    while (runs.length > 1) {
      const longer: number[][] = []
      for (let run = 0; run < runs.length; run += 2)
        longer.push(yield* merging(runs[run]!, runs[run + 1] ?? [], this.#compareSlots))
      runs = longer
    }
    this.#inOrder = runs[0] ?? []
  }

  readonly #compareSlots = (a: number, b: number) => this.#compare(this.#entries[a]!, this.#entries[b]!)

  #settle() {
    finish(this)
    this.#isAsked = true
    if (this.#waiting.size > fewChanges) this.#settleMany()
    else this.#settleFew()
    this.#waiting.clear()
  }

  /** All leave their places first: a document that was gone for a moment may have come back in the slot of another one. */
  #settleFew() {
    for (const slot of this.#waiting) {
      const before = this.#entries[slot]
      if (before) this.#inOrder.splice(this.#indexOf(before), 1)
    }
    for (const slot of this.#waiting) {
      const entry = this.#read(slot)
      if (entry) this.#inOrder.splice(this.#indexOf(entry), 0, slot)
    }
  }

  #settleMany() {
    const others = this.#inOrder.filter(slot => !this.#waiting.has(slot))
    const changed = [...this.#waiting].filter(slot => this.#read(slot))
    const merged = merging(others, changed.sort(this.#compareSlots), this.#compareSlots)
    let part = merged.next()
    while (!part.done) part = merged.next()
    this.#inOrder = part.value
  }

  /** What the slot is ordered by now; nothing when it is free. */
  #read(slot: number): Entry | undefined {
    const document = this.slots.at(slot)
    this.#entries[slot] = document && this.#entry(document)
    return this.#entries[slot]
  }

  #entry(document: Doc): Entry {
    // One changed document is compared with the pages of many subscriptions in turn.
    if (this.#latest?.document === document) return this.#latest.entry
    const keys = this.#paths.map(([path]) => {
      const value = valueAt(document, path)
      return sortKey(this.names ? this.names.of(value) : value, this.textOrder)
    })
    this.#latest = { document, entry: { id: document._id, keys } }
    return this.#latest.entry
  }

  #compare(a: Entry, b: Entry) {
    for (let index = 0; index < this.#paths.length; index++) {
      const order = compareSorted(a.keys[index], b.keys[index], this.#paths[index]![1])
      if (order !== 0) return order
    }
    return compareKeys(a.id, b.id)
  }

  /** Where the entry stands among the slots, or would stand. */
  #indexOf(entry: Entry) {
    return firstWhere(this.#inOrder, slot => this.#compare(this.#entries[slot]!, entry) >= 0)
  }
}

/** Two lists in order become one. */
function* merging(
  one: number[],
  other: number[],
  compare: (a: number, b: number) => number,
): Generator<void, number[]> {
  const merged: number[] = []
  let [first, second] = [0, 0]
  while (first < one.length && second < other.length) {
    merged.push(compare(other[second]!, one[first]!) < 0 ? other[second++]! : one[first++]!)
    if (merged.length % stepSize === 0) yield
  }
  for (; first < one.length; first++) merged.push(one[first]!)
  for (; second < other.length; second++) merged.push(other[second]!)
  return merged
}

/** The index of the first slot that passes, where all that follow it pass too. */
function firstWhere(slots: number[], passes: (slot: number) => boolean) {
  let low = 0
  let high = slots.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (passes(slots[middle]!)) high = middle
    else low = middle + 1
  }
  return low
}
