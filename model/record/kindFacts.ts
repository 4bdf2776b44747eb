import type { TableSettings } from 'model/accounts/users'
import type { ColumnRow } from './columnRows'
import type { Criterion } from './criterion'
import type { CustomFieldKind } from './customFields'

/** What both sides know of a kind of record. Each kind says it in `kind.ts` of its room. */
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
  /** What its records can be searched by. Whatever else a search names is dropped. */
  criteria: Record<string, Criterion>
  /** How everybody finds the list at first: 25 rows a page, unless this says otherwise. */
  firstTable?: Partial<Omit<TableSettings, 'fields'>>
  /** What the company's own fields of such records are called; missing where it can give them none. */
  customFields: CustomFieldKind | undefined
  /** The field in which notes and tasks name the record that they belong to. */
  ownerField?: string
  /** What saved filters call it; missing where its list has none. */
  filterType: 'contact' | 'company' | 'lead' | 'project' | undefined
}
