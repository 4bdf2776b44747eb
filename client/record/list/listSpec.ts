import type { TextKey } from 'client/platform/texts'
import type { Sort } from 'live/selector'
import type { MethodTaking } from 'model/api'
import type { CustomFieldDefinition } from 'model/customFields'
import type { RecordKind } from 'model/recordKinds'
import type { ComponentType, ReactNode } from 'react'
import type { AnyRow } from './cells'
import type { ListRows } from './ListTable'
import type { ListCriteria, ListSearch } from './listSearch'
import type { PhoneItem } from './PhoneList'

/** All that the list of one kind of record has of its own. */
export interface ListSpec<Row extends AnyRow> {
  kind: RecordKind
  title: TextKey
  /** The subscription that brings one page. */
  useRows(rows: number, offset: number, sort: Sort, criteria: ListCriteria | undefined): ListRows<Row>
  countMethod: MethodTaking<[criteria: ListCriteria | undefined], number>
  removeMethod: MethodTaking<[ids: string[]], number>
  /** Says how many are gone. */
  removed: TextKey
  /** By column key, where this kind has cells of its own. */
  cells: Record<string, (row: Row) => ReactNode>
  /** The second line of a row on a phone, and whom to call from there. */
  phoneItem(row: Row): Pick<PhoneItem, 'about' | 'phone'>
  /** Most people open a record next: the first click finds its page here. */
  loadCard(): unknown
  tools?: ListTools
}

/** What can be done with a list, each with its own button and dialog. Those that are not given are not shown. */
interface ListTools {
  Search?: ListTool
  SavedFilters?: ListTool
  Export?: ListTool
  Import?: ListTool
  Email?: ListTool
  Sms?: ListTool
}
type ListTool = ComponentType<{ list: OpenList }>

export interface OpenList {
  search: ListSearch
  sort: Sort
  total: number
  rows: AnyRow[]
  /** The company's own fields. */
  definitions: CustomFieldDefinition[]
}
