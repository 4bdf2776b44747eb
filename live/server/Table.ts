import { isSame } from '../merge'
import {
  type Document,
  matcher,
  type Selector,
  type Sort,
  sortKey,
  type TextOrder,
  valueAt,
  valuesAt,
} from '../selector'
import { Order, type SortNames } from './Order'
import { type Allowance, Recent, sizeOf } from './Recent'
import { currentReads } from './reads'
import { Slots } from './Slots'
import { finish, type Steps } from './steps'
import { TextIndex, type TextOf } from './TextIndex'
import { inTable, type Test } from './tests'

export interface ViewQuery<Doc> {
  sort?: Sort
  /** Only documents that pass. What the test knows of other tables has to be read before, not while it runs. */
  only?: Test<Doc>
  /** For a sort by a field that holds ids: their names go into the order. */
  names?: SortNames
}

/** What documents are looked up by that does not stand in them as it is. */
export type Keys = Record<string, (document: never) => unknown[]>

interface TableOptions {
  keys?: Keys
  textOrder?: TextOrder
  /** Which its totals share with whatever else is kept. */
  allowance?: Allowance
}

/** The documents that hold a value: most values, such as phone numbers, stand in one document only. */
type Holders = string | Set<string>

/** Which documents hold a value. */
class ValueIndex<Doc extends Document> implements Steps {
  readonly #holders = new Map<unknown, Holders>()
  #rest?: Iterator<[slot: number, Doc]>

  constructor(
    slots: Slots<Doc>,
    private readonly read: (document: Doc) => readonly unknown[],
  ) {
    this.#rest = slots.entries()
  }

  step(): boolean {
    for (let count = 0; count < 500 && this.#rest; count++) {
      const { value } = this.#rest.next()
      if (value) this.change(value[1]._id, undefined, value[1])
      else this.#rest = undefined
    }
    return !this.#rest
  }

  holds(document: Doc | undefined, value: unknown) {
    return !!document && this.read(document).includes(value)
  }

  idsOf(value: unknown): readonly string[] | ReadonlySet<string> {
    const holders = this.#holders.get(value) ?? []
    return typeof holders === 'string' ? [holders] : holders
  }

  /** A value that stays leaves the document where it stands among the others, so that lists keep their order. */
  change(id: string, before: Doc | undefined, after: Doc | undefined) {
    const old = before ? this.read(before) : []
    const now = after ? this.read(after) : []
    if (old === now) return
    for (const value of missingIn(now, old)) this.#remove(value, id)
    for (const value of missingIn(old, now)) this.#add(value, id)
  }

  #add(value: unknown, id: string) {
    const known = this.#holders.get(value)
    if (known === undefined) this.#holders.set(value, id)
    else if (typeof known !== 'string') known.add(id)
    else if (known !== id) this.#holders.set(value, new Set([known, id]))
  }

  #remove(value: unknown, id: string) {
    const known = this.#holders.get(value)
    if (typeof known !== 'string') known?.delete(id)
    if (known === id || (typeof known === 'object' && known.size === 0)) this.#holders.delete(value)
  }
}

/** Few are compared one by one; a company may name ten thousand people. */
function missingIn(list: readonly unknown[], values: readonly unknown[]) {
  const known = list.length > 10 ? new Set(list) : undefined
  return values.filter(value => !(known ? known.has(value) : list.includes(value)))
}

/** How documents become a total: from nothing, each is added, or taken off with -1. */
export interface Adding<Doc, Total> {
  none(): Total
  add(total: Total, document: Doc, sign: 1 | -1): void
}

interface Kept<Total> {
  total: Total
  tableVersion: number
}

/** In bytes. A total that has missed more changes is worked out again. */
const mostLatest = 2_000_000
/** Those that were searched last are kept. */
const mostTextIndexes = 100

/** All documents of one kind, in memory. Documents are never changed in place: a change puts a new one. */
export class Table<Doc extends Document> {
  readonly #slots = new Slots<Doc>()
  readonly #indexes = new Map<string, ValueIndex<Doc>>()
  readonly #orders = new Map<string, Order<Doc>>()
  readonly #textIndexes = new Map<TextOf<Doc>, TextIndex<Doc>>()
  readonly #totals: Recent<Kept<unknown>>
  /** The last changes, for totals that follow them. */
  readonly #latest: { before?: Doc; after?: Doc; size: number }[] = []
  #latestSize = 0
  #version = 0

