import { type Answer, can, isHidden, type Rights } from 'model/accounts/rights'
import { ownersOf } from 'model/activity/notes'
import { type Period, toDayFromMilliSecond } from 'model/platform/dates'
import { record } from 'model/platform/schema'
import { z } from 'zod'
import type { Search, SearchCriteria } from './criteria'
import { type Criterion, rightsOf } from './criterion'
import { type RecordKind, recordKinds } from './recordKinds'

interface Counted<Kind extends RecordKind> {
  kind: Kind
  /** The field that adds up, in one currency. */
  amount?: string
  /** What can be counted of them: all that fit a search, each on the day of one of its dates. */
  tabs: Record<string, { date: string; search?: SearchCriteria<Kind> }>
  /** What they can be told apart by: a field, the kind of record that they hang on, or the days from one date to another. */
  groups: Record<string, string | readonly [from: string, until: string]>
}

/** Stands in place of a field: the kind of record that a task or a note hangs on. */
const ownerKind = 'owner'

const ofCustomers = {
  tabs: { all: { date: 'createdAt' } },
  groups: { by_category: 'contactCategory', by_source: 'contactSource' },
}

const ofStaged = {
  amount: 'budget',
  tabs: {
    all: { date: 'createdAt' },
    open: { date: 'createdAt', search: { status: 'null' } },
    successful: { date: 'endDay', search: { status: 'true' } },
    failed: { date: 'endDay', search: { status: 'false' } },
  },
} as const

const ofMoney = {
  amount: 'amount',
  tabs: { all: { date: 'date' } },
  groups: { by_users: 'responsibleUser', by_authors: 'author', by_category: 'category' },
} as const

/** All that is counted, and which date says when: a figure, its chart and the list behind it ask this one table. */
export const figures = {
  companies: { kind: 'company', ...ofCustomers },
  contacts: { kind: 'contact', ...ofCustomers },
  deals: {
    kind: 'deal',
    ...ofStaged,
    tabs: {
      ...ofStaged.tabs,
      expected: { date: 'date', search: { status: 'null' } },
      /** Each as the tab of its status has it. */
      latest: { date: 'latestDay' },
    },
    groups: {
      by_users: 'responsibleUser',
      by_authors: 'author',
      by_fail_reasons: 'fail_reason',
      by_deadline: ['createdAt', 'endDay'],
      by_source: 'contactSource',
      by_pipe: 'pipe',
      by_line: 'line',
      by_status: 'status',
    },
  },
  expenses: { kind: 'expense', ...ofMoney },
  incomes: { kind: 'income', ...ofMoney },
  products: {
    kind: 'product',
    tabs: { all: { date: 'createdAt' } },
    groups: { by_authors: 'userId', by_manufacturer: 'manufacturer', by_category: 'category' },
  },
  projects: { kind: 'project', ...ofStaged, groups: { by_source: 'contactSource' } },
  tasks: {
    kind: 'task',
    tabs: {
      all: { date: 'createdAt' },
      completed: { date: 'finishedAt', search: { done: true } },
      overdue: { date: 'deadline', search: { done: false, isPast: true } },
    },
    groups: { by_receivers: 'responsibleUser', by_authors: 'author', by_assignee: ownerKind, by_types: 'tasktype' },
  },
} as const satisfies Record<string, { [Kind in RecordKind]: Counted<Kind> }[RecordKind]>

type Figures = typeof figures
export type FigureName = keyof Figures
export type FigureGroupName = { [Of in FigureName]: keyof Figures[Of]['groups'] }[FigureName]

/** What is counted: those of a tab, perhaps narrowed, told apart and within a period of whole days. */
export type Question = {
  [Of in FigureName]: {
    of: Of
    tab: keyof Figures[Of]['tabs']
    group?: keyof Figures[Of]['groups']
    /** Without one all count, also those that have no date yet. */
    period?: Period
    /** Sums need a currency in it: amounts of several ones add up to nothing. */
    search?: SearchCriteria<Figures[Of]['kind']>
  }
}[FigureName]

export type QuestionOf<Of extends FigureName> = Extract<Question, { of: Of }>

/** The question with what the table says of it. */
export function readQuestion({ of, tab, group, period, search }: Question) {
  const { kind, amount, tabs, groups }: Counted<RecordKind> = figures[of]
  const { date, search: ofTab } = tabs[tab]!
  return {
    kind,
    amount: (search as { currency?: string } | undefined)?.currency ? amount : undefined,
    date: period && date,
    group: group && groups[group],
    search: { ...search, ...ofTab },
  }
}

/** Finds the records that a figure has counted. */
export function searchBehind(question: Question): Search {
  const { date, search } = readQuestion(question)
  const { start, end } = question.period ?? {}
  return date ? { ...search, [date]: { $gte: start, $lte: end } } : search
}

/** May this person have it answered? He has to see every field that the question needs: else it is refused. */
export function canCount(rights: Rights, question: Question): Answer {
  const { kind, group = [] } = readQuestion(question)
  const { module } = recordKinds[kind]
  const known: Record<string, Criterion> = recordKinds[kind].criteria
  const fields = [...Object.keys(searchBehind(question) ?? {}).flatMap(key => rightsOf(known[key]!)), ...[group].flat()]
  return can(rights, module, 'show') && !fields.some(field => isHidden(rights, module, field))
}

/** May he see what they add up to? */
export const canAddUp = (rights: Rights, of: FigureName): Answer => {
  const { kind, amount }: Counted<RecordKind> = figures[of]
  const { module } = recordKinds[kind]
  return can(rights, module, 'show') && !!amount && ![amount, 'currency'].some(field => isHidden(rights, module, field))
}

/** What a record is counted under; the empty text where it says nothing. */
export function groupOf(record: object, group: string | readonly [from: string, until: string]): string | number {
  const fields = record as Record<string, unknown>
  if (typeof group !== 'string') return toDayFromMilliSecond(Number(fields[group[1]]) - Number(fields[group[0]]))
  const value = group === ownerKind ? ownersOf(record)[0]?.kind : fields[group]
  return value === undefined || value === null || value === 'none' ? '' : String(value)
}

/** A figure of a period, and what it came to in as many days before. */
export const PeriodComparison = record({
  count: z.number(),
  amount: z.number().optional(),
  before: z.number().optional(),
})
export type PeriodComparison = z.infer<typeof PeriodComparison>

/** By how much a sum has changed. Beside nothing there is no percentage. */
export function changeSince({ amount, before }: PeriodComparison): { percent: number; isMore: boolean } | undefined {
  if (amount === undefined || before === undefined || before <= 0) return undefined
  return { percent: Math.round((100 * Math.abs(amount - before)) / before), isMore: amount > before }
}
