/*
 * Writes calls through a `Store` inside transactions and compares what `Entries` finds with what
 * was written. The first test uses a folder on disk, so that closing and opening again shows what
 * was kept; the others stay in memory. The second makes the same random changes to a plain map and
 * takes the expected answers from there. The third stores nothing: it records one read and asks
 * which changes touch it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chanceOf } from 'backend/demo/chance'
import type { Change } from 'live/server/reads'
import { noteReads, Reads } from 'live/server/reads'
import { wordTest } from 'model/platform/words'
import { expect, onTestFinished, test } from 'vitest'
import type { Entry, EntryKind } from './entries'
import { openVault, vaultKey } from './secrets'
import { memoryStorage, openStorage } from './storage'
import { Store } from './store'

interface CallEntry extends Entry {
  from?: string
  to?: string
  isSeen?: boolean
  text?: string
  length?: number
}
const Calls: EntryKind<CallEntry> = {
  name: 'calls',
  // Either side finds the call. A missing one gives undefined, which `heldBy` leaves out.
  keysOf: ({ from, to }) => [from, to],
  textsOf: ({ text, to }) => [text, to],
  // The blank parts a name from its group: `days('to', period, 'group')` reads `to ann` as group
  // `ann`, while `from ann` can also be asked for as a whole name.
  countedAs: ({ from, to }) => ['all', `from ${from}`, `to ${to}`],
  secondsOf: ({ length = 0 }) => length,
}

const day = (date: number) => new Date(2026, 0, date, 12)
/**
 * Sender and date make the id, so another call with the same two replaces the first, whoever
 * receives it.
 */
const call = (date: number, from: string, to = 'office'): CallEntry => ({
  _id: `${from}${date}`,
  from,
  to,
  createdAt: day(date),
})

test('entries are found by each key and period, newest first, and are kept with their transaction or not at all', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tolvan-entries-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const vault = openVault(vaultKey('key'))
  const open = () => new Store(openStorage(folder, vault), vault)
  let store = open()
  let calls = store.entries(Calls, 'us')
  const write = (...entries: CallEntry[]) =>
    store.database.transaction(() => {
      for (const entry of entries) store.database.put(calls, entry)
    })
  const ids = (query: Parameters<typeof calls.newest<CallEntry>>[0], from: number, count: number) =>
    calls.newest(query, from, count).map(({ _id }) => _id)

  // Written out of order, since the order must come from the time and not from the writing.
  write(call(2, 'ann'), call(1, 'bob'), call(3, 'ann', 'bob'), call(4, 'office', 'ann'))
  expect(ids({ key: 'ann' }, 0, 9)).toEqual(['office4', 'ann3', 'ann2'])
  expect(ids({ key: 'office', period: { start: day(1), end: day(2) } }, 0, 9)).toEqual(['ann2', 'bob1'])
  // With `read` the file skips nothing: `step` is 1 + 1 = 2, `ann3` and `ann2` are found, and
  // `slice(1)` leaves the second.
  expect(ids({ read: entry => (entry.from === 'ann' ? entry : undefined) }, 1, 1)).toEqual(['ann2'])
  expect(store.entries(Calls, 'neighbours').newest({}, 0, 9)).toEqual([])

  expect(() =>
    store.database.transaction(() => {
      // The id stays `ann2`, so the same entry moves from key `ann` to key `eve`.
      store.database.put(calls, { ...call(2, 'ann'), from: 'eve' })
      store.database.remove(calls, 'bob1')
      // The change can be read before the commit; the throw then has to undo it together with the
      // removal of `bob1`.
      expect(ids({ key: 'eve' }, 0, 9)).toEqual(['ann2'])
      throw new Error('no')
    }),
  ).toThrow('no')
  // The receiver changes from bob to eve, so key `bob` has to lose `ann3` and holds only `bob1`
  // after the reopening.
  write({ ...call(3, 'ann', 'eve'), isSeen: true })
  store.close()

  store = open()
  calls = store.entries(Calls, 'us')
  expect(ids({}, 0, 9)).toEqual(['office4', 'ann3', 'ann2', 'bob1'])
  expect(ids({ key: 'bob' }, 0, 9)).toEqual(['bob1'])
  expect(calls.lookUp('eve')).toEqual([{ ...call(3, 'ann', 'eve'), isSeen: true }])
  store.close()
})

