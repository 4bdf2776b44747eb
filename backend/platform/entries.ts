import type Database from 'libsql'
import type { Document } from 'live/selector'
import { currentReads } from 'live/server/reads'
import { decode, encode } from 'live/wire'
import type { Period } from 'model/platform/dates'

export interface Entry extends Document {
  createdAt: Date
}

/**
 * A kind of which there are ever more, such as what happened, and which people read from its newest end. Its entries lie
 * on disk alone: a million of them cost neither memory nor time at the start.
 */
export interface EntryKind<Doc extends Entry> {
  name: string
  /** All that an entry is found by: ids of records and people, or numbers. */
  keysOf(entry: Doc): readonly (string | undefined)[]
}

interface EntryQuery<Doc, Row> {
  /** Only entries with this key. */
  key?: string
  /** Both ends included. */
  period?: Period
  /** What is wanted of an entry; one that it gives nothing for is left out. */
  read?(entry: Doc): Row | undefined
}

interface Row {
  number: number
  time: number
  document: string
}

/** Somebody who may see next to nothing of a long time is not searched for longer, as all others wait meanwhile. */
const mostLooked = 10_000
/** So many rows come out of the file in one step. */
const mostAtOnce = 1_000

/**
 * The entries of one kind and company. Write them with `database.put(me.entries(Journal), entry)`, as any record: they
 * are stored with the other changes of the transaction, or not at all. One that is written again may have changed.
 */
export class Entries<Doc extends Entry> {
  constructor(
    private readonly kind: EntryKind<Doc>,
    private readonly place: string,
    private readonly file: EntryFile,
  ) {}

  get(id: string): Doc | undefined {
    currentReads()?.addId(this, id)
    const row = this.file.find(this.place, id)
    return row && (decode(row.document) as Doc)
  }

  /** All with this key, the earliest first: for what has few. */
  lookUp(key: string): Doc[] {
    return this.newest({ key }, 0, Number.MAX_SAFE_INTEGER).reverse()
  }

  /** The newest first, after `from` others. A list that asks is asked again when one of them comes, changes or goes. */
  newest<Row = Doc>({ key = '', period, read }: EntryQuery<Doc, Row>, from: number, count: number): Row[] {
    const [start, end] = [period?.start.getTime() ?? 0, period?.end.getTime() ?? Number.MAX_SAFE_INTEGER]
    const matches = (entry: Document | undefined) => {
      if (!entry) return false
      const { createdAt } = entry as Doc
      return createdAt.getTime() >= start && createdAt.getTime() <= end && this.#keysOf(entry as Doc).has(key)
    }
    currentReads()?.add(this, ({ before, after }) => matches(before) || matches(after))
    const found: Row[] = []
    let looked = 0
    for (const document of this.file.newest(this.place, key, start, end, from + count)) {
      const entry = decode(document) as Doc
      const row = read ? read(entry) : (entry as unknown as Row)
      if (row) found.push(row)
      if (found.length === from + count || (read && ++looked === mostLooked)) break
    }
    return found.slice(from)
  }

  /** Only for the transaction that the change belongs to. */
  put(id: string, entry: Doc | undefined) {
    const before = this.file.find(this.place, id)
    if (before) this.file.remove(this.place, before, this.#keysOf(decode(before.document) as Doc))
    if (!entry) return
    const row = { time: entry.createdAt.getTime(), document: encode(entry) }
    this.file.add(this.place, id, { number: before?.number, ...row }, this.#keysOf(entry))
  }

  /** The empty one stands for all entries. */
  #keysOf(entry: Doc): Set<string> {
    return new Set(['', ...this.kind.keysOf(entry).filter(key => key !== undefined)])
  }
}

export type EntryFile = ReturnType<typeof openEntries>

/** `begin` opens the transaction that the next commit of records ends. */
export function openEntries(database: Database.Database, begin: () => void) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS entries (
      number INTEGER PRIMARY KEY, place TEXT, id TEXT, time INTEGER, document TEXT, UNIQUE (place, id));
    CREATE TABLE IF NOT EXISTS entry_keys (
      place TEXT, key TEXT, time INTEGER, number INTEGER, PRIMARY KEY (place, key, time, number)) WITHOUT ROWID`)
  const found = database.prepare('SELECT number, time, document FROM entries WHERE place = ? AND id = ?')
  const added = database.prepare('INSERT INTO entries VALUES (?, ?, ?, ?, ?)')
  const removed = database.prepare('DELETE FROM entries WHERE number = ?')
  const keyAdded = database.prepare('INSERT INTO entry_keys VALUES (?, ?, ?, ?)')
  const keyRemoved = database.prepare('DELETE FROM entry_keys WHERE place = ? AND key = ? AND time = ? AND number = ?')
  const next = database.prepare(`
    SELECT number, entry_keys.time, document FROM entry_keys JOIN entries USING (number)
    WHERE entry_keys.place = ? AND key = ? AND entry_keys.time >= ? AND (entry_keys.time, number) < (?, ?)
    ORDER BY entry_keys.time DESC, number DESC LIMIT ?`)

  return {
    find: (place: string, id: string) => found.get(place, id) as Row | undefined,
    add(place: string, id: string, { number, time, document }: Partial<Row>, keys: Iterable<string>) {
      begin()
      const { lastInsertRowid } = added.run(number ?? null, place, id, time, document)
      for (const key of keys) keyAdded.run(place, key, time, lastInsertRowid)
    },
    remove(place: string, { number, time }: Row, keys: Iterable<string>) {
      begin()
      removed.run(number)
      for (const key of keys) keyRemoved.run(place, key, time, number)
    },
    /** Reads on in steps for as long as somebody asks for more. */
    *newest(place: string, key: string, start: number, end: number, step: number): Generator<string> {
      let [time, number] = [end, Number.MAX_SAFE_INTEGER]
      for (let rows: Row[] = [], size = Math.min(step, mostAtOnce); ; size = Math.min(2 * size, mostAtOnce)) {
        rows = next.all(place, key, start, time, number, size) as Row[]
        for (const row of rows) yield row.document
        const last = rows.at(-1)
        if (!last || rows.length < size) return
        ;({ time, number } = last)
      }
    },
  }
}
