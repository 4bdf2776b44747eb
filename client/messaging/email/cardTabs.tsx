import type { CardTab, OpenCard } from 'client/record/card/cardSpec'

export const emailAction = (_card: OpenCard): CardTab[] => []

export const emailTab = (_card: OpenCard): CardTab[] => []
