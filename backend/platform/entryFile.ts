import type Database from 'libsql'
import { isSame } from 'live/merge'

interface EntryRow {
  number: number
  time: number
  document: string
}

/** What stands beside an entry, so that it is found and counted without a look at it. */
export interface EntryMarks {
  keys: ReadonlySet<string>
  /** The text as it is searched; empty for what nobody searches. */
  text: string
  /** What it is counted under on its day. */
  names: readonly string[]
  day: number
  seconds: number
}

export interface DayCount {
  /** Empty where no groups were asked for. */
  group: string
  /** `dayNumber` counts them. */
  day: number
  count: number
  seconds: number
}

interface Span {
  start: number
  end: number
}

interface EntrySearch extends Span {
  /** Entries with any of them. */
  keys: readonly string[]
  /** All words of one of these lists. */
  readings: string[][]
  /** So many come out at once, as long as somebody asks for more. */
  step: number
  /** So many are left out first; only for one key and no words. */
  skip: number
}

type Position = Omit<EntryRow, 'document'>

/** So many rows come out of the file in one step. */
const mostAtOnce = 1_000
/** Words that more entries have are soon found among the newest ones. */
const mostWithText = 10_000
/** The index knows three letters in a row. */
const shortestText = 3
/** Each letter costs a look into the index; a longer word is compared with what these find. */
const longestText = 50

export type EntryFile = ReturnType<typeof openEntries>

