import { type Period, wholeDays } from 'model/platform/dates'
import { OptionalId, record } from 'model/platform/schema'
import { type FigureName, figures, type QuestionOf } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'
import { z } from 'zod'

/** Years have four digits: a chart has a place for each year between two of them. */
const Day = z.date().min(new Date('0001-01-01')).max(new Date('9999-12-31T23:59:59.999Z'))

/** What is chosen over a page of figures. Each kind of record knows some of it; the rest leaves it as it is. */
export const FigureQuery = record({
  /** The time from one day to another, both included. */
  dateInterval: record({ start: Day, end: Day }).overwrite(wholeDays),
  user: OptionalId,
  pipe: OptionalId,
  currency: OptionalId,
  store: OptionalId,
  /** Products or services, as their records have it. */
  type: z.number().optional(),
  /** Money of projects that came from a deal, or all other. */
  lead: z.boolean().optional(),
})

const nameIn = <Table extends object>(table: Table) => z.enum(Object.keys(table) as [keyof Table & string])

/** The question of a page that counts such records: one of their tabs, perhaps told apart. */
export const queryOf = <Of extends FigureName>(of: Of) =>
  FigureQuery.extend({
    status: nameIn(figures[of].tabs as (typeof figures)[Of]['tabs']),
    groupOption: nameIn(figures[of].groups as (typeof figures)[Of]['groups']).optional(),
  })

/** What pages call the kinds of record that have categories or sources. */
export const countedObjects = {
  contact: 'contacts',
  company: 'companies',
  leads: 'deals',
  product: 'products',
} as const satisfies Record<string, FigureName>
type CountedObject = keyof typeof countedObjects

/** The question of a page that counts several kinds of record, each told apart in the same way. */
export const queryOfOne = <Name extends CountedObject>(...objects: [Name, ...Name[]]) =>
  FigureQuery.extend({ object: z.enum(objects) })

const OfEntries = FigureQuery.pick({ dateInterval: true, user: true })

/** Calls by direction: how many, how long in all or on average. */
export const callMeasures = ['call_count', 'call_duration', 'avg_call_duration'] as const
export const CallQuery = OfEntries.extend({
  status: z.enum(['all', 'incoming', 'outgoing', 'missed']),
  dataType: z.enum(callMeasures).default('call_count'),
})
export const EmailQuery = z.union([
  OfEntries.extend({
    status: z.literal('sent'),
    groupOption: z.enum(['by_users', 'by_assignee', 'by_status']).optional(),
  }),
  OfEntries.extend({ status: z.literal('received'), groupOption: z.literal('by_users').optional() }),
])
export const SmsQuery = OfEntries.extend({
  status: z.literal('sent'),
  groupOption: z.enum(['by_users', 'by_assignee']).optional(),
})

export type FigureQuery = z.infer<typeof FigureQuery>
export type StatisticsQuery = FigureQuery & { status: string; groupOption?: string; dataType?: string }

/**
 * Both sides ask it the same way: what is counted and what the list behind it shows. It has what such records can be
 * searched by; `more` narrows it further.
 */
export function questionOf<Of extends FigureName>(of: Of, query: StatisticsQuery, more: object = {}) {
  const { dateInterval, status, groupOption, user, pipe, currency, store, type, lead } = query
  const { criteria } = recordKinds[figures[of].kind]
  // Products have an author alone.
  const asked = { responsibleUser: user, userId: user, lead_pipeline: pipe, currency, store, type, fromDeal: lead }
  const search = Object.fromEntries(
    Object.entries(asked).filter(([key, value]) => value !== undefined && value !== '' && key in criteria),
  )
  return {
    of,
    tab: status,
    group: groupOption,
    period: dateInterval,
    search: { ...more, ...search },
  } as QuestionOf<Of> & { period: Period }
}

/** Its answer, with the question: while another one is on its way, this one is still drawn as what it is. */
export const StatisticsResult = record({
  _id: z.string(),
  query: FigureQuery.extend({
    status: z.string(),
    groupOption: z.string().optional(),
    dataType: z.string().optional(),
  }),
  result: z.array(
    record({
      /** The place on the axis of the period. */
      at: z.number(),
      /** What they share; the empty text where they say nothing. */
      group: z.union([z.string(), z.number()]),
      count: z.number(),
      /** Money in the currency of the question, or seconds. */
      amount: z.number().optional(),
    }),
  ),
  /** What all of it came to in as many days before, where that is compared. */
  before: z.number().optional(),
})
export type StatisticsResult = z.infer<typeof StatisticsResult>
