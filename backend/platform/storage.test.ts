import { cpSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { afterEach, expect, test, vi } from 'vitest'
import { openVault, vaultKey } from './secrets'
import { isDiskFull, isInUse, openStorage } from './storage'

const folder = mkdtempSync(join(tmpdir(), 'tolvan-storage-'))
afterEach(() => rmSync(folder, { recursive: true }))

test('a full disk refuses what does not fit, says so, and takes it once there is space', () => {
  const exec = vi.spyOn(Database.prototype, 'exec')
  const storage = openStorage(folder, openVault(vaultKey('key')))
  expect(statSync(join(folder, 'tolvan.db')).mode & 0o777).toBe(0o600)
  const database = exec.mock.contexts[0] as Database.Database
  const rows = ['first', 'second'].map(id => ({
    tenant: 'us',
    kind: 'notes',
    id,
    document: { _id: id, text: 'x'.repeat(50_000) },
  }))
  const kept = () => [...storage.tables()].flatMap(({ documents }) => documents.map(({ _id }) => _id))

  database.exec('PRAGMA max_page_count = 5')
  expect(() => storage.write(rows)).toThrow(expect.toSatisfy(isDiskFull))
  expect(kept()).toEqual([])
  database.exec('PRAGMA max_page_count = 1000')
  storage.write(rows)
  expect(kept()).toEqual(['first', 'second'])
  storage.close()
})

test('a folder is in use while a back-end works there; what a crash left behind can be opened at once', () => {
  const vault = openVault(vaultKey('key'))
  const crashed = join(folder, 'crashed')
  expect(isInUse(folder)).toBe(false)
  const storage = openStorage(folder, vault)
  expect(isInUse(folder)).toBe(true)
  for (const end of ['', '-wal']) cpSync(join(folder, `tolvan.db${end}`), join(crashed, `tolvan.db${end}`))
  expect(isInUse(crashed)).toBe(false)
  openStorage(crashed, vault).close()
  storage.close()
})
