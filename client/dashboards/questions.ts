import { now } from 'client/platform/clock'
import { Widgets } from 'client/platform/collections'
import { currentRights } from 'client/platform/rights'
import { type CardQuestion, hasOwnPeriod, isFixedCard, questionOfCard } from 'model/dashboards/cards'
import { canCount } from 'model/record/figures'
import type { DashboardFilter } from './useDashboardFilter'

const cardOf = (id: string) => (isFixedCard(id) ? id : Widgets.get(id))

/** Whether the period that is chosen over the cards says what this one counts. */
export function followsPeriod(id: string): boolean {
  const card = cardOf(id)
  return !card || !hasOwnPeriod(card)
}

/** What a card counts; nothing where it is gone, or the person may not see what it needs. */
export function questionOf(id: string, { query, currency }: DashboardFilter): CardQuestion | undefined {
  const card = cardOf(id)
  const question = card && questionOfCard(currentRights(), card, { ...query, currency }, now())
  return question && canCount(currentRights(), question) ? question : undefined
}
