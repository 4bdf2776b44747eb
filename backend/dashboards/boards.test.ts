/*
 * Checks for each widget of the demo account that its card, the list it leads to and its boards
 * agree. The figure of the card is the yardstick for the other two. The demo is opened with a
 * top-level await, because `test.each` needs the widgets while the tests are being declared.
 */
import { openDemo } from 'backend/testing'
import { questionOfCard } from 'model/dashboards/cards'
import { defaultCurrencyId } from 'model/platform/codes'
import { figures, searchBehind } from 'model/record/figures'
import type { BoardStage } from 'model/staged/boards'
import type { StatisticsResult } from 'model/statistics/statistics'
import { expect, test } from 'vitest'
import { Widgets } from './kinds'

const { callAs, personOf, publishTo } = await openDemo()
const demo = personOf('demo')
/**
 * One moment for the query and for `questionOfCard`, so both sides reckon with the same time.
 */
const now = Date.now()
const query = {
  dateInterval: { start: new Date(now - 60 * 86_400_000), end: new Date(now) },
  currency: defaultCurrencyId,
}

test.each(demo.find(Widgets))('$name: card, list and boards count the same records', widget => {
  const { statistics } = publishTo('demo', 'widgetFigures', widget._id, query) as { statistics: [StatisticsResult] }
  const { count, amount = 0 } = statistics[0].result[0]!
  // Without this, three empty answers would agree and prove nothing.
  expect(count).toBeGreaterThan(0)

  const question = questionOfCard(demo.rights, widget, query, now)
  const isDeal = figures[question.of].kind === 'deal'
  const listed = callAs('demo', isDeal ? 'getSearchLeadsCount' : 'getSearchProjectsCount', searchBehind(question))
  expect(listed).toBe(count)

  const board = isDeal ? 'dashboardKanbanLeads' : 'dashboardKanbanProjects'
  const pipelines = isDeal ? ['sales', 'wholesale'] : ['fitting', 'events']
  const stages = pipelines.flatMap(
    pipe => (publishTo('demo', board, widget._id, query, pipe) as { board_stages: BoardStage[] }).board_stages,
  )
  // The stages of both pipelines together must hold all the records of the card.
  expect(stages.reduce((sum, stage) => sum + stage.count, 0)).toBe(count)
  expect(stages.reduce((sum, stage) => sum + stage.budget!, 0)).toBeCloseTo(amount, 2)
})
