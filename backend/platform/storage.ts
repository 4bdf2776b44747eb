import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import type { Document } from 'live/selector'
import { decode, encode } from 'live/wire'

export interface StoredRow {
  /** The tenant whose record it is; empty for records that all share. */
  tenant: string
  kind: string
  id: string
  document?: Document
}

export interface RowStorage {
  rows(): Iterable<Required<StoredRow>>
  write(rows: StoredRow[]): void
  close(): void
}

/** One row a record. Lists are never asked of SQL: everything is read into memory once, and written through. */
export function openStorage(dataDir: string): RowStorage {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  const database = new Database(join(dataDir, 'tolvan.db'))
  // Whoever comes second is refused: two that keep the records in memory would undo each other's changes.
  database.exec('PRAGMA locking_mode = EXCLUSIVE')
  database.exec('PRAGMA journal_mode = WAL')
  database.exec('PRAGMA synchronous = FULL')
  database.exec(`CREATE TABLE IF NOT EXISTS records (
    tenant TEXT, kind TEXT, id TEXT, document TEXT NOT NULL, PRIMARY KEY (tenant, kind, id)) WITHOUT ROWID`)
  const put = database.prepare('INSERT OR REPLACE INTO records VALUES (?, ?, ?, ?)')
  const remove = database.prepare('DELETE FROM records WHERE tenant = ? AND kind = ? AND id = ?')
  const writeAll = database.transaction((rows: StoredRow[]) => {
    for (const { tenant, kind, id, document } of rows) {
      if (document) put.run(tenant, kind, id, encode(document))
      else remove.run(tenant, kind, id)
    }
  })
  return {
    *rows() {
      for (const row of database.prepare('SELECT * FROM records').iterate()) {
        const { tenant, kind, id, document } = row as { tenant: string; kind: string; id: string; document: string }
        yield { tenant, kind, id, document: decode(document) as Document }
      }
    },
    write: rows => writeAll(rows),
    close() {
      // The library keeps the file open for as long as it knows a statement, so that the lock has to be given up first.
      database.exec('PRAGMA journal_mode = DELETE')
      database.exec('PRAGMA locking_mode = NORMAL')
      database.exec('SELECT 1 FROM records')
      database.close()
    },
  }
}

export const memoryStorage: RowStorage = { rows: () => [], write() {}, close() {} }
