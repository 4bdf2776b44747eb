import type { CardTab, OpenCard } from 'client/record/card/cardSpec'

export const smsAction = (_card: OpenCard): CardTab[] => []

export const smsTab = (_card: OpenCard): CardTab[] => []
