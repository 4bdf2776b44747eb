import { DashboardItem } from 'model/accounts/users'
import { done, method, publication } from 'model/platform/contract'
import { Id, list, OptionalId } from 'model/platform/schema'
import { boardLists } from 'model/staged/boards'
import { FigureQuery, StatisticsResult } from 'model/statistics/statistics'
import { z } from 'zod'
import { type FixedCard, fixedCards } from './cards'
import { WidgetRecord } from './widgets'

export const dashboardMethods = {
  'add.widget': method([WidgetRecord], done),
  'edit.widget': method([Id, WidgetRecord], done),
  'delete.widget': method([Id], done),
  /** All cards in their new order, and which one was moved. */
  'update.user.dashboardSettings': method([list(DashboardItem), OptionalId], done),
}

const figures = publication([FigureQuery], { statistics: StatisticsResult })
type Feed = (typeof fixedCards)[FixedCard]['feed']

export const dashboardPublications = {
  ...(Object.fromEntries(Object.values(fixedCards).map(({ feed }) => [feed, figures])) as Record<Feed, typeof figures>),
  /** One's own cards, and the figures of one of them. */
  getWidgets: publication([], { widgets: WidgetRecord }),
  widgetFigures: publication([Id, FigureQuery], { statistics: StatisticsResult }),
  /** The records behind a card, in the stages of one pipeline: the first one where there are any, unless one is chosen. */
  dashboardKanbanLeads: publication([Id, FigureQuery, OptionalId], boardLists({ leadname: z.string().optional() })),
  dashboardKanbanProjects: publication(
    [Id, FigureQuery, OptionalId],
    boardLists({ projectname: z.string().optional() }),
  ),
  /** What should be sold in each month of this year. */
  'all.salesGoalForDashboard': figures,
}
