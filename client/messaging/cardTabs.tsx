import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { callsTab } from 'client/telephony/cardTabs'
import { emailAction, emailTab } from './email/cardTabs'
import { smsAction, smsTab } from './sms/cardTabs'
import { whatsappAction, whatsappTab } from './whatsapp/cardTabs'

/** What can be written from a card, in the order of its tabs. */
export const messageActions = (card: OpenCard): CardTab[] => [
  ...emailAction(card),
  ...smsAction(card),
  ...whatsappAction(card),
]

/** What was written and said. */
export const messageTabs = (card: OpenCard): CardTab[] => [
  ...emailTab(card),
  ...smsTab(card),
  ...callsTab(card),
  ...whatsappTab(card),
]
