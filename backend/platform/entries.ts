import type { Document } from 'live/selector'
import { currentReads } from 'live/server/reads'
import { decode, encode } from 'live/wire'
import { dayNumber, type Period } from 'model/platform/dates'
import { readingsOf, searchable, wordTest } from 'model/platform/words'
import type { DayCount, EntryFile, EntryMarks } from './entryFile'

export interface Entry extends Document {
  createdAt: Date
}

/**
 * A kind of which there are ever more, such as what happened, and which people read from its newest end. Its entries lie
 * on disk alone: a million of them cost neither memory nor time at the start. What they are found and counted by lies
 * beside them, so where that is to change, the stored ones need an upgrade.
 */
export interface EntryKind<Doc extends Entry> {
  name: string
  /** All that an entry is found by: ids of records and people, or numbers. */
  keysOf(entry: Doc): readonly (string | undefined)[]
  /** Where people look for parts of words. */
  textsOf?(entry: Doc): readonly (string | undefined)[]
  /**
   * What statistics count it under on its day: `['incoming', 'incoming <person>']`. What stands behind a blank are groups
   * of what stands before it.
   */
  countedAs?(entry: Doc): readonly string[]
  /** What statistics add up besides. */
  secondsOf?(entry: Doc): number
}

export type PutEntry = <Doc extends Entry>(kind: EntryKind<Doc>, entry: Doc) => void

interface Wanted {
  /** Only entries with this key, or with one of these. */
  key?: string | readonly string[]
  /** Both of its ends are included. */
  period?: Period
}

export interface EntryQuery<Doc, Row> extends Wanted {
  /** Only entries that have each typed word in their texts. */
  text?: string
  /** What is wanted of an entry; one that it gives nothing for is left out. */
  read?(entry: Doc): Row | undefined
}

/** Somebody who may see next to nothing of a long time is not searched for longer, as all others wait meanwhile. */
const mostLooked = 10_000

const spanOf = ({ start, end }: Period = { start: new Date(0), end: new Date(8.64e15) }) => ({
  start: start.getTime(),
  end: end.getTime(),
})

/**
 * The entries of one kind and company. Write them with `database.put(me.entries(Journal), entry)`, as any record: they
 * are stored with the other changes of the transaction, or not at all. One that is written again may have changed.
 */
export class Entries<Doc extends Entry> {
  private readonly place: string

  constructor(
    private readonly kind: EntryKind<Doc>,
    tenant: string,
    private readonly file: EntryFile,
  ) {
    this.place = `${tenant}/${kind.name}`
  }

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
  newest<Row = Doc>({ text = '', read, ...wanted }: EntryQuery<Doc, Row>, from: number, count: number): Row[] {
    const matches = this.#test(wanted)
    const readings = readingsOf(text)
    const hasWords = wordTest(text)
    const hasText = (entry: Doc) => readings.length === 0 || hasWords(textOf(this.kind, entry))
    const concerns = (entry: Document | undefined) => matches(entry) && hasText(entry as Doc)
    currentReads()?.add(this, ({ before, after }) => concerns(before) || concerns(after))
    const keys = keysOf(wanted)
    // Where each entry counts, those before the page need no look.
    const skip = keys.length === 1 && !read && readings.length === 0 ? from : 0
    const step = from + count - skip
    const found: Row[] = []
    let looked = 0
    for (const document of this.file.newest(this.place, { keys, readings, skip, step, ...spanOf(wanted.period) })) {
      const entry = decode(document) as Doc
      const row = hasText(entry) && (read ? read(entry) : (entry as unknown as Row))
      if (row) found.push(row)
      if (found.length === step || ((read || readings.length > 0) && ++looked === mostLooked)) break
    }
    return found.slice(from - skip)
  }

  /** How many there are, without a look at them. */
  count(wanted: Wanted): number {
    const matches = this.#test(wanted)
    currentReads()?.add(this, ({ before, after }) => matches(before) !== matches(after))
    return this.file.count(this.place, keysOf(wanted), spanOf(wanted.period))
  }

  /**
   * How many came on each day and how long they took, as `countedAs` counts them: under one name, or by the groups of that
   * name. Days without any are left out.
   */
  days(name: string, period: Period, by: 'name' | 'group' = 'name'): DayCount[] {
    const [first, last] = [dayNumber(period.start), dayNumber(period.end)]
    const isGroup = by === 'group'
    const start = isGroup ? `${name} ` : name
    const isCounted = (entry: Document | undefined) => {
      const { names, day } = entry ? countOf(this.kind, entry as Doc) : { names: [], day: 0 }
      return (
        day >= first && day <= last && names.some(counted => (isGroup ? counted.startsWith(start) : counted === name))
      )
    }
    currentReads()?.add(this, ({ before, after }) => isCounted(before) || isCounted(after))
    // A blank comes before every other letter, and "!" next.
    const end = isGroup ? `${name}!` : `${name} `
    return this.file
      .days(this.place, start, end, first, last)
      .map(({ group, ...count }) => ({ group: group.slice(start.length), ...count }))
  }

  /** Only for the transaction that the change belongs to. An upgrade may give the entry another id. */
  put(id: string, entry: Doc | undefined) {
    const row = this.file.find(this.place, id)
    const before = row && { ...row, ...marksOf(this.kind, decode(row.document) as Doc) }
    const after = entry && { time: entry.createdAt.getTime(), document: encode(entry), ...marksOf(this.kind, entry) }
    this.file.replace(this.place, entry?._id ?? id, before, after)
  }

  /** For an upgrade: the stored entry was put there when its kind was still like `earlier`. */
  findAnew(id: string, earlier: EntryKind<Doc>) {
    const row = this.file.find(this.place, id)!
    const entry = decode(row.document) as Doc
    this.file.replace(this.place, id, { ...row, ...marksOf(earlier, entry) }, { ...row, ...marksOf(this.kind, entry) })
  }

  #test(wanted: Wanted) {
    const keys = keysOf(wanted)
    const { start, end } = spanOf(wanted.period)
    return (entry: Document | undefined): boolean => {
      if (!entry) return false
      const time = (entry as Doc).createdAt.getTime()
      const held = heldBy(this.kind, entry as Doc)
      return time >= start && time <= end && keys.some(key => held.has(key))
    }
  }
}

const marksOf = <Doc extends Entry>(kind: EntryKind<Doc>, entry: Doc): EntryMarks => ({
  keys: heldBy(kind, entry),
  text: searchable(textOf(kind, entry)),
  ...countOf(kind, entry),
})

/** The empty one stands for all entries. */
const heldBy = <Doc extends Entry>(kind: EntryKind<Doc>, entry: Doc) =>
  new Set(['', ...kind.keysOf(entry).filter(key => key !== undefined)])

const textOf = <Doc extends Entry>(kind: EntryKind<Doc>, entry: Doc) =>
  (kind.textsOf?.(entry) ?? []).filter(Boolean).join('\n')

const countOf = <Doc extends Entry>(kind: EntryKind<Doc>, entry: Doc) => ({
  names: kind.countedAs?.(entry) ?? [],
  day: dayNumber(entry.createdAt),
  seconds: kind.secondsOf?.(entry) ?? 0,
})

const keysOf = ({ key = '' }: Wanted): string[] => [...new Set([key].flat())]
