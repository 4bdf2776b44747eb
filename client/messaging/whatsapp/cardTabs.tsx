import type { CardTab, OpenCard } from 'client/record/card/cardSpec'

/** Only contacts and companies have chats. */
export const whatsappAction = (_card: OpenCard): CardTab[] => []

export const whatsappTab = (_card: OpenCard): CardTab[] => []
