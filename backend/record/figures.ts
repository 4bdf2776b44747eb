import type { Kind } from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import type { Document } from 'live/selector'
import type { Adding } from 'live/server/Table'
import { dayNumber, isValidDate, type Period, previousPeriod } from 'model/platform/dates'
import { centsOf } from 'model/platform/prices'
import { canAddUp, canCount, groupOf, type PeriodComparison, type Question, readQuestion } from 'model/record/figures'
import { dateOf } from './comparisons'
import { askedOf } from './search'

/** How many there are of one group in one step of time, and what they add up to. */
export interface Figure {
  /** The place of the step. */
  at: number
  /** The id, text or number that they share; the empty text where they say nothing. */
  group: string | number
  count: number
  amount?: number
}

/**
 * Counts what the person sees of the records that a question asks for, in steps that begin at these moments. Nobody counts
 * by a field that he may not see.
 */
export function figuresOf(me: Me, question: Question, steps: readonly Date[] = []): Figure[] {
  if (!canCount(me.rights, question)) throw forbidden()
  const hasAmounts = addsUp(me, question)
  const { kind, date, group, search } = readQuestion(question)
  const { name } = askedOf(me, kind, search)
  const count = () => inSteps(daysOf(me, question, hasAmounts), hasAmounts, question.period, steps)
  if (!name) return count()
  // A change reaches all open pages at once, and most of them ask the same.
  const asked = JSON.stringify([name, date, group, hasAmounts, question.period, steps.map(Number)])
  return me.shared<Document, Figure[]>(recordTables[kind], `figures ${asked}`, count)
}

function inSteps(groups: Groups, hasAmounts: boolean, period: Period | undefined, steps: readonly Date[]): Figure[] {
  const { start = -Infinity, end = Infinity } = period ?? {}
  const [first, last] = [dayNumber(start), dayNumber(end)]
  const stepOf = stepsOf(steps)
  return [...groups].flatMap(([group, days]) => {
    const sums = new Map<number, { count: number; cents: number }>()
    for (const [day, count, cents] of days) {
      if (day < first || day > last) continue
      const at = stepOf(day)
      const sum = sums.get(at) ?? { count: 0, cents: 0 }
      sums.set(at, { count: sum.count + count, cents: sum.cents + cents })
    }
    return [...sums].map(([at, { count, cents }]) => ({ at, group, count, ...(hasAmounts && { amount: cents / 100 }) }))
  })
}

/** All of it together, and that of a period beside as many days before. */
export function comparedOf(me: Me, question: Question): PeriodComparison {
  const nothing = { count: 0, ...(addsUp(me, question) && { amount: 0 }) }
  const totalOf = (period?: Period) => figuresOf(me, { ...question, period })[0] ?? nothing
  const { period } = question
  const { count, amount } = totalOf(period)
  return { count, amount, before: period && totalOf(previousPeriod(period)).amount }
}

const addsUp = (me: Me, question: Question) => !!readQuestion(question).amount && !!canAddUp(me.rights, question.of)

/** Tells the last step that has begun by a day; what lies before the second one belongs to the first. */
export function stepsOf(steps: readonly Date[]): (day: number) => number {
  const begins = steps.map(dayNumber)
  return day => {
    let [at, after] = [0, begins.length]
    while (after - at > 1) {
      const middle = (at + after) >> 1
      if (begins[middle]! <= day) at = middle
      else after = middle
    }
    return at
  }
}

type Fields = Document & Record<string, unknown>
type Groups = Map<string | number, DaySums>

/**
 * Everything that fits, whatever the period: it is kept and follows each change, so that another period costs nothing. What
 * depends on other records besides is counted anew.
 */
function daysOf(me: Me, question: Question, hasAmounts: boolean): Groups {
  const { kind, amount = '', date, group, search } = readQuestion(question)
  const table: Kind<Fields> = recordTables[kind]
  const { test: fits, name } = askedOf(me, kind, search)
  const only = (record: Fields) => (!date || isValidDate(dateOf(record, date))) && (!fits || fits(record))
  const adding: Adding<Fields, Groups> = {
    none: () => new Map(),
    add(groups, record, sign) {
      const key = group ? groupOf(record, group) : ''
      const days = groups.get(key) ?? new DaySums()
      groups.set(key, days)
      const cents = hasAmounts ? centsOf(Number(record[amount] ?? 0)) : 0
      days.add(date ? dayNumber(dateOf(record, date)!) : 0, sign, sign * cents)
    },
  }
  if (table.guarded !== 'withOwner' && name)
    return me.total(table, { test: only, name: `figures ${JSON.stringify([name, date, group, hasAmounts])}` }, adding)
  const groups = adding.none()
  const isStored = date && date !== 'latestDay'
  const records = isStored ? me.between(table, date, question.period!) : me.find(table)
  for (const record of records) if (only(record)) adding.add(groups, record, 1)
  return groups
}

/** So many days stand together: one that was typed a thousand years off takes no room for all between. */
const inRow = 64

/** How many records there are on each day, and their cents. */
class DaySums {
  // What is kept is weighed, and that looks at everything but private names.
  private readonly rows = new Map<number, Float64Array>()

  add(day: number, count: number, cents: number) {
    const index = Math.floor(day / inRow)
    const row = this.rows.get(index) ?? new Float64Array(2 * inRow)
    this.rows.set(index, row)
    const at = 2 * (day - index * inRow)
    row[at]! += count
    row[at + 1]! += cents
  }

  /** Those that have any, in no order. */
  *[Symbol.iterator](): Generator<[day: number, count: number, cents: number]> {
    for (const [index, row] of this.rows)
      for (let at = 0; at < row.length; at += 2) if (row[at]) yield [index * inRow + at / 2, row[at]!, row[at + 1]!]
  }
}
