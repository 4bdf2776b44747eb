import type { TextKey } from 'client/platform/texts'
import type { Counted } from 'client/record/figures/CountedRecords'
import type { GroupOption } from 'client/record/figures/groupNames'
import type { Answer } from 'model/accounts/rights'
import type { ArgsOf } from 'model/platform/contract'
import type { FigureName } from 'model/record/figures'
import type { StatisticsQuery } from 'model/statistics/statistics'
import type { statisticsPublications } from 'model/statistics/statisticsMethods'
import type { ComponentType, ReactNode, Ref } from 'react'

type Feeds = typeof statisticsPublications
export type StatisticsFeed = keyof Feeds
/** What such feeds can be asked. */
export type AskedOf<Feed extends StatisticsFeed> = ArgsOf<Feeds[Feed]>
type QueryOf<Feed extends StatisticsFeed> = AskedOf<Feed>[0]
type Named<Query, Field extends string> = Query extends { [Name in Field]?: infer Value } ? NonNullable<Value> : never

/** One thing that a page of statistics counts. */
export interface StatisticsTab<Feed extends StatisticsFeed = StatisticsFeed> {
  /** The id of its element. */
  id: string
  text: TextKey
  /** The records that are counted; none for what lies on disk alone. */
  of?: FigureName
  /** It needs the right to these too. */
  also?: FigureName
  feed?: Feed
  /** Which of them; without it, all. */
  status?: Named<QueryOf<Feed>, 'status'>
  /** What they can be told apart by. */
  groups?: readonly (GroupOption & Named<QueryOf<Feed>, 'groupOption'>)[]
  /** What they are told apart by in any case. */
  by?: 'by_category' | 'by_source'
  /** Draws more than one answer in place of the chart. */
  View?(props: ViewProps<Feed>): ReactNode
  /** Something in the address that it has no use for. */
  forgets?: string
  /** Lists what was counted. */
  records?(counted: Counted): ReactNode
}

/** How a chart is drawn. */
export interface ChartChoices {
  measure: 'count' | 'budget'
  isBars: boolean
}

export interface ViewProps<Feed extends StatisticsFeed = StatisticsFeed> {
  query: QueryOf<Feed>
  choices: ChartChoices
  /** What is saved as a picture. */
  ref: Ref<HTMLDivElement>
}

/** All that one page of statistics has of its own. */
export interface StatisticsSpec<Feed extends StatisticsFeed = StatisticsFeed> {
  /** Without one, the page is called as its tab is. */
  title?: TextKey
  /** In addresses a tab is known by its place, from 0. */
  tabs: readonly StatisticsTab<Feed>[]
  /** Draws parts of a whole in place of lines over time. */
  form?: 'ring' | 'funnel'
  /** Records in any currency count: until somebody chooses one, or always. Else the company's own is chosen at first. */
  currency?: 'any' | 'none'
  /** Selects before those that the tabs need. */
  selects?: readonly ('pipe' | 'user')[]
  /** A link may name a pipeline: then there is a select for it. */
  followsPipe?: boolean
  /** Without it, everybody who sees the figures may choose whose they are, where there is a select for it. */
  mayChoosePerson?(): Answer
  /** The name of the select for a person, where it has another than most. */
  userId?: string
  /** Chosen besides, before all other selects. */
  Filter?: ComponentType<{ tab: StatisticsTab }>
  /** Names what was measured, where that can be chosen: a saved picture says so. */
  measureText?(address: URLSearchParams, tab: StatisticsTab): string
  /** Reads from the address what was chosen there. */
  read?(address: URLSearchParams, tab: StatisticsTab): Partial<StatisticsQuery>
}

/** How addresses name a tab. */
export const pathOf = <Id extends string>({ tabs }: { tabs: readonly { id: Id }[] }, id: NoInfer<Id>) =>
  `${tabs.findIndex(tab => tab.id === id)}`
