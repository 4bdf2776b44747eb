import { execFile } from 'node:child_process'
import { chmodSync, existsSync, mkdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import Database from 'libsql'
import type { Document } from 'live/selector'
import { decode, encode } from 'live/wire'
import { Entries } from './entries'
import { type EntryFile, openEntries } from './entryFile'
import { lookAtMemory } from './memory'
import type { Vault } from './secrets'
import { type StoredRecords, upgrades } from './upgrades'

interface StoredPlace {
  /** The tenant whose records they are; empty for records that all share. */
  tenant: string
  kind: string
}

interface StoredRow extends StoredPlace {
  id: string
  document?: Document
}

export interface RowStorage {
  tables(): Iterable<StoredPlace & { documents: Document[] }>
  /** Stores these rows, and the entries that were put there before them. */
  write(rows: StoredRow[]): void
  /** Takes back the entries. */
  undo(): void
  entries: EntryFile
  /** Of the back-end that worked here before this one; it may have stopped long ago. */
  lastWrite?: Date
  /** Writes a copy of the file as it is now, while work goes on, and fails where that is not sound. */
  copyTo(file: string): Promise<void>
  close(): void
}

interface StoredText {
  tenant: string
  id: string
  document: string
}

type Put = (tenant: string, kind: string, id: string, document: object) => void

const run = promisify(execFile)

export const databaseFile = 'tolvan.db'

/** So many pages of the log, and they go into the file: as many as SQLite itself would take. */
const longestLog = 1000

/** Whether a back-end works in this folder: it keeps everybody else out of its records. */
export function isInUse(dataDir: string): boolean {
  const file = join(dataDir, databaseFile)
  if (!existsSync(file)) return false
  const database = new Database(file)
  try {
    // A prepared statement would keep the file open, and out of reach for whoever asks.
    database.exec('SELECT 1 FROM sqlite_schema')
    return false
  } catch (error) {
    if ((error as { code: string }).code === 'SQLITE_BUSY') return true
    throw error
  } finally {
    database.close()
  }
}

/** Whoever comes second is refused: two that keep the records in memory would undo each other's changes. */
function openAlone(file: string) {
  const database = new Database(file)
  try {
    // The folder may have been there before, open to every user of the machine.
    chmodSync(file, 0o600)
    database.exec('PRAGMA locking_mode = EXCLUSIVE')
    // Smaller ones would hold a record in two parts each. A file keeps those that it began with.
    database.exec('PRAGMA page_size = 16384')
    database.exec('PRAGMA journal_mode = WAL')
    database.exec('PRAGMA synchronous = FULL')
    return database
  } catch (error) {
    // Two who come at once would each keep a part of the lock, and the other out.
    database.close()
    throw error
  }
}

/** In records that are read at the start. */
const betweenLooks = 1_000

/** One row a record. Lists are never asked of SQL: everything is read into memory once, and written through. */
export function openStorage(dataDir: string, vault: Vault): RowStorage {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  const file = join(dataDir, databaseFile)
  const log = `${file}-wal`
  const wasCutOff = existsSync(log)
  const lastWrite = statSync(wasCutOff ? log : file, { throwIfNoEntry: false })?.mtime
  const database = openAlone(file)
  database.exec(`CREATE TABLE IF NOT EXISTS records (
    tenant TEXT, kind TEXT, id TEXT, document TEXT NOT NULL, PRIMARY KEY (tenant, kind, id)) WITHOUT ROWID`)
  // What follows reads all records in any case. More is only to be feared after a crash, or in a copy of a folder in use.
  const check = wasCutOff ? 'integrity_check(1)' : 'quick_check(records)'
  const [found] = Object.values(database.prepare(`PRAGMA ${check}`).get() as object)
  if (found !== 'ok') throw damaged(found)
  const insert = database.prepare('INSERT OR REPLACE INTO records VALUES (?, ?, ?, ?)')
  const put: Put = (tenant, kind, id, document) => insert.run(tenant, kind, id, encode(document))
  const entries = openEntries(database, () => begin(database))
  upgrade(database, put, entries, vault)
  const remove = database.prepare('DELETE FROM records WHERE tenant = ? AND kind = ? AND id = ?')
  return {
    entries,
    lastWrite,
    undo: () => undo(database),
    *tables() {
      const places = 'SELECT tenant, kind FROM records WHERE'
      const nextKind = database.prepare(`${places} tenant = ? AND kind > ? ORDER BY kind LIMIT 1`)
      const nextTenant = database.prepare(`${places} tenant > ? ORDER BY tenant, kind LIMIT 1`)
      const after = (tenant: string, kind: string) =>
        (nextKind.get(tenant, kind) ?? nextTenant.get(tenant)) as StoredPlace | undefined
      const documents = database.prepare('SELECT document FROM records WHERE tenant = ? AND kind = ?').raw()
      let place = after('', '')
      while (place) {
        const { tenant, kind } = place
        const found: Document[] = []
        for (const [text] of documents.iterate(tenant, kind) as Iterable<[string]>) {
          if (found.length % betweenLooks === 0) lookAtMemory()
          found.push(read(text, kind))
        }
        yield { tenant, kind, documents: found }
        place = after(tenant, kind)
      }
    },
    write: rows =>
      transaction(database, () => {
        for (const { tenant, kind, id, document } of rows) {
          if (document) put(tenant, kind, id, document)
          else remove.run(tenant, kind, id)
        }
      }),
    async copyTo(place) {
      // All changes go into the log from here on, so the file stays as it is while it is read.
      database.exec('PRAGMA wal_autocheckpoint = 0')
      try {
        database.exec('PRAGMA wal_checkpoint(TRUNCATE)')
        await run(process.execPath, [fileURLToPath(new URL('./copyProcess.js', import.meta.url)), file, place])
      } finally {
        if (database.open) database.exec(`PRAGMA wal_autocheckpoint = ${longestLog}`)
      }
    },
    close() {
      // The library keeps the file open for as long as it knows a statement, so that the lock has to be given up first.
      try {
        database.exec('PRAGMA journal_mode = DELETE')
        database.exec('PRAGMA locking_mode = NORMAL')
        database.exec('SELECT 1 FROM records')
      } catch (error) {
        // What was written last then stays in the log, where the next start finds it.
        if (!isDiskFull(error)) throw error
      }
      database.close()
    },
  }
}

const damaged = (what: unknown) => Object.assign(new Error(`Damaged: ${what}`), { code: 'SQLITE_CORRUPT' })

/** Nobody changes a stored record in place. */
const emptyList = Object.freeze([])

/** The text itself is nothing for a log. */
function read(document: string, kind: string): Document {
  try {
    return decode(document, emptyList) as Document
  } catch {
    throw damaged(`a record of the kind ${kind}`)
  }
}

function transaction(database: Database.Database, work: () => void) {
  begin(database)
  try {
    work()
    database.exec('COMMIT')
  } catch (error) {
    undo(database)
    throw error
  }
}

function begin(database: Database.Database) {
  if (!database.inTransaction) database.exec('BEGIN')
}

function undo(database: Database.Database) {
  // SQLite has taken everything back by itself when the disk is full; to ask for it again would hide why.
  if (database.inTransaction) database.exec('ROLLBACK')
}

export const isDiskFull = (error: unknown) => ['SQLITE_FULL', 'ENOSPC'].includes((error as { code: string }).code)

/** Earlier versions only counted their upgrades. A larger number keeps them from opening what has names. */
const counted = 8

/** Makes of an older folder what this version would have written. The folder itself remembers what is done. */
function upgrade(database: Database.Database, put: Put, entries: EntryFile, { sign }: Vault) {
  database.exec('CREATE TABLE IF NOT EXISTS upgrades (name TEXT PRIMARY KEY) WITHOUT ROWID')
  const names = Object.keys(upgrades)
  const { user_version: version } = database.prepare('PRAGMA user_version').get() as { user_version: number }
  const isNew = database.prepare('SELECT 1 FROM records').get() === undefined
  const noted = database.prepare('SELECT name FROM upgrades').all() as { name: string }[]
  const done = version > counted ? noted.map(({ name }) => name) : names.slice(0, version)
  if (version > counted + 1 || done.some(name => !(name in upgrades)))
    throw Object.assign(new Error('Written by a later version'), { code: 'LATER_DATA' })
  const missing = names.filter(name => !done.includes(name))
  // Nothing is written, so that a full disk can be opened.
  if (version > counted && missing.length === 0) return
  if (!isNew) console.log('Bringing the records up to date. With a million calls that takes some minutes …')

  const rows = database.prepare('SELECT tenant, id, document FROM records WHERE kind = ?')
  const remove = database.prepare('DELETE FROM records WHERE tenant = ? AND kind = ? AND id = ?')
  const allEntries = database.prepare('SELECT place, id FROM entries WHERE place LIKE ?')
  function* placesOf({ name }: { name: string }) {
    for (const { place, id } of allEntries.all(`%/${name}`) as { place: string; id: string }[])
      yield { tenant: place.split('/')[0]!, id }
  }
  const records: StoredRecords = {
    sign,
    readEach(kind, look) {
      for (const { tenant, document } of rows.all(kind) as StoredText[]) look(read(document, kind) as never, tenant)
    },
    changeEach(kind, change) {
      for (const { tenant, id, document } of rows.all(kind) as StoredText[]) {
        const changed = change(read(document, kind) as never, tenant)
        const { _id = id } = (changed ?? {}) as Partial<Document>
        if (changed === null || _id !== id) remove.run(tenant, kind, id)
        if (changed) put(tenant, kind, _id, changed)
      }
    },
    share(kind, documents) {
      for (const document of documents) put('', kind, document._id, document)
    },
    add: (tenant, kind, document) => put(tenant, kind, document._id, document),
    toEntries(kind, replace) {
      for (const { tenant, document } of rows.all(kind) as StoredText[])
        replace(read(document, kind) as never, (entryKind, entry) =>
          new Entries(entryKind, tenant, entries).put(entry._id, entry),
        )
      database.prepare('DELETE FROM records WHERE kind = ?').run(kind)
    },
    findAnew(earlier, kind) {
      for (const { tenant, id } of placesOf(kind)) new Entries(kind, tenant, entries).findAnew(id, earlier)
    },
    changeEntries(kind, change) {
      for (const { tenant, id } of placesOf(kind)) {
        const stored = new Entries(kind, tenant, entries)
        const entry = stored.get(id)!
        const changed = change(entry, tenant)
        if (changed !== entry) stored.put(id, changed)
      }
    },
  }
  const note = database.prepare('INSERT OR IGNORE INTO upgrades VALUES (?)')
  transaction(database, () => {
    if (!isNew) for (const name of missing) upgrades[name]!(records)
    for (const name of names) note.run(name)
    database.exec(`PRAGMA user_version = ${counted + 1}`)
  })
}

export function memoryStorage(): RowStorage {
  const database = new Database(':memory:')
  return {
    tables: () => [],
    write: () => transaction(database, () => {}),
    undo: () => undo(database),
    entries: openEntries(database, () => begin(database)),
    copyTo: async () => {},
    close: () => database.close(),
  }
}
