import { changedAt, type Document } from 'live/selector'
import { Database } from 'live/server/Database'
import { Allowance } from 'live/server/Recent'
import type { Change } from 'live/server/reads'
import { SharedWork } from 'live/server/SharedWork'
import { Table } from 'live/server/Table'
import { alphabetKey } from 'model/platform/letters'
import { Entries, type Entry, type EntryKind } from './entries'
import { groupKeys, type Kind } from './kinds'
import { forgetters } from './memory'
import type { Vault } from './secrets'
import type { RowStorage } from './storage'

/** Shared records (accounts, languages) belong to no tenant. */
const everybody = ''

interface Place {
  tenant: string
  kind: Kind<Document>
}

/** All records: a table for each kind and tenant, so that nobody can reach into another company's by mistake. */
export class Store {
  readonly database: Database
  isClosed = false
  readonly #tables = new Map<string, Table<Document>>()
  readonly #places = new Map<object, Place>()
  readonly #entries = new Map<string, object>()
  readonly #stored = new Map<string, Document[]>()
  /** What is only kept to be quick. */
  readonly #allowance = new Allowance()
  readonly #forget = () =>
    [...this.#tables.values()].reduce((size, table) => size + table.forgetOrders(), this.#allowance.empty())
  readonly #shared = new SharedWork(this.#allowance)
  #listeners: ((changes: Change[]) => void)[] = [changes => this.#shared.changed(changes)]

  constructor(
    readonly storage: RowStorage,
    private readonly vault: Vault,
  ) {
    forgetters.add(this.#forget)
    for (const { tenant, kind, documents } of storage.tables()) this.#stored.set(`${tenant}/${kind}`, documents)
    this.database = new Database({ write: changes => this.#write(changes), undo: () => storage.undo() }, changes => {
      for (const listener of this.#listeners) listener(changes)
    })
  }

  get isEmpty() {
    return this.#stored.size === 0 && this.#tables.size === 0
  }

  table<Doc extends Document>(kind: Kind<Doc>, tenant: string): Table<Doc> {
    const place = { tenant: kind.shared ? everybody : tenant, kind: kind as unknown as Kind<Document> }
    const name = `${place.tenant}/${kind.name}`
    let table = this.#tables.get(name) as Table<Doc> | undefined
    if (!table) {
      const keys = kind.guarded === true ? { ...groupKeys, ...kind.keys } : kind.keys
      table = new Table<Doc>({ keys, textOrder: alphabetKey, allowance: this.#allowance })
      for (const document of this.#stored.get(name) ?? [])
        table.put(document._id, mapTexts(document, kind.secrets, this.vault.unlock) as Doc)
      this.#stored.delete(name)
      this.#tables.set(name, table as unknown as Table<Document>)
      this.#places.set(table, place)
    }
    return table
  }

  /** What lies on disk alone. */
  entries<Doc extends Entry>(kind: EntryKind<Doc>, tenant: string): Entries<Doc> {
    const place = `${tenant}/${kind.name}`
    const known = this.#entries.get(place) as Entries<Doc> | undefined
    const entries = known ?? new Entries(kind, tenant, this.storage.entries)
    this.#entries.set(place, entries)
    return entries
  }

  /** Works it out once for all who ask, until something changes that it reads; `name` says what else it depends on. */
  shared<Result>(name: string, work: () => Result): Result {
    return this.database.isChanging ? work() : this.#shared.get(name, work)
  }

  /** Hears of every commit, after it is on disk. */
  onCommit(listener: (changes: Change[]) => void) {
    this.#listeners.push(listener)
  }

  close() {
    this.isClosed = true
    this.#listeners = []
    forgetters.delete(this.#forget)
    this.storage.close()
  }

  #write(changes: Change[]) {
    this.storage.write(
      changes.flatMap(({ table, id, after }) => {
        const place = this.#places.get(table)
        // Entries are there already.
        if (!place) return []
        const { tenant, kind } = place
        return [{ tenant, kind: kind.name, id, document: after && mapTexts(after, kind.secrets, this.vault.lock) }]
      }),
    )
  }
}

/** The document with the texts at these paths replaced. */
const mapTexts = <Doc extends object>(document: Doc, paths: readonly string[] = [], change: (text: string) => string) =>
  paths.reduce(
    (changed, path) => changedAt(changed, path, value => (typeof value === 'string' ? change(value) : value)),
    document,
  )
