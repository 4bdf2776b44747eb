import type { TextKey } from 'client/platform/texts'
import type { FigureName } from 'model/record/figures'
import type { StatisticsQuery } from 'model/statistics/statistics'
import type { statisticsPublications } from 'model/statistics/statisticsMethods'
import type { ComponentType, ReactNode } from 'react'

/** One thing that a page of statistics counts. */
export interface StatisticsTab {
  /** Of its element. */
  id: string
  text: TextKey
  of: FigureName
  feed: keyof typeof statisticsPublications
  /** Which of them; without it, all. */
  status?: string
  /** What they can be told apart by, where somebody wishes it. */
  groups?: readonly string[]
  /** They always are. */
  by?: string
  /** Lists what was counted. */
  records?(counted: CountedProps): ReactNode
}

export interface CountedProps {
  of: FigureName
  query: StatisticsQuery
  /** The figure itself, which follows every change. */
  total: number | undefined
}

/** All that one page of statistics has of its own. */
export interface StatisticsSpec {
  title: TextKey
  /** In addresses a tab is known by its place, from 0. */
  tabs: readonly StatisticsTab[]
  /** Draws parts of a whole in place of lines over time. */
  form?: 'ring' | 'funnel'
  /** Records of any count until somebody chooses one, or always. Without it, the company's own comes first. */
  currency?: 'any' | 'none'
  /** Selects before those that the tabs need. Everybody who sees the figures may choose a person there. */
  selects?: readonly ('pipe' | 'user')[]
  /** The name of the select for a person, where it has another than most. */
  userId?: string
  /** Chosen besides, before all other selects. */
  Filter?: ComponentType
  /** Reads from the address what was chosen there. */
  read?(address: URLSearchParams): Partial<StatisticsQuery>
}
