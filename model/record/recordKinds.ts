import type { TableSettings } from 'model/accounts/users'
import { companyKind } from 'model/companies/kind'
import { contactKind } from 'model/contacts/kind'
import { dealKind } from 'model/deals/kind'
import { expenseKind, incomeKind, reportKind } from 'model/finance/kinds'
import { productKind } from 'model/products/kind'
import { projectKind } from 'model/projects/kind'
import { taskKind } from 'model/tasks/kind'
import type { ColumnRow } from './columnRows'
import type { CustomFieldKind } from './customFields'

export interface KindFacts {
  /** Whose rights apply. */
  module: string
  /**
   * What a user group can be granted: actions, and fields that it sees. A field that is not named here is seen by
   * everybody, and changed by nobody but root. `type` is what stored groups call the module, if not by its name.
   */
  rights: { type?: string; actions: string; fields?: string }
  /** Where its name stands. */
  nameField: string
  /** A record's page is this and its id. */
  path: string
  listPath: string
  addPath: string
  /** There is no page for its records, or only one to change them. */
  hasCard?: false
  /**
   * The file of its texts: `title` names all its records, `tell.add`, `tell.edit` and their like say in the journal what
   * happened to one. Older kinds have these among the texts of all.
   */
  texts?: string
  /** What methods call its list, and where users keep what they have changed of it. */
  table: string
  settings: `${string}Table`
  columns: readonly ColumnRow[]
  /** How everybody finds the list at first: 25 rows a page, unless this says otherwise. */
  firstTable?: Partial<Omit<TableSettings, 'fields'>>
  /** What the company's own fields of such records are called; missing where it can give them none. */
  customFields: CustomFieldKind | undefined
  /** Under which notes and tasks name the record that they belong to. */
  ownerField?: string
  /** What saved filters call it; missing where its list has none. */
  filterType: 'contact' | 'company' | 'lead' | 'project' | undefined
}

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

/** Where a record's card stands. */
export const cardPath = (kind: RecordKind, id: string): string | undefined =>
  'hasCard' in recordKinds[kind] ? undefined : recordKinds[kind].path + encodeURIComponent(id)

/** What people call a record; empty where they may not see it. */
export const nameOf = (kind: RecordKind, record: object): string =>
  String((record as Record<string, unknown>)[recordKinds[kind].nameField] ?? '')
