import type { CardTab, OpenCard } from 'client/record/card/cardSpec'

/** Calls with the numbers of a record. */
export const callsTab = (_card: OpenCard): CardTab[] => []
