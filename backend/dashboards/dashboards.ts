/*
 * Answers the feeds of the dashboard: figures of fixed and of own cards, the boards of records
 * behind them, and the goals of this year by month. A query first goes through ownQuery, which
 * settles the user and the currency. questionOfCard then makes a question of the card, and figures
 * and boards both start from that, so that a board lists what its card counts.
 */
import { dealCards } from 'backend/deals/dealList'
import { SalesGoals } from 'backend/people/kinds'
import { type Feeds, feeds } from 'backend/platform/answers'
import { forbidden, type Me } from 'backend/platform/me'
import { projectCards } from 'backend/projects/projectList'
import { comparedOf, figuresOf } from 'backend/record/figures'
import type { RecordList } from 'backend/record/lists'
import { countedBoard } from 'backend/staged/boards'
import { hasPassed } from 'live/server/reads'
import { type FixedCard, fixedCards, isFixedCard, questionOfCard, yearAt } from 'model/dashboards/cards'
import { dashboardPublications } from 'model/dashboards/dashboardMethods'
import type { WidgetRecord } from 'model/dashboards/widgets'
import { axisOf, clockAt, type Period } from 'model/platform/dates'
import { sumOf } from 'model/platform/prices'
import { canCount, figures, searchBehind } from 'model/record/figures'
import type { StagedKind } from 'model/record/recordKinds'
import type { BoardCard } from 'model/staged/rows'
import type { FigureQuery, StatisticsResult } from 'model/statistics/statistics'
import { ownWidget, ownWidgets } from './widgets'

/** An administrator chooses whose figures he sees; anybody else sees his own, whatever his browser asks for. */
const ownQuery = (me: Me, query: FigureQuery): FigureQuery => ({
  ...query,
  user: me.needs('dashboard', 'showUserDashboard').isRoot ? query.user : me.id,
  currency: query.currency || me.tenant.currency,
})

/** It ends at midnight, and so does whatever was worked out of it. */
function thisYear(): Period {
  const year = yearAt(Date.now())
  // Nothing takes the result; the call is made to tie the answer being worked out to the end of
  // the year.
  hasPassed(year.end)
  return year
}

/**
 * The answer takes one of three forms: a row for each step of an axis, rows by group, or a single
 * figure with the one it is compared with. The axis is tried first, so it wins where a question
 * has a group, too.
 */
function figuresOfCard(me: Me, card: FixedCard | WidgetRecord, query: FigureQuery): StatisticsResult {
  const asked = ownQuery(me, query)
  const question = questionOfCard(me.rights, card, asked, thisYear().start.getTime())
  // A question may bring its own period, which then replaces the chosen one: the card of won deals
  // by month shows May and June even if two days of January are asked for.
  const { tab, group, period = query.dateInterval } = question
  // The id is made of the query as it was sent, while the query below is the one that was
  // answered, with the user and currency that ownQuery has put in.
  const answer = {
    _id: `${typeof card === 'string' ? card : card._id} ${JSON.stringify(query)}`,
    query: { ...asked, dateInterval: period, status: tab, groupOption: group },
  }
  if (typeof card === 'string' && 'over' in fixedCards[card])
    return { ...answer, result: figuresOf(me, question, axisOf(period).steps) }
  if (group) return { ...answer, result: figuresOf(me, question) }
  const { before, ...figure } = comparedOf(me, question)
  // A single figure is wrapped as a row at 0 without a group, so that it has the shape of the
  // others.
  return { ...answer, before, result: [{ at: 0, group: '', ...figure }] }
}

function boardBehind<Name extends StagedKind, Card extends BoardCard>(
  me: Me,
  list: RecordList<Name, Card>,
  id: string,
  query: FigureQuery,
  pipeline = '',
) {
  const asked = ownQuery(me, query)
  // Only an id that is not of a fixed card is looked up, and ownWidget throws unless it is one of
  // his own.
  const card = isFixedCard(id) ? id : ownWidget(me, id)
  const question = questionOfCard(me.rights, card, asked, thisYear().start.getTime())
  // The feed settles the kind of the list, but the card comes from the browser. A card that counts
  // projects is refused on a board of deals.
  if (figures[question.of].kind !== list.kind || !canCount(me.rights, question)) throw forbidden()
  return countedBoard(me, list, searchBehind(question), pipeline, asked.currency ?? '')
}

function goalsOf(me: Me, query: FigureQuery): StatisticsResult {
  const asked = ownQuery(me, query)
  const { user, currency } = asked
  const own = me.tenant.currency
  const year = thisYear()
  // A goal without a currency counts as one in the currency of the tenant. Without a user, which
  // only an administrator can have here, the goals of everybody are taken.
  const goals = me
    .between(SalesGoals, 'startOf', year)
    .filter(goal => (!user || goal.assigned === user) && (goal.currency || own) === currency)
  return {
    _id: `goals ${JSON.stringify(query)}`,
    query: { ...asked, dateInterval: year, status: '' },
    result: axisOf(year).steps.map((_, at) => {
      // The index of a step is compared with the month, counted from 0, so this needs an axis that
      // cuts the year into months. A goal that starts in June lands at 5.
      const ofMonth = goals.filter(({ startOf }) => clockAt(startOf!).month() === at)
      const count = ofMonth.reduce((sum, goal) => sum + goal.count, 0)
      return { at, group: '', count, amount: sumOf(ofMonth.map(({ amount }) => amount)) }
    }),
  }
}

/**
 * Each fixed card is answered under the name of its own feed, so a card added to fixedCards gets
 * its answer here.
 */
const fixedFeeds = Object.entries(fixedCards).map(([id, { feed }]) => [
  feed,
  (me: Me, query: FigureQuery) => ({ statistics: [figuresOfCard(me, id as FixedCard, query)] }),
])

export const dashboardFeeds = feeds(dashboardPublications, {
  ...(Object.fromEntries(fixedFeeds) as Feeds<typeof dashboardPublications>),
  getWidgets: me => ({ widgets: ownWidgets(me) }),
  dashboardKanbanLeads: (me, ...board) => boardBehind(me, dealCards, ...board),
  dashboardKanbanProjects: (me, ...board) => boardBehind(me, projectCards, ...board),
  widgetFigures: (me, id, query) => ({ statistics: [figuresOfCard(me, ownWidget(me, id), query)] }),
  'all.salesGoalForDashboard': (me, query) => ({ statistics: [goalsOf(me, query)] }),
})
