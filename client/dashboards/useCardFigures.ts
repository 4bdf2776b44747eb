import { type FoundFigures, useFigures } from 'client/record/figures/useFigures'
import { fixedCards, isFixedCard } from 'model/dashboards/cards'
import type { FigureQuery } from 'model/statistics/statistics'

/** What stands on a card, and over the list behind it. */
export function useCardFigures(id: string, query: FigureQuery): FoundFigures {
  const [feed, ...args] = isFixedCard(id)
    ? ([fixedCards[id].feed, query] as const)
    : (['widgetFigures', id, query] as const)
  return useFigures(feed, ...args)
}
