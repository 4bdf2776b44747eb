import type { TextKey } from 'client/platform/texts'
import type { Answer } from 'model/accounts/rights'
import type { FigureName } from 'model/record/figures'
import type { StatisticsQuery } from 'model/statistics/statistics'
import type { statisticsPublications } from 'model/statistics/statisticsMethods'
import type { ComponentType, ReactNode, Ref } from 'react'

/** One thing that a page of statistics counts. */
export interface StatisticsTab {
  /** Of its element. */
  id: string
  text: TextKey
  /** The records that are counted; none for what lies on disk alone. */
  of?: FigureName
  /** It needs the right to these too. */
  also?: FigureName
  feed?: keyof typeof statisticsPublications
  /** Which of them; without it, all. */
  status?: string
  /** What they can be told apart by. */
  groups?: readonly string[]
  /** What they are told apart by in any case. */
  by?: string
  /** Draws more than one answer in place of the chart. */
  View?: ComponentType<ViewProps>
  /** Something in the address that it has no use for. */
  forgets?: string
  /** Lists what was counted. */
  records?(counted: CountedProps): ReactNode
}

/** What a chart shows, and how. */
export interface ChartChoices {
  query?: StatisticsQuery
  measure: 'count' | 'budget'
  isBars: boolean
}

export interface ViewProps {
  choices: ChartChoices
  /** What is saved as a picture. */
  ref: Ref<HTMLDivElement>
}

export interface CountedProps {
  of: FigureName
  query: StatisticsQuery
  /** The figure itself, which follows every change. */
  total: number | undefined
}

/** All that one page of statistics has of its own. */
export interface StatisticsSpec {
  /** Without one, the page is called as its tab is. */
  title?: TextKey
  /** In addresses a tab is known by its place, from 0. */
  tabs: readonly StatisticsTab[]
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
  /** Reads from the address what was chosen there. */
  read?(address: URLSearchParams, tab: StatisticsTab): Partial<StatisticsQuery>
}