/** `begin` opens the transaction that the next commit of records ends. */
export function openEntries(database: Database.Database, begin: () => void) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS entries (
      number INTEGER PRIMARY KEY, place TEXT, id TEXT, time INTEGER, document TEXT, UNIQUE (place, id));
    CREATE TABLE IF NOT EXISTS entry_keys (
      place TEXT, key TEXT, time INTEGER, number INTEGER, PRIMARY KEY (place, key, time, number)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS entry_days (
      place TEXT, name TEXT, day INTEGER, count INTEGER, seconds REAL, PRIMARY KEY (place, name, day)) WITHOUT ROWID;
    CREATE VIRTUAL TABLE IF NOT EXISTS entry_texts USING fts5(
      text, content = '', contentless_delete = 1, tokenize = 'trigram case_sensitive 1')`)
  const found = database.prepare('SELECT number, time, document FROM entries WHERE place = ? AND id = ?')
  const added = database.prepare('INSERT INTO entries VALUES (?, ?, ?, ?, ?)')
  const removed = database.prepare('DELETE FROM entries WHERE number = ?')
  const keyAdded = database.prepare('INSERT INTO entry_keys VALUES (?, ?, ?, ?)')
  const keyRemoved = database.prepare('DELETE FROM entry_keys WHERE place = ? AND key = ? AND time = ? AND number = ?')
  const textAdded = database.prepare('INSERT INTO entry_texts (rowid, text) VALUES (?, ?)')
  const textRemoved = database.prepare('DELETE FROM entry_texts WHERE rowid = ?')
  const counted = database.prepare(`
    INSERT INTO entry_days VALUES (?, ?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET count = count + excluded.count, seconds = seconds + excluded.seconds`)
  const next = database.prepare(`
    SELECT number, entry_keys.time, document FROM entry_keys JOIN entries USING (number)
    WHERE entry_keys.place = ? AND key = ? AND entry_keys.time >= ? AND (entry_keys.time, number) < (?, ?)
    ORDER BY entry_keys.time DESC, number DESC LIMIT ?`)
  const positionOf = database.prepare(`
    SELECT time, number FROM entry_keys WHERE place = ? AND key = ? AND time BETWEEN ? AND ?
    ORDER BY time DESC, number DESC LIMIT 1 OFFSET ?`)
  const numbersWith = database.prepare('SELECT rowid FROM entry_texts WHERE text MATCH ? LIMIT ?')
  // The signs keep SQLite from beginning with all entries of the place.
  const positions = database.prepare(`
    SELECT number, time FROM entries
    WHERE number IN (SELECT value FROM json_each(?1)) AND +place = ?2 AND +time BETWEEN ?4 AND ?5 AND EXISTS (
      SELECT 1 FROM entry_keys AS held
      WHERE held.place = ?2 AND key IN (SELECT value FROM json_each(?3))
        AND held.time = entries.time AND held.number = entries.number)
    ORDER BY time DESC, number DESC`)
  const documentAt = database.prepare('SELECT document FROM entries WHERE number = ?')
  const inPeriod = 'FROM entry_keys WHERE place = ? AND time BETWEEN ? AND ? AND key'
  const countOfOne = database.prepare(`SELECT count(*) AS count ${inPeriod} = ?`)
  const countOfMany = database.prepare(
    `SELECT count(DISTINCT number) AS count ${inPeriod} IN (SELECT value FROM json_each(?))`,
  )
  const days = database.prepare(`
    SELECT name AS "group", day, count, seconds FROM entry_days
    WHERE place = ? AND name >= ? AND name < ? AND day BETWEEN ? AND ? AND count > 0`)

  const count = (place: string, { names, day, seconds }: EntryMarks, sign: 1 | -1) => {
    for (const name of names) counted.run(place, name, day, sign, sign * seconds)
  }

  /** The newest first, in steps for as long as somebody asks for more. */
  function* withKey(place: string, key: string, { start, end }: Span, step: number, skip = 0): Generator<EntryRow> {
    let { time, number } = { time: end, number: Number.MAX_SAFE_INTEGER }
    if (skip > 0) {
      const last = positionOf.get(place, key, start, end, skip - 1) as Position | undefined
      if (!last) return
      ;({ time, number } = last)
    }
    for (let rows: EntryRow[] = [], size = Math.min(step, mostAtOnce); ; size = Math.min(2 * size, mostAtOnce)) {
      rows = next.all(place, key, start, time, number, size) as EntryRow[]
      yield* rows
      const last = rows.at(-1)
      if (!last || rows.length < size) return
      ;({ time, number } = last)
    }
  }

  /** Nothing where the index cannot tell, or so many have it that reading the newest ones is faster. */
  function withText(place: string, keys: readonly string[], readings: string[][], { start, end }: Span) {
    const phrases = readings.map(words =>
      words
        .map(word => [...word].slice(0, longestText))
        .filter(letters => letters.length >= shortestText)
        .map(letters => `"${letters.join('').replaceAll('"', '""')}"`)
        .join(' AND '),
    )
    if (phrases.some(phrase => !phrase)) return undefined
    const wanted = phrases.map(phrase => `(${phrase})`).join(' OR ')
    const numbers = numbersWith.all(wanted, mostWithText + 1) as { rowid: number }[]
    if (numbers.length > mostWithText) return undefined
    const rowids = JSON.stringify(numbers.map(({ rowid }) => rowid))
    return positions.all(rowids, place, JSON.stringify(keys), start, end) as Position[]
  }

  return {
    find: (place: string, id: string) => found.get(place, id) as EntryRow | undefined,

    /** Puts an entry in the place of another, or of nothing; nothing in its place removes it. */
    replace(
      place: string,
      id: string,
      before: (EntryRow & EntryMarks) | undefined,
      after: (Omit<EntryRow, 'number'> & EntryMarks) | undefined,
    ) {
      begin()
      // What stays as it was is not written again.
      const isSameTime = before?.time === after?.time
      const hasStayed = (key: string) => isSameTime && !!before?.keys.has(key) && !!after?.keys.has(key)
      const isSameText = before?.text === after?.text
      const isSameCount = isSame(countedOf(before), countedOf(after))
      if (before) {
        removed.run(before.number)
        for (const key of before.keys) if (!hasStayed(key)) keyRemoved.run(place, key, before.time, before.number)
        if (before.text && !isSameText) textRemoved.run(before.number)
        if (!isSameCount) count(place, before, -1)
      }
      if (!after) return
      const { lastInsertRowid } = added.run(before?.number ?? null, place, id, after.time, after.document)
      for (const key of after.keys) if (!hasStayed(key)) keyAdded.run(place, key, after.time, lastInsertRowid)
      if (after.text && !isSameText) textAdded.run(lastInsertRowid, indexed(after.text))
      if (!isSameCount) count(place, after, 1)
    },

    /** The newest first. Where words are asked for, some may not have them. */
    *newest(place: string, { keys, readings, skip, step, ...span }: EntrySearch): Generator<string> {
      const few = readings.length > 0 ? withText(place, keys, readings, span) : undefined
      if (few) for (const { number } of few) yield (documentAt.get(number) as EntryRow).document
      else if (keys.length === 1) for (const { document } of withKey(place, keys[0]!, span, step, skip)) yield document
      else {
        const ownStep = Math.ceil(step / keys.length) + 1
        for (const { document } of merged(keys.map(key => withKey(place, key, span, ownStep)))) yield document
      }
    },

    count(place: string, keys: readonly string[], { start, end }: Span): number {
      const row =
        keys.length === 1
          ? countOfOne.get(place, start, end, keys[0])
          : countOfMany.get(place, start, end, JSON.stringify(keys))
      return (row as { count: number }).count
    },

    /** All names from one up to another, which is not among them. */
    days: (place: string, from: string, to: string, first: number, last: number) =>
      days.all(place, from, to, first, last) as DayCount[],
  }
}

const countedOf = (marks?: EntryMarks) => marks && [marks.names, marks.day, marks.seconds]

/** For SQLite a text ends with such a letter. */
const indexed = (text: string) => text.replaceAll('\0', ' ')

/** One row after the other out of several that are in order, each once. */
function* merged(all: Generator<EntryRow>[]): Generator<EntryRow> {
  const isNewer = (one: EntryRow, other: EntryRow) =>
    one.time > other.time || (one.time === other.time && one.number > other.number)
  const heads = new Map<Generator<EntryRow>, EntryRow>()
  const advance = (rows: Generator<EntryRow>) => {
    const { value, done } = rows.next()
    if (done) heads.delete(rows)
    else heads.set(rows, value)
  }
  for (const rows of all) advance(rows)
  while (heads.size > 0) {
    const newest = [...heads.values()].reduce((best, row) => (isNewer(row, best) ? row : best))
    yield newest
    for (const [rows, { number }] of heads) if (number === newest.number) advance(rows)
  }
}