  constructor(private readonly options: TableOptions = {}) {
    this.#totals = new Recent(options.allowance)
  }

  /** Grows with every change. */
  get version() {
    currentReads()?.add(this, () => true)
    return this.#version
  }

  get size() {
    currentReads()?.add(this, () => true)
    return this.#slots.size
  }

  get(id: string): Doc | undefined {
    currentReads()?.addId(this, id)
    return this.#slots.get(id)
  }

  /**
   * By a single value at a path, or by one of the table's keys; a list is found by each of its entries. The first call
   * makes an index, which is kept from then on.
   */
  lookUp(path: string, value: unknown): Doc[] {
    return Array.from(this.#holding(path, value), id => this.#slots.get(id)!)
  }

  /** How many `lookUp` would find, as quickly among a million as among two. */
  howMany(path: string, value: unknown): number {
    const ids = this.#holding(path, value)
    return 'size' in ids ? ids.size : ids.length
  }

  /** Whether `lookUp` would find any other document than this one, as quickly among a million as among two. */
  hasOther(path: string, value: unknown, id?: string): boolean {
    for (const other of this.#holding(path, value)) if (other !== id) return true
    return false
  }

  #holding(path: string, value: unknown) {
    const index = this.#index(path)
    const holds = (document: Document | undefined) => index.holds(document as Doc | undefined, value)
    currentReads()?.add(this, ({ before, after }) => holds(before) || holds(after))
    return index.idsOf(value)
  }

  find(selector: Selector<Doc> = {}, sort?: Sort): Doc[] {
    const test: Test<Doc> = matcher(selector)
    const fits = (document: Document | undefined) => !!document && test(document as Doc)
    currentReads()?.add(this, ({ before, after }) => fits(before) || fits(after))
    return sort ? this.#order(sort).all().filter(fits) : this.#passing(test)
  }

  /** One page of an ordered list. Only a change that alters this page counts as a change to what was read. */
  page({ sort = {}, only, names }: ViewQuery<Doc>, from: number, count: number): Doc[] {
    const { documents, touchedBy } = this.#order(sort, names).page(only, from, count)
    currentReads()?.add(this, ({ before, after }) => touchedBy(before as Doc | undefined, after as Doc | undefined))
    return documents
  }

  /** Makes some more of an order that will be asked for; `true` when it is there. */
  prepareOrder = (sort: Sort): boolean => this.#order(sort).step()

  /** The same for texts that will be searched. */
  prepareTexts = (textOf: TextOf<Doc>): boolean => this.#textIndex(textOf).step()

  /** The same for what documents will be looked up by. */
  prepareLookUp = (path: string): boolean => this.#begunIndex(path).step()

  /** Those whose value at the path lies between two others, or is one of them, in its order. */
  between(path: string, from: Date | number, to: Date | number): Doc[] {
    const [first, last] = [from.valueOf(), to.valueOf()]
    const lies = (document: Document | undefined) => {
      const key = sortKey(valueAt(document, path))
      return typeof key === 'number' && key >= first && key <= last
    }
    currentReads()?.add(this, ({ before, after }) => lies(before) || lies(after))
    return this.#order({ [path]: 1 }).between(first, last)
  }

  /**
   * What all that pass come to. With a name it is kept and follows each change, so that a hundred open lists do not add
   * everything up a hundred times: the name has to say all that the test and the adding depend on.
   */
  total<Total>(name: string | undefined, only: Test<Doc> = () => true, { none, add }: Adding<Doc, Total>): Total {
    const passes = (document: Document | undefined) => !!document && only(document as Doc)
    currentReads()?.add(this, ({ before, after }) => passes(before) || passes(after))
    const kept = name ? (this.#totals.get(name) as Kept<Total> | undefined) : undefined
    const changes = kept && this.#changesSince(kept.tableVersion)
    const total = changes ? kept.total : none()
    if (changes)
      for (const { before, after } of changes) {
        if (before && only(before)) add(total, before, -1)
        if (after && only(after)) add(total, after, 1)
      }
    else for (const document of this.#passing(only)) add(total, document, 1)
    if (changes) kept.tableVersion = this.#version
    else if (name) this.#totals.set(name, { total, tableVersion: this.#version })
    return total
  }

  /** Nothing when there were too many. */
  #changesSince(version: number) {
    const count = this.#version - version
    if (count > this.#latest.length) return undefined
    return count === 0 ? [] : this.#latest.slice(-count)
  }

  count(only: Test<Doc> = () => true): number {
    this.#noteTest(only)
    return this.#passing(only).length
  }

  /** The ids of the documents that pass. */
  idsOf(only: Test<Doc>): Set<string> {
    this.#noteTest(only)
    return new Set(this.#passing(only).map(({ _id }) => _id))
  }

  /** Only for the transaction that guards this table. */
  put(id: string, document: Doc | undefined) {
    const before = this.#slots.get(id)
    if (before === document) return
    const slot = this.#slots.put(id, document)
    this.#version++
    if (this.#totals.size > 0) this.#noteChange(before, document)
    for (const index of this.#indexes.values()) index.change(id, before, document)
    for (const texts of this.#textIndexes.values()) texts.change(slot)
    for (const [name, order] of this.#orders) {
      order.change(slot)
      if (order.isForgotten) this.#orders.delete(name)
    }
  }

  /** Those that nobody has asked for since the last time. Gives about how many bytes they took. */
  forgetOrders(): number {
    return [...this.#orders.values()].reduce((size, order) => size + order.forget(), 0)
  }

  #noteChange(before: Doc | undefined, after: Doc | undefined) {
    const size = 100 + sizeOf(before)
    this.#latest.push({ before, after, size })
    this.#latestSize += size
    while (this.#latestSize > mostLatest) this.#latestSize -= this.#latest.shift()!.size
  }

  #passing(only: Test<Doc>): Doc[] {
    return this.#slots.filter(inTable(only, this.#findText))
  }

  readonly #findText = (textOf: TextOf<Doc>, part: string) => this.#textIndex(textOf).find(part)

  #textIndex(textOf: TextOf<Doc>): TextIndex<Doc> {
    const index = this.#textIndexes.get(textOf) ?? new TextIndex(this.#slots, textOf)
    this.#textIndexes.delete(textOf)
    this.#textIndexes.set(textOf, index)
    if (this.#textIndexes.size > mostTextIndexes) this.#textIndexes.delete(this.#textIndexes.keys().next().value!)
    return index
  }

  /** A document that passes before and after a change leaves the answer as it was. */
  #noteTest(only: Test<Doc>) {
    const passes = (document: Document | undefined) => !!document && only(document as Doc)
    currentReads()?.add(this, ({ before, after }) => passes(before) !== passes(after))
  }

  #index(path: string): ValueIndex<Doc> {
    const index = this.#begunIndex(path)
    finish(index)
    return index
  }

  #begunIndex(path: string): ValueIndex<Doc> {
    const read = this.options.keys?.[path] ?? ((document: Document) => valuesAt(document, path))
    const index = this.#indexes.get(path) ?? new ValueIndex(this.#slots, read as (document: Doc) => readonly unknown[])
    this.#indexes.set(path, index)
    return index
  }

  #order(sort: Sort, names?: SortNames) {
    const name = JSON.stringify([sort, names?.variant])
    const kept = this.#orders.get(name)
    if (kept?.names?.version === names?.version && kept) return kept
    if (names) this.#dropOrders(sort, names)
    const order = new Order(sort, this.#slots, this.#findText, this.options.textOrder, names)
    this.#orders.set(name, order)
    return order
  }

  /** Nobody asks again for those by names that have changed since. */
  #dropOrders(sort: Sort, { version }: SortNames) {
    for (const [name, { names }] of this.#orders)
      if (names && names.version !== version && isSame(JSON.parse(name)[0], sort)) this.#orders.delete(name)
  }
}
