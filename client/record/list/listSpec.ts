import type { Icon } from '@tabler/icons-react'
import type { TextKey } from 'client/platform/texts'
import type { SearchForm } from 'client/record/search/controls'
import type { Sort } from 'live/selector'
import type { Methods, MethodTaking } from 'model/api'
import type { CustomFieldDefinition } from 'model/record/customFields'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportType } from 'model/record/imports'
import type { RecordKind } from 'model/record/recordKinds'
import type { ComponentType, ReactNode } from 'react'
import type { AnyRow } from './cells'
import type { ListRows } from './ListTable'
import type { ListCriteria, ListSearch } from './listSearch'
import type { PhoneItem } from './PhoneList'

interface LiveRows<Row> extends ListRows<Row> {
  /** Another number when there may be more or fewer in all. */
  moves: number
  /** Stands beside the title in place of how many there are. */
  heading?: number
}

export type ExportMethod = Extract<keyof Methods, `prepareExportData${string}`>

/** All that the list of one kind of record has of its own. */
export interface ListSpec<Row extends AnyRow> {
  kind: RecordKind
  /** The controls of its search panel. */
  search: SearchForm
  title: TextKey
  /** Stands in the list as long as there is no such record. */
  noneYet: TextKey
  /** The subscription that brings one page. */
  useRows(rows: number, offset: number, sort: Sort, criteria: ListCriteria | undefined): LiveRows<Row>
  /** Says how many there are in all; a list that has `useTotals` needs none. */
  countMethod?: MethodTaking<[criteria: ListCriteria | undefined], number>
  /** Follows how many there are and what they add up to. */
  useTotals?(criteria: ListCriteria | undefined): ListTotals
  /** For lists whose ticked rows can be deleted; `removed` says how many are gone. */
  removeMethod?: MethodTaking<[ids: string[]], number>
  removed?: TextKey
  /** Says in the question what stays of them, and how to undo that. */
  Remains?: ComponentType<{ ids: string[] }>
  /** A click anywhere in a row opens the record. */
  opensRows?: boolean
  /** Opens a record that has no page of its own, e.g. in a dialog. */
  open?(row: Row): void
  /** Begins a new record, in place of the link to its form. */
  New?: ComponentType<{ variant: 'filled' | 'default' }>
  /** What a freshly opened list looks for, e.g. because of what its address says. */
  start?(query: URLSearchParams): ListCriteria | undefined
  /** What can stand in place of the table. */
  views?: ListViews
  /** Narrows the list without the search panel; it stands before the tools. */
  Filter?: ComponentType<{ search: ListSearch }>
  /** By column key, where this kind has cells of its own. */
  cells: Record<string, (row: Row) => ReactNode>
  /** The keys of the columns that hold amounts. */
  amounts?: readonly string[]
  /** The second line of a row on a phone, and whom to call from there. */
  phoneItem(
    row: Row,
  ): Pick<PhoneItem, 'about' | 'phone' | 'amount' | 'date' | 'mark'> & Partial<Pick<PhoneItem, 'path'>>
  /** What can go into a file, or come from one. */
  fields: FieldKey[]
  exportMethod?: ExportMethod
  importType?: ImportType
  /** Buttons that write to everybody who is ticked. */
  Email?: ComponentType<{ list: OpenList }>
  Sms?: ComponentType<{ list: OpenList }>
  /** Opened by that button, and there for as long as the list: what is written in it outlives the ticks. */
  EmailDialog?: ComponentType<{ list: OpenList }>
  /** The button that writes to all whom the search has found. */
  SmsToAll?: ComponentType<{ list: OpenList }>
}

interface ListTotals {
  /** Nothing until it is known. */
  count: number | undefined
  /** Stands beside the title. */
  sums: ReactNode
}

interface ListView {
  buttonId: string
  label: TextKey
  /** Stores that the person wants to see it from now on. */
  method: MethodTaking<[], true>
}

/** The person chooses between the table and something else, such as a board, and finds his choice again anywhere. */
export interface ListViews {
  /** A window with room for them has the words beside the icons. */
  inWords?: boolean
  table: ListView
  other: ListView & {
    icon: Icon
    /** Whether this person may see it, on this device. */
    isOffered(isNarrow: boolean): boolean
    /** The whole page; lists that are searched by the same panel keep their search. */
    View: ComponentType<OtherViewProps>
  }
}

export interface OtherViewProps {
  search: ListSearch
  /** The button for a new record, as far as the person may add one. */
  newRecord: ReactNode
  /** Leads back to the table. It belongs at the end of the tools. */
  viewSwitch: ReactNode
}

/** What the tools over a list know of it. */
export interface OpenList {
  search: ListSearch
  sort: Sort
  total: number
  rows: AnyRow[]
  /** The company's own fields. */
  definitions: CustomFieldDefinition[]
  /** What can go into a file, or come from one, as far as the person may see it. */
  fields: FieldKey[]
}
