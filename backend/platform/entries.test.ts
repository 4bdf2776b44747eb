import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Change } from 'live/server/reads'
import { noteReads, Reads } from 'live/server/reads'
import { expect, onTestFinished, test } from 'vitest'
import type { Entry, EntryKind } from './entries'
import { openVault, vaultKey } from './secrets'
import { memoryStorage, openStorage } from './storage'
import { Store } from './store'

interface CallEntry extends Entry {
  from?: string
  to?: string
  isSeen?: boolean
}
const Calls: EntryKind<CallEntry> = { name: 'calls', keysOf: ({ from, to }) => [from, to] }

const day = (date: number) => new Date(2026, 0, date)
const call = (date: number, from: string, to = 'office'): CallEntry => ({
  _id: `${from}${date}`,
  ...{ from, to, createdAt: day(date) },
})

test('entries are found by each key and period, newest first, and are kept with their transaction or not at all', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tolvan-entries-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = () => new Store(openStorage(folder), openVault(vaultKey('key')))
  let store = open()
  let calls = store.entries(Calls, 'us')
  const write = (...entries: CallEntry[]) =>
    store.database.transaction(() => {
      for (const entry of entries) store.database.put(calls, entry)
    })
  const ids = (query: Parameters<typeof calls.newest<CallEntry>>[0], from: number, count: number) =>
    calls.newest(query, from, count).map(({ _id }) => _id)

  write(call(2, 'ann'), call(1, 'bob'), call(3, 'ann', 'bob'), call(4, 'office', 'ann'))
  expect(ids({ key: 'ann' }, 0, 9)).toEqual(['office4', 'ann3', 'ann2'])
  expect(ids({ key: 'office', period: { start: day(1), end: day(2) } }, 0, 9)).toEqual(['ann2', 'bob1'])
  expect(ids({ read: entry => (entry.from === 'ann' ? entry : undefined) }, 1, 1)).toEqual(['ann2'])
  expect(store.entries(Calls, 'neighbours').newest({}, 0, 9)).toEqual([])

  expect(() =>
    store.database.transaction(() => {
      store.database.put(calls, { ...call(2, 'ann'), from: 'eve' })
      store.database.remove(calls, 'bob1')
      expect(ids({ key: 'eve' }, 0, 9)).toEqual(['ann2'])
      throw new Error('no')
    }),
  ).toThrow('no')
  write({ ...call(3, 'ann', 'eve'), isSeen: true })
  store.close()

  store = open()
  calls = store.entries(Calls, 'us')
  expect(ids({}, 0, 9)).toEqual(['office4', 'ann3', 'ann2', 'bob1'])
  expect(ids({ key: 'bob' }, 0, 9)).toEqual(['bob1'])
  expect(calls.lookUp('eve')).toEqual([{ ...call(3, 'ann', 'eve'), isSeen: true }])
  store.close()
})

test('a list is worked out again when an entry of its key and period comes, changes or goes', () => {
  const reads = new Reads()
  const calls = new Store(memoryStorage(), openVault(vaultKey('key'))).entries(Calls, 'us')
  noteReads(reads, () => calls.newest({ key: 'ann', period: { start: day(2), end: day(5) } }, 0, 9))
  const touches = (before?: CallEntry, after?: CallEntry) =>
    reads.touchedBy([{ table: calls, id: 'x', before, after } satisfies Change])
  expect(touches(undefined, call(3, 'ann'))).toBe(true)
  expect(touches(call(3, 'ann'), call(3, 'bob'))).toBe(true)
  expect(touches(call(3, 'ann'))).toBe(true)
  expect([touches(undefined, call(3, 'bob')), touches(undefined, call(6, 'ann'))]).toEqual([false, false])
})
