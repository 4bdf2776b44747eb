/*
 * Tests copies against real files: one is written while records keep coming, then put in the place
 * of the database and opened. The second half damages a database in two ways and expects the next
 * start to fail. All tests share one folder path, which is removed after each of them, so a
 * backend has to be closed before its files are moved or damaged.
 */
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { Tags } from 'backend/record/kinds'
import Database from 'libsql'
import { afterEach, expect, test } from 'vitest'
import { Backend } from './backend'
import { copyEachNight, copyFile, copyWhenWanted, wishFile } from './copies'
import { Calls } from './correspondence'
import { CompanyMe } from './me'
import { databaseFile } from './storage'

const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-copies-'))
afterEach(() => rmSync(dataDir, { recursive: true }))

const open = () => {
  const backend = new Backend({ port: 0, host: '', clientDir: '', mailFrom: '', dataDir }, { answers: {}, feeds: {} })
  return { backend, me: new CompanyMe(backend, 'us', 'Company') }
}

test('a copy has all records of one moment, whatever people write meanwhile; a company starts from it', async () => {
  const { backend, me } = open()
  let written = 0
  // Each transaction adds 20 tags and 20 calls with the same ids. A copy that caught half of one,
  // or took the two kinds at different moments, would show unequal counts.
  const write = () =>
    me.transaction(() => {
      for (const end = written + 20; written < end; written++) {
        const _id = String(written)
        me.insert(Tags, { _id, name: 'x'.repeat(2_000) })
        backend.store.database.put(me.entries(Calls), { _id, number: _id, callDuration: 0, createdAt: new Date() })
      }
    })
  while (written < 5_000) write()
  const before = written
  let isWritten = false
  // Not awaited here, so that writing goes on beside it. The flag is set on failure too, or the
  // loop below would never end.
  const copied = copyEachNight(backend).finally(() => {
    isWritten = true
  })
  while (!isWritten) {
    write()
    // Writing is synchronous, so without this pause the copying would get no turn to go on.
    await nextTurn()
  }
  await copied
  expect(written).toBeGreaterThan(before)
  const { mtimeMs } = statSync(join(dataDir, copyFile))
  // The copy is newer than the latest three o'clock and no wish file lies there, so neither call
  // may touch it.
  await copyEachNight(backend)
  await copyWhenWanted(backend)
  expect(statSync(join(dataDir, copyFile)).mtimeMs).toBe(mtimeMs)
  backend.store.close()

  renameSync(join(dataDir, copyFile), join(dataDir, databaseFile))
  const { backend: restored, me: again } = open()
  const kept = again.find(Tags).length
  // What was committed before the copying began must be in it, while the last writes came too
  // late.
  expect(kept).toBeGreaterThanOrEqual(before)
  expect(kept).toBeLessThan(written)
  expect(again.entries(Calls).count({})).toBe(kept)
  // An empty file will do, since only its existence is looked at.
  writeFileSync(join(dataDir, wishFile), '')
  await copyWhenWanted(restored)
  restored.store.close()
  expect(readdirSync(dataDir).sort()).toEqual(['secret.key', copyFile, databaseFile])
})

test.each([
  [
    'that were cut short',
    () => writeFileSync(join(dataDir, databaseFile), readFileSync(join(dataDir, databaseFile)).subarray(0, 300_000)),
  ],
  [
    'with a mail that no program reads',
    () => {
      const database = new Database(join(dataDir, databaseFile))
      // This drops the closing quote of the key, so the document can no longer be parsed although
      // the database can still be opened and changed.
      database.exec(`UPDATE records SET document = replace(document, '"name"', '"name')`)
      database.close()
    },
  ],
])('a start refuses records %s', (_what, damage) => {
  const { backend, me } = open()
  me.transaction(() => {
    // That makes about a million characters, so a file cut to 300,000 bytes ends in the midst of
    // them.
    for (let index = 0; index < 500; index++) me.insert(Tags, { _id: String(index), name: 'x'.repeat(2_000) })
  })
  backend.store.close()
  damage()
  expect(open).toThrow(expect.objectContaining({ code: 'SQLITE_CORRUPT' }))
})
