import { type Document, matcher, type Selector, type Sort, type TextOrder, valueAt } from '../selector'
import { Order, type SortNames, type Test } from './Order'
import { currentReads } from './reads'
import { Shelf } from './Shelf'

export interface ViewQuery<Doc> {
  sort?: Sort
  /** Only documents that pass. What the test knows of other tables has to be read before, not while it runs. */
  only?: Test<Doc>
  /** For a sort by a field that holds ids: their names go into the order. */
  names?: SortNames
}

interface TableOptions {
  /** Paths that documents are often looked up by. */
  indexes?: readonly string[]
  textOrder?: TextOrder
}

/** All documents of one kind, in memory. Documents are never changed in place: a change puts a new one. */
export class Table<Doc extends Document> {
  readonly #shelf = new Shelf<Doc>()
  readonly #indexes: Map<string, Map<unknown, Set<string>>>
  readonly #orders = new Map<string, Order<Doc>>()
  #version = 0

  constructor(private readonly options: TableOptions = {}) {
    this.#indexes = new Map((options.indexes ?? []).map(path => [path, new Map()]))
  }

  /** Another number after every change. */
  get version() {
    currentReads()?.add(this, () => true)
    return this.#version
  }

  get size() {
    currentReads()?.add(this, () => true)
    return this.#shelf.size
  }

  get(id: string): Doc | undefined {
    currentReads()?.addId(this, id)
    return this.#shelf.get(id)
  }

  /** By a single value of an indexed path; a list at that path is found by each of its entries. */
  lookUp(path: string, value: unknown): Doc[] {
    const index = this.#indexes.get(path)
    if (!index) throw new Error(`No index on ${path}`)
    currentReads()?.add(this, ({ before, after }) => holds(before, path, value) || holds(after, path, value))
    return [...(index.get(value) ?? [])].map(id => this.#shelf.get(id)!)
  }

  find(selector: Selector = {}, sort?: Sort): Doc[] {
    const matches = matcher(selector)
    currentReads()?.add(this, ({ before, after }) => !!(before && matches(before)) || !!(after && matches(after)))
    return (sort ? this.#order(sort).all() : this.#shelf).filter(matches)
  }

  /** One page of an ordered list. Only a change that alters this page counts as a change to what was read. */
  page({ sort = {}, only, names }: ViewQuery<Doc>, from: number, count: number): Doc[] {
    const { documents, touchedBy } = this.#order(sort, names).page(only, from, count)
    currentReads()?.add(this, ({ before, after }) => touchedBy(before as Doc | undefined, after as Doc | undefined))
    return documents
  }

  count(only: Test<Doc> = () => true): number {
    const passes = (document: Document | undefined) => !!document && only(document as Doc)
    currentReads()?.add(this, ({ before, after }) => passes(before) !== passes(after))
    return this.#shelf.filter(only).length
  }

  /** Only for the transaction that guards this table. */
  put(id: string, document: Doc | undefined) {
    const before = this.#shelf.get(id)
    if (before === document) return
    const place = this.#shelf.put(id, document)
    this.#version++
    for (const [path, index] of this.#indexes) {
      for (const value of valuesAt(before, path)) {
        const ids = index.get(value)
        ids?.delete(id)
        if (ids?.size === 0) index.delete(value)
      }
      for (const value of valuesAt(document, path)) {
        const ids = index.get(value)
        if (ids) ids.add(id)
        else index.set(value, new Set([id]))
      }
    }
    for (const [name, order] of this.#orders) {
      order.change(place, document)
      if (order.isForgotten) this.#orders.delete(name)
    }
  }

  #order(sort: Sort, names?: SortNames) {
    const name = JSON.stringify(sort)
    const kept = this.#orders.get(name)
    if (kept?.names?.version === names?.version && kept) return kept
    const order = new Order(sort, this.#shelf, this.options.textOrder, names)
    this.#orders.set(name, order)
    return order
  }
}

function valuesAt(document: Document | undefined, path: string): unknown[] {
  if (!document) return []
  const value = valueAt(document, path)
  return Array.isArray(value) ? value : [value]
}

const holds = (document: Document | undefined, path: string, value: unknown) => valuesAt(document, path).includes(value)
