import { compareKeys, type Document, type Sort, type SortKey, sortKey, type TextOrder, valueAt } from '../selector'

interface Entry<Doc> {
  keys: SortKey[]
  document: Doc
}

export type Test<Doc> = (document: Doc) => boolean

/** Changes that nobody asked to see in order: beyond so many, keeping the order costs more than making it again. */
const longestWait = 20_000

/** All documents of a table in one order, kept while they change, so that a page is cut out without sorting. */
export class Order<Doc extends Document> {
  #entries: Entry<Doc>[] = []
  /** Changes wait here until somebody reads: an import of thousands then costs one sort. */
  #waiting: { before?: Doc; after?: Doc }[] = []
  readonly #paths: [string, 1 | -1][]
  #latest?: Entry<Doc>

  constructor(
    sort: Sort,
    private readonly textOrder: TextOrder | undefined,
    documents: Iterable<Doc>,
  ) {
    this.#paths = Object.entries(sort)
    this.#rebuild(documents)
  }

  get isForgotten() {
    return this.#waiting.length > longestWait
  }

  all(): Doc[] {
    this.#settle()
    return this.#entries.map(({ document }) => document)
  }

  /** So many documents that pass, after `from` others, and whether a later change alters this page. */
  page(only: Test<Doc> | undefined, from: number, count: number) {
    this.#settle()
    const page = only ? this.#passing(only, from, count) : this.#entries.slice(from, from + count)
    const first = page[0]
    const last = page.length === count ? page.at(-1) : undefined
    const placeOf = (document: Doc | undefined): 'before' | 'on' | 'after' => {
      if (!document || (only && !only(document))) return 'after'
      const entry = this.#entry(document)
      if (!first || this.#compare(entry, first) < 0) return 'before'
      return last && this.#compare(entry, last) > 0 ? 'after' : 'on'
    }
    return {
      documents: page.map(({ document }) => document),
      touchedBy(before: Doc | undefined, after: Doc | undefined) {
        const place = placeOf(after)
        return place === 'on' || place !== placeOf(before)
      },
    }
  }

  change(before: Doc | undefined, after: Doc | undefined) {
    this.#waiting.push({ before, after })
  }

  #passing(only: Test<Doc>, from: number, count: number) {
    const page: Entry<Doc>[] = []
    let passed = 0
    for (const entry of this.#entries) {
      if (page.length === count) break
      if (only(entry.document) && passed++ >= from) page.push(entry)
    }
    return page
  }

  #settle() {
    const changes = this.#waiting
    if (changes.length === 0) return
    this.#waiting = []
    if (changes.length > 50 + this.#entries.length / 50) {
      const documents = new Map(this.#entries.map(({ document }) => [document._id, document]))
      for (const { before, after } of changes) {
        if (after) documents.set(after._id, after)
        else if (before) documents.delete(before._id)
      }
      return this.#rebuild(documents.values())
    }
    for (const { before, after } of changes) {
      if (before) {
        const place = this.#placeOf(this.#entry(before))
        if (this.#entries[place]?.document._id === before._id) this.#entries.splice(place, 1)
      }
      if (after) {
        const entry = this.#entry(after)
        this.#entries.splice(this.#placeOf(entry), 0, entry)
      }
    }
  }

  #rebuild(documents: Iterable<Doc>) {
    this.#entries = Array.from(documents, document => this.#entry(document)).sort((a, b) => this.#compare(a, b))
  }

  #entry(document: Doc): Entry<Doc> {
    // One changed document is compared with the pages of many subscriptions in turn.
    if (this.#latest?.document === document) return this.#latest
    const keys = this.#paths.map(([path]) => sortKey(valueAt(document, path), this.textOrder))
    this.#latest = { document, keys }
    return this.#latest
  }

  #compare(a: Entry<Doc>, b: Entry<Doc>) {
    for (let place = 0; place < this.#paths.length; place++) {
      const order = compareKeys(a.keys[place], b.keys[place])
      if (order !== 0) return order * this.#paths[place]![1]
    }
    return compareKeys(a.document._id, b.document._id)
  }

  /** Where the entry stands, or would stand. */
  #placeOf(entry: Entry<Doc>) {
    let low = 0
    let high = this.#entries.length
    while (low < high) {
      const middle = (low + high) >> 1
      if (this.#compare(this.#entries[middle]!, entry) < 0) low = middle + 1
      else high = middle
    }
    return low
  }
}
