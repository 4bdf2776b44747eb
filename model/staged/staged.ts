import type { StagePeriod } from 'model/deals/pipelines'
import { type ColumnRow, selection } from 'model/record/columnRows'
import { exported, type FieldKey } from 'model/record/fieldKeys'

/** What tells where a deal or a project stands. */
export const progress = { _id: true, budget: true, currency: true, pipe: true, line: true, status: true } as const

// The way through the stages

/** Sorts stages as the company has arranged them. */
export const byIndex = (a: { index: number }, b: { index: number }) => a.index - b.index

const day = 24 * 60 * 60 * 1000

/** Whole days between two moments, as a clock counts them: the night alone makes none. */
export const daysBetween = (from: Date, until: Date | number) => Math.trunc((until.valueOf() - from.getTime()) / day)

/** How long the last visit to a stage was, or is so far; nothing where there was none. */
export function daysInStage(periods: readonly StagePeriod[] = [], stage: string, now: number): number | undefined {
  const visit = periods.findLast(({ line_id }) => line_id === stage)
  return visit && daysBetween(visit.sDate, visit.eDate ?? now)
}

/** The present visit ends. A day is named by its midnight, which may lie before the visit began. */
export const leftAt = (periods: readonly StagePeriod[], moment: Date): StagePeriod[] =>
  periods.map(period => (period.eDate ? period : { ...period, eDate: moment < period.sDate ? period.sDate : moment }))

export const enteredAt = (periods: readonly StagePeriod[], stage: string, moment: Date): StagePeriod[] => [
  ...leftAt(periods, moment),
  { line_id: stage, sDate: moment, eDate: null },
]

// Lists

/** Deals and projects differ in their name and in the date on which they should end. */
export const stagedColumns = (name: ColumnRow, date: Pick<ColumnRow, 'field' | 'sortBy'>): ColumnRow[] =>
  [
    selection,
    { field: 'contacts', title: 'contact.contact' },
    { field: 'contactPhone', title: 'contact.contactPhone' },
    { field: 'company', title: 'contact.company' },
    { field: 'voen', title: 'sms.company_voen', sortBy: 'voen' },
    { field: 'companyPhone', title: 'contact.companyPhone' },
    { field: 'budget', title: 'contact.budget', sortBy: 'budget' },
    { field: 'line', title: 'contact.pipeline' },
    { ...name, sortBy: name.field, width: 187 },
    { field: 'responsibleUser', title: 'contact.responsibleUser' },
    { field: 'tagIds', title: 'contact.tagIds' },
    { ...date, title: 'contact.tarix' },
    { field: 'status', title: 'lead.status', sortBy: 'status' },
    { field: 'groupId', title: 'contact.groupId' },
    { field: 'fail_reason', title: 'lead.ugursuzluq_sebebi' },
    { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt' },
    { field: 'endDay', title: 'lead.endDay', sortBy: 'endDay' },
    { field: 'fail_desc', title: '_fail_desc' },
    { field: 'contactSource', title: 'contact.contactSource' },
    { field: 'debt', title: 'debt' },
    { field: 'paid', title: 'paidAmount' },
  ].map(column => ({ width: 252, ...column }))

/** What a user group can be let see of both. */
export const stagedFields = `contacts company voen budget currency pipe line date tagIds responsibleUser groupId lineDates
  createdAt status author followers`

export const stagedFieldKeys = (name: FieldKey): FieldKey[] => [
  exported('company', 'contact.company'),
  exported('budget', 'contact.budget'),
  exported('currency', 'product.currency'),
  exported('line', 'contact.pipeline'),
  name,
  exported('groupId', 'contact.groupId'),
  exported('date', 'contact.tarix'),
  exported('status', 'lead.status'),
  exported('fail_reason', 'lead.ugursuzluq_sebebi'),
  exported('responsibleUser', 'contact.responsibleUser'),
  exported('tagIds', 'contact.tagIds'),
  exported('createdAt', 'contact.createdAt'),
  exported('author', 'contact.author'),
  exported('contacts', 'contact.contact'),
  exported('voen', '_voen'),
  exported('paid', 'paidAmount'),
  exported('debt', 'debt'),
]
