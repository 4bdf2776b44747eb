import { compareKeys, type Document, type Sort, type SortKey, sortKey, type TextOrder, valueAt } from '../selector'
import type { Shelf } from './Shelf'

interface Entry {
  id: string
  keys: SortKey[]
}

export type Test<Doc> = (document: Doc) => boolean

/** What the ids in a field stand for. Another version means that some name is another one now. */
export interface SortNames {
  version: number
  of(value: unknown): unknown
}

/** Changes that nobody asked to see in order: beyond so many, keeping the order costs more than making it again. */
const longestWait = 20_000
/** After so many documents, a page that is not full yet takes the quicker way for the rest. */
const patience = 2_000

/** All documents of a table in one order, kept while they change, so that a page is cut out without sorting. */
export class Order<Doc extends Document> {
  /** The places on the shelf, in order. */
  #places: number[] = []
  /** What each place is ordered by. */
  #entries: (Entry | undefined)[] = []
  /** Changes wait here until somebody reads: an import of thousands then costs one sort. */
  #waiting: { place: number; after?: Doc }[] = []
  /** The rest of the shelf, while the order is being made. */
  #rest?: Iterator<[place: number, Doc]>
  readonly #paths: [string, 1 | -1][]
  #latest?: { document: Doc; entry: Entry }

  constructor(
    sort: Sort,
    private readonly shelf: Shelf<Doc>,
    private readonly textOrder: TextOrder | undefined,
    readonly names?: SortNames,
  ) {
    this.#paths = Object.entries(sort)
    this.#rest = shelf.places()
  }

  get isForgotten() {
    return this.#waiting.length > longestWait
  }

  all(): Doc[] {
    this.#settle()
    return this.#places.map(place => this.shelf.at(place)!)
  }

  /** So many documents that pass, after `from` others, and whether a later change alters this page. */
  page(only: Test<Doc> | undefined, from: number, count: number) {
    this.#settle()
    const page = only ? this.#passing(only, from, count) : this.#places.slice(from, from + count)
    const first = this.#entries[page[0] ?? -1]
    const last = page.length === count ? this.#entries[page.at(-1) ?? -1] : undefined
    const partOf = (document: Doc | undefined): 'before' | 'on' | 'after' => {
      if (!document || (only && !only(document))) return 'after'
      const entry = this.#entry(document)
      if (!first || this.#compare(entry, first) < 0) return 'before'
      return last && this.#compare(entry, last) > 0 ? 'after' : 'on'
    }
    return {
      documents: page.map(place => this.shelf.at(place)!),
      touchedBy(before: Doc | undefined, after: Doc | undefined) {
        const part = partOf(after)
        return part === 'on' || part !== partOf(before)
      },
    }
  }

  /** Those whose first key is a number from one to the other. */
  between(first: number, last: number): Doc[] {
    this.#settle()
    const isBefore = (place: number, bound: number) => compareKeys(this.#entries[place]!.keys[0], bound) < 0
    const from = firstWhere(this.#places, place => !isBefore(place, first))
    const to = firstWhere(this.#places, place => compareKeys(this.#entries[place]!.keys[0], last) > 0)
    return this.#places.slice(from, to).map(place => this.shelf.at(place)!)
  }

  change(place: number, after: Doc | undefined) {
    this.#waiting.push({ place, after })
  }

  #passing(only: Test<Doc>, from: number, count: number) {
    const page: number[] = []
    let passes = (place: number) => only(this.shelf.at(place)!)
    let passed = 0
    for (let index = 0; index < this.#places.length && page.length < count; index++) {
      if (index === patience) passes = this.shelf.testAll(only)
      const place = this.#places[index]!
      if (passes(place) && passed++ >= from) page.push(place)
    }
    return page
  }

  /** Makes some of the order, for a time when nobody waits; `true` when it is there. */
  prepare(count = Number.POSITIVE_INFINITY): boolean {
    if (!this.#rest) return true
    for (let done = 0; done < count; done++) {
      const { value } = this.#rest.next()
      if (!value) {
        this.#rest = undefined
        this.#places.sort((a, b) => this.#compare(this.#entries[a]!, this.#entries[b]!))
        return true
      }
      const [place, document] = value as [number, Doc]
      this.#entries[place] = this.#entry(document)
      this.#places.push(place)
    }
    return false
  }

  #settle() {
    this.prepare()
    const changes = this.#waiting
    if (changes.length === 0) return
    this.#waiting = []
    if (changes.length > 50 + this.#places.length / 50) return this.#rebuild()
    for (const { place, after } of changes) {
      const before = this.#entries[place]
      if (before) this.#places.splice(this.#indexOf(before), 1)
      const entry = after && this.#entry(after)
      this.#entries[place] = entry
      if (entry) this.#places.splice(this.#indexOf(entry), 0, place)
    }
  }

  #rebuild() {
    this.#entries = []
    this.#places = []
    this.#rest = this.shelf.places()
    this.prepare()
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
      const order = compareKeys(a.keys[index], b.keys[index])
      if (order !== 0) return order * this.#paths[index]![1]
    }
    return compareKeys(a.id, b.id)
  }

  /** Where the entry stands among the places, or would stand. */
  #indexOf(entry: Entry) {
    return firstWhere(this.#places, place => this.#compare(this.#entries[place]!, entry) >= 0)
  }
}

/** The index of the first place that passes, where all that follow it pass too. */
function firstWhere(places: number[], passes: (place: number) => boolean) {
  let low = 0
  let high = places.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (passes(places[middle]!)) high = middle
    else low = middle + 1
  }
  return low
}
