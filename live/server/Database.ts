import type { Document } from '../selector'
import type { Change } from './reads'
import { Table } from './Table'

interface Storage {
  /** Stores all changes or none, and returns when they are on disk. */
  write(changes: Change[]): void
  /** Takes back what lies on disk alone and was put there since the last write. */
  undo?(): void
}

/** A table, or what does without one because it lies on disk alone. */
interface Keeper<Doc extends Document> {
  get(id: string): Doc | undefined
  put(id: string, document: Doc | undefined): void
}

interface Transaction {
  changes: Change[]
  /** What waits until the changes are on disk. */
  afterwards: (() => void)[]
}

/** Changes tables in transactions: a rule that throws leaves no trace, one that returns is on disk. */
export class Database {
  #running?: Transaction

  constructor(
    private readonly storage: Storage,
    private readonly committed: (changes: Change[]) => void,
  ) {}

  /** Runs a synchronous rule; inside another transaction it becomes part of that one. */
  transaction<Result>(rule: () => Result): Result {
    if (this.#running) return rule()
    const running: Transaction = { changes: [], afterwards: [] }
    this.#running = running
    const { changes, afterwards } = running
    let result: Result
    let settled: Change[]
    try {
      result = rule()
      if (result instanceof Promise) throw new Error('A transaction cannot wait: do slow work before or after it.')
      settled = settle(changes)
      if (changes.length > 0) this.storage.write(settled)
    } catch (error) {
      for (const { table, id, before } of changes.reverse()) if (table instanceof Table) table.put(id, before)
      this.storage.undo?.()
      throw error
    } finally {
      this.#running = undefined
    }
    if (settled.length > 0) this.committed(settled)
    for (const work of afterwards) work()
    return result
  }

  /** What is read now may be taken back. */
  get isChanging() {
    return !!this.#running && this.#running.changes.length > 0
  }

  /** Runs it once the transaction is on disk, and never when that is taken back. Where there is none, at once. */
  afterwards(work: () => void) {
    if (this.#running) this.#running.afterwards.push(work)
    else work()
  }

  put<Doc extends Document>(table: Keeper<Doc>, document: Doc) {
    this.#change(table, document._id, document)
  }

  remove<Doc extends Document>(table: Keeper<Doc>, id: string) {
    this.#change(table, id, undefined)
  }

  #change<Doc extends Document>(table: Keeper<Doc>, id: string, after: Doc | undefined) {
    if (!this.#running) throw new Error('Tables change only inside a transaction.')
    const before = table.get(id)
    if (before === after) return
    this.#running.changes.push({ table, id, before, after })
    table.put(id, after)
  }
}

/** Several changes of one document become one, from what it was to what it is. */
function settle(changes: Change[]): Change[] {
  const settled = new Map<object, Map<string, Change>>()
  for (const change of changes) {
    const ofTable = settled.get(change.table) ?? new Map<string, Change>()
    settled.set(change.table, ofTable)
    const first = ofTable.get(change.id)
    ofTable.set(change.id, first ? { ...first, after: change.after } : change)
  }
  return [...settled.values()].flatMap(ofTable => [...ofTable.values()].filter(({ before, after }) => before !== after))
}
