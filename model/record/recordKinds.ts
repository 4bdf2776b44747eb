import { companyKind } from 'model/companies/kind'
import { contactKind } from 'model/contacts/kind'
import { dealKind } from 'model/deals/kind'
import { expenseKind, incomeKind, reportKind } from 'model/finance/kinds'
import { productKind } from 'model/products/kind'
import { projectKind } from 'model/projects/kind'
import { taskKind } from 'model/tasks/kind'
import type { ColumnRow } from './columnRows'
import type { KindFacts } from './kindFacts'

/** What both sides know of each kind of record, so that nobody asks "is this a contact?". */
export const recordKinds = {
  company: companyKind,
  contact: contactKind,
  deal: dealKind,
  expense: expenseKind,
  income: incomeKind,
  product: productKind,
  project: projectKind,
  report: reportKind,
  task: taskKind,
}

type Kinds = typeof recordKinds
export type RecordKind = keyof Kinds
export const kindNames = Object.keys(recordKinds) as RecordKind[]

/** What stored journals, notifications and pages call a kind: deals are "lead" there. */
export const typeOf = <Kind extends RecordKind>(kind: Kind) =>
  (kind === 'deal' ? 'lead' : kind) as Kind extends 'deal' ? 'lead' : Kind
export type RecordType = ReturnType<typeof typeOf<RecordKind>>

/** The kind of record that such a type stands for; some stand for none. */
export const kindOfType: Partial<Record<string, RecordKind>> = Object.fromEntries(
  kindNames.map(kind => [typeOf(kind), kind]),
)

/** The kinds that have such a fact. */
type KindsWith<Fact extends keyof KindFacts> = {
  [Kind in RecordKind]: Kinds[Kind] extends Record<Fact, string> ? Kind : never
}[RecordKind]

/** Those that notes and tasks can belong to. */
export type OwnerKind = KindsWith<'ownerField'>

/** Those whose lists have saved filters. */
export type FilteredKind = KindsWith<'filterType'>
export type FilterType = Kinds[FilteredKind]['filterType']

/** Those that go through the stages of a pipeline until they are won or have failed. */
export type StagedKind = 'deal' | 'project'

/** Those who buy. */
export type CustomerKind = 'contact' | 'company'

export const columnsOf = (kind: RecordKind): readonly ColumnRow[] => recordKinds[kind].columns

/** Where a record's card stands. */
export const cardPath = (kind: RecordKind, id: string): string | undefined =>
  'hasCard' in recordKinds[kind] ? undefined : recordKinds[kind].path + encodeURIComponent(id)

/** What people call a record; empty where they may not see it. */
export const nameOf = (kind: RecordKind, record: object): string =>
  String((record as Record<string, unknown>)[recordKinds[kind].nameField] ?? '')

/** Their lists share the names of their controls. */
export const isMoney = (kind: RecordKind | undefined) => kind === 'expense' || kind === 'income' || kind === 'report'
