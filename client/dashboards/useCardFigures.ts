import { type FoundFigures, useFigures } from 'client/record/figures/useFigures'
import { type FixedCard, fixedCards } from 'model/dashboards/cards'
import type { FigureQuery } from 'model/statistics/statistics'

/** What stands on a card, and over the list behind it. */
export const useCardFigures = (id: FixedCard, query: FigureQuery): FoundFigures =>
  useFigures(fixedCards[id].feed, query)
