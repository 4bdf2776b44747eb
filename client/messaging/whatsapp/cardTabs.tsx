import { IconBrandWhatsapp } from '@tabler/icons-react'
import { WzSettings } from 'client/platform/collections'
import { lazy } from 'client/platform/lazy'
import type { CardTab, OpenCard } from 'client/record/card/cardSpec'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import type { CustomerCard } from './CardChats'
import { openChannels } from './channels'

const CardChat = lazy(() => import('./CardChat'), 'CardChat')
const CardChats = lazy(() => import('./CardChats'), 'CardChats')

/** Only contacts and companies have chats, and only who has a number sees them. */
function customerOf({ facts: { kind }, record }: OpenCard): CustomerCard | undefined {
  const isCustomer = kind === 'contact' || kind === 'company'
  return isCustomer && WzSettings.count() > 0 ? { kind, id: record._id } : undefined
}

export function whatsappAction(card: OpenCard): CardTab[] {
  const customer = customerOf(card)
  if (!customer || openChannels().length === 0) return []
  return [
    {
      paneId: 'tab-30',
      text: 'Wazzup24',
      icon: IconBrandWhatsapp,
      draw: () => <CardChat {...customer} waiting={<SkeletonRows count={4} />} />,
    },
  ]
}

export function whatsappTab(card: OpenCard): CardTab[] {
  const customer = customerOf(card)
  if (!customer) return []
  return [
    {
      paneId: 'tab-29',
      text: 'Wazzup24',
      // There is no other sign of new messages, and nothing to say where there are none.
      count: card.messageCounts.newChats || undefined,
      isNew: true,
      draw: () => <CardChats {...customer} waiting={<SkeletonRows count={4} />} />,
    },
  ]
}
