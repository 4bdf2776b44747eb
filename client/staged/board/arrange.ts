import type { Document } from 'live/selector'

export interface Placed extends Document {
  /** The column that it stands in. */
  line: string
}

/** A card that somebody has put into a column, with the ids of all cards there as they then stood. */
export interface Move {
  id: string
  to: string
  order: readonly string[]
}

/** The cards of each column, in their order. Those that have been moved stand in their new place until that is stored. */
export function arrange<Card extends Placed>(
  columns: readonly { _id: string }[],
  cards: readonly Card[],
  moves: readonly Move[],
): Map<string, Card[]> {
  const lists = new Map(columns.map(({ _id }): [string, Card[]] => [_id, []]))
  for (const card of cards) lists.get(card.line)?.push(card)
  for (const { id, to, order } of moves) {
    const card = cards.find(({ _id }) => _id === id)
    const target = lists.get(to)
    if (!card || !target) continue
    for (const [column, list] of lists) if (list.includes(card)) lists.set(column, without(list, id))
    const others = without(target, id)
    lists.set(to, others.toSpliced(placeIn(others, order, id), 0, card))
  }
  return lists
}

export const without = <Card extends Document>(cards: readonly Card[], id: string) =>
  cards.filter(({ _id }) => _id !== id)

/** The place behind the nearest card above it that still stands there. */
function placeIn(others: readonly Document[], order: readonly string[], id: string) {
  const ids = others.map(({ _id }) => _id)
  const above = order.slice(0, order.indexOf(id)).findLast(each => ids.includes(each))
  return above === undefined ? 0 : ids.indexOf(above) + 1
}

/** Where an arrow key leads from a card. */
export interface Step {
  aside: number
  down: number
}

export const steps: Record<string, Step> = {
  ArrowLeft: { aside: -1, down: 0 },
  ArrowRight: { aside: 1, down: 0 },
  ArrowUp: { aside: 0, down: -1 },
  ArrowDown: { aside: 0, down: 1 },
}
