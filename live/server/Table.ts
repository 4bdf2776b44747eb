import { type Document, matcher, type Selector, type Sort, type TextOrder, valueAt } from '../selector'
import { OrderedView } from './OrderedView'
import { currentReads } from './reads'

export interface ViewQuery<Doc> {
  sort?: Sort
  /** Only documents that pass. The same `name` must always stand for the same test: the view is kept under it. */
  only?: { name: string; test: (document: Doc) => boolean }
}

interface TableOptions {
  /** Paths that documents are often looked up by. */
  indexes?: readonly string[]
  textOrder?: TextOrder
}

/** How many filtered orders stay although no open subscription reads them. */
const keptViews = 40

/** All documents of one kind, in memory. Documents are never changed in place: a change puts a new one. */
export class Table<Doc extends Document> {
  readonly #documents = new Map<string, Doc>()
  readonly #indexes: Map<string, Map<unknown, Set<string>>>
  readonly #orders = new Map<string, OrderedView<Doc>>()
  /** Filtered orders live as long as an open subscription or `#recent` holds them. */
  readonly #views = new Map<string, WeakRef<OrderedView<Doc>>>()
  readonly #recent = new Set<OrderedView<Doc>>()

  constructor(private readonly options: TableOptions = {}) {
    this.#indexes = new Map((options.indexes ?? []).map(path => [path, new Map()]))
  }

  get size() {
    currentReads()?.add(this, () => true)
    return this.#documents.size
  }

  get(id: string): Doc | undefined {
    currentReads()?.addId(this, id)
    return this.#documents.get(id)
  }

  /** By a single value of an indexed path; a list at that path is found by each of its entries. */
  lookUp(path: string, value: unknown): Doc[] {
    const index = this.#indexes.get(path)
    if (!index) throw new Error(`No index on ${path}`)
    currentReads()?.add(this, ({ before, after }) => holds(before, path, value) || holds(after, path, value))
    return [...(index.get(value) ?? [])].map(id => this.#documents.get(id)!)
  }

  find(selector: Selector = {}, sort?: Sort): Doc[] {
    const matches = matcher(selector)
    currentReads()?.add(this, ({ before, after }) => !!(before && matches(before)) || !!(after && matches(after)))
    const documents = sort ? this.#order(sort).slice(0) : [...this.#documents.values()]
    return documents.filter(matches)
  }

  /** One page of an ordered list. Only a change that alters this page counts as a change to what was read. */
  page(query: ViewQuery<Doc>, from: number, count: number): Doc[] {
    const view = this.#view(query)
    const page = view.slice(from, from + count)
    currentReads()?.add(this, () => {
      const now = view.slice(from, from + count)
      return now.length !== page.length || now.some((document, place) => document !== page[place])
    })
    return page
  }

  count(query: ViewQuery<Doc>): number {
    const view = this.#view(query)
    const size = view.size
    currentReads()?.add(this, () => view.size !== size)
    return size
  }

  /** Only for the transaction that guards this table. */
  put(id: string, document: Doc | undefined) {
    const before = this.#documents.get(id)
    if (document) this.#documents.set(id, document)
    else this.#documents.delete(id)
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
    for (const view of this.#orders.values()) view.change(id, before, document)
    for (const [name, reference] of this.#views) {
      const view = reference.deref()
      if (view) view.change(id, before, document)
      else this.#views.delete(name)
    }
  }

  #order(sort: Sort) {
    const name = JSON.stringify(sort)
    const kept = this.#orders.get(name)
    if (kept) return kept
    const order = new OrderedView(sort, () => true, this.options.textOrder, this.#documents.values())
    this.#orders.set(name, order)
    return order
  }

  #view({ sort = {}, only }: ViewQuery<Doc>) {
    if (!only) return this.#order(sort)
    const name = `${JSON.stringify(sort)} ${only.name}`
    let view = this.#views.get(name)?.deref()
    if (!view) {
      view = new OrderedView(sort, only.test, this.options.textOrder, this.#order(sort))
      this.#views.set(name, new WeakRef(view))
    }
    this.#recent.delete(view)
    this.#recent.add(view)
    if (this.#recent.size > keptViews) this.#recent.delete(this.#recent.values().next().value!)
    return view
  }
}

function valuesAt(document: Document | undefined, path: string): unknown[] {
  if (!document) return []
  const value = valueAt(document, path)
  return Array.isArray(value) ? value : [value]
}

const holds = (document: Document | undefined, path: string, value: unknown) => valuesAt(document, path).includes(value)
