import { now } from 'client/platform/clock'
import { Widgets } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { type CardQuestion, isFixedCard, questionOfCard } from 'model/dashboards/cards'
import { canCount } from 'model/record/figures'
import type { DashboardFilter } from './useDashboardFilter'

/** What a card counts; nothing where it is gone, or the person may not see what it needs. */
export function questionOf(id: string, { query, currency }: DashboardFilter): CardQuestion | undefined {
  const card = isFixedCard(id) ? id : Widgets.get(id)
  const question = card && questionOfCard(currentRights(), card, { ...query, currency }, now())
  return question && canCount(currentRights(), question) ? question : undefined
}
