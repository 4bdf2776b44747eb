import type { TextKey } from 'client/platform/texts'
import type { AnyRow } from 'client/record/list/cells'
import type { ListSpec } from 'client/record/list/listSpec'
import type { FigureName } from 'model/record/figures'

/** All that one page of statistics has of its own. */
export interface StatisticsSpec<Row extends AnyRow> {
  of: FigureName
  title: TextKey
  feed: 'lead_statistics'
  /** What is counted, and what each can be told apart by. In addresses a tab is known by its place, from 0. */
  tabs: readonly { id: string; text: TextKey; groups: readonly string[] }[]
  groups: Record<string, TextKey>
  /** The records behind the figures, and the columns that they are shown in. */
  list: ListSpec<Row>
  columns: readonly string[]
}