test('after any changes, all ways to find and count entries agree with a look at each of them', () => {
  const chance = chanceOf('entries')
  const store = new Store(memoryStorage(), openVault(vaultKey('key')))
  const calls = store.entries(Calls, 'us')
  const people = ['ann', 'bob', 'eve', 'office']
  const texts = ['Şəki çayı', 'ÇAY "Dəniz" 100%', 'Чай и кофе', 'çay\0və', 'ok', '', undefined]
  const kept = new Map<string, CallEntry>()
  store.database.transaction(() => {
    // There are far fewer ids than rounds, so entries are also stored over, removed, and removed
    // when absent.
    for (let round = 0; round < 600; round++) {
      const _id = `call${chance.between(1, 150)}`
      const isGone = chance.happens(20)
      if (isGone) store.database.remove(calls, _id)
      if (isGone) kept.delete(_id)
      else {
        const [from, to, text] = [chance.oneOf(people), chance.oneOf(people), chance.oneOf(texts)]
        const call = { _id, from, to, text, length: chance.between(0, 90), createdAt: day(chance.between(1, 9)) }
        store.database.put(calls, call)
        kept.set(_id, call)
      }
    }
  })

  // Calls of one day share the same time, and the map does not know the numbers that order them in
  // the file. So ids are compared sorted, and times in their order.
  const ids = (entries: CallEntry[]) => entries.map(({ _id }) => _id).sort()
  const period = { start: day(3), end: day(6) }
  const all = [...kept.values()].filter(({ createdAt }) => createdAt >= period.start && createdAt <= period.end)
  // One key goes through `withKey`, several through `merged`. An empty list is not a missing key:
  // it finds nothing. The second `ann` must not double an entry.
  for (const key of ['ann', [], ['bob'], ['ann', 'eve', 'ann', 'nobody']]) {
    const held = all.filter(({ from, to }) => [key].flat().some(one => [from, to].includes(one)))
    const found = calls.newest({ key, period }, 0, 999)
    expect(ids(found)).toEqual(ids(held))
    expect(found.map(({ createdAt }) => createdAt.getTime())).toEqual(
      held.map(({ createdAt }) => createdAt.getTime()).sort((one, other) => other - one),
    )
    // For one key the file itself skips three; for several, up to seven are read and three cut
    // off. Both must give the same page.
    expect(calls.newest({ key, period }, 3, 4)).toEqual(found.slice(3, 7))
    expect(calls.count({ key, period })).toBe(held.length)
    // A word under three letters, such as `k`, is too short for the index, so the newest entries
    // are read instead. Both sides use `wordTest`, so this checks the search around it, not the
    // word rules.
    for (const text of [
      'çay',
      'deniz cay',
      'кофе ч',
      'ÇAYI',
      ' şəkı ',
      'y "d',
      '0%',
      'k',
      'кофе',
      'office',
      '"',
      'çay\0',
      '*',
      '😀😀😀',
    ])
      expect(ids(calls.newest({ key, period, text }, 0, 999)), text).toEqual(
        ids(held.filter(call => wordTest(text)(`${call.text ?? ''}\n${call.to}`))),
      )
  }

  const counts = (entries: CallEntry[]) => [entries.length, entries.reduce((sum, { length = 0 }) => sum + length, 0)]
  // `days` gives a row for each day, so the rows are added up before they are compared with the
  // whole period.
  const added = (days: ReturnType<typeof calls.days>) =>
    days.reduce(([count, seconds], one) => [count! + one.count, seconds! + one.seconds], [0, 0])
  expect(added(calls.days('all', period))).toEqual(counts(all))
  expect(added(calls.days('from ann', period))).toEqual(counts(all.filter(({ from }) => from === 'ann')))
  const byReceiver = calls.days('to', period, 'group')
  for (const person of people) {
    const received = byReceiver.filter(({ group }) => group === person)
    expect(added(received)).toEqual(counts(all.filter(({ to }) => to === person)))
  }
})

test('a list is worked out again when an entry of its key and period comes, changes or goes', () => {
  const reads = new Reads()
  const calls = new Store(memoryStorage(), openVault(vaultKey('key'))).entries(Calls, 'us')
  noteReads(reads, () => calls.newest({ key: 'ann', period: { start: day(2), end: day(5) } }, 0, 9))
  // The changes are made up and never stored, as the recorded read judges them by `before` and
  // `after` alone.
  const touches = (before?: CallEntry, after?: CallEntry) =>
    reads.touchedBy([{ table: calls, id: 'x', before, after } satisfies Change])
  expect(touches(undefined, call(3, 'ann'))).toBe(true)
  // Only the state before has ann's key, which is enough, as the call leaves the list.
  expect(touches(call(3, 'ann'), call(3, 'bob'))).toBe(true)
  expect(touches(call(3, 'ann'))).toBe(true)
  // The first has neither side with ann, and the second comes a day after the period ends.
  expect([touches(undefined, call(3, 'bob')), touches(undefined, call(6, 'ann'))]).toEqual([false, false])
})
