/*
 * Keeps the documents that pass a test sorted by their keys, and puts off the work for changes
 * until somebody reads. Changes only queue up; reading the size or a slice settles the queue
 * first, either by moving single entries or by sorting anew. Both ways rely on one comparison,
 * which the binary search for a place shares.
 */
import { compareKeys, type Document, type Sort, type SortKey, sortKey, type TextOrder, valueAt } from '../selector'

interface Entry<Doc> {
  id: string
  keys: SortKey[]
  document: Doc
}

/** The documents that pass a test, kept in order while they change, so that a page is cut out without sorting. */
export class OrderedView<Doc extends Document> {
  #entries: Entry<Doc>[] = []
  /** Changes wait here until somebody reads: an import of thousands then costs one sort. */
  #waiting: { id: string; before?: Doc; after?: Doc }[] = []
  readonly #paths: [string, 1 | -1][]

  constructor(
    sort: Sort,
    private readonly test: (document: Doc) => boolean,
    private readonly textOrder: TextOrder | undefined,
    source: Iterable<Doc> | OrderedView<Doc>,
  ) {
    this.#paths = Object.entries(sort)
    // Filtering keeps the other view's order and keys, so nothing is sorted here. This holds only
    // if both have the same sort and text order, and if the other view's test lets through all
    // that this one does.
    if (source instanceof OrderedView) {
      source.#settle()
      this.#entries = source.#entries.filter(({ document }) => test(document))
    } else this.#rebuild(source)
  }

  get size() {
    this.#settle()
    return this.#entries.length
  }

  slice(from: number, to?: number): Doc[] {
    this.#settle()
    return this.#entries.slice(from, to).map(entry => entry.document)
  }

  change(id: string, before: Doc | undefined, after: Doc | undefined) {
    this.#waiting.push({ id, before, after })
  }

  #settle() {
    const changes = this.#waiting
    if (changes.length === 0) return
    this.#waiting = []
    // With 5000 entries, up to 150 changes are put in place singly; from 151 on, everything is
    // sorted once.
    if (changes.length > 50 + this.#entries.length / 50) {
      // By id, the last of several changes to a document wins. Those that fail the test drop out
      // in the rebuild.
      const documents = new Map(this.#entries.map(({ id, document }) => [id, document]))
      for (const { id, after } of changes) {
        if (after) documents.set(id, after)
        else documents.delete(id)
      }
      this.#rebuild(documents.values())
      return
    }
    for (const { before, after } of changes) {
      if (before && this.test(before)) {
        const place = this.#placeOf(this.#entry(before))
        // The search also gives a place for an entry that is not there, so the id is checked
        // before anything is removed.
        if (this.#entries[place]?.id === before._id) this.#entries.splice(place, 1)
      }
      if (after && this.test(after)) {
        const entry = this.#entry(after)
        this.#entries.splice(this.#placeOf(entry), 0, entry)
      }
    }
  }

  #rebuild(documents: Iterable<Doc>) {
    const entries: Entry<Doc>[] = []
    for (const document of documents) if (this.test(document)) entries.push(this.#entry(document))
    this.#entries = entries.sort((a, b) => this.#compare(a, b))
  }

  #entry(document: Doc): Entry<Doc> {
    return {
      id: document._id,
      document,
      keys: this.#paths.map(([path]) => sortKey(valueAt(document, path), this.textOrder)),
    }
  }

  #compare(a: Entry<Doc>, b: Entry<Doc>) {
    for (let place = 0; place < this.#paths.length; place++) {
      const order = compareKeys(a.keys[place], b.keys[place])
      if (order !== 0) return order * this.#paths[place]![1]
    }
    // Ids settle ties, ascending whatever the sort's direction, so that equal keys still have one
    // definite place.
    return compareKeys(a.id, b.id)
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
