import { DealsTab } from './DealsTab'
import { FilesTab } from './FilesTab'
import type { CardTab, OpenCard } from './openCard'
import { canSeeDeals, isOpen } from './StagedPanel'

/** A tab that the person may not open is none. */
export const dealsTab = (card: OpenCard): CardTab[] =>
  canSeeDeals(card)
    ? [
        {
          pane: 'tab-11',
          text: 'menu.leads',
          count: card.deals.filter(isOpen).length,
          draw: () => <DealsTab card={card} />,
        },
      ]
    : []

export const filesTab = ({ facts, record }: OpenCard): CardTab[] => [
  { pane: 'tab-10', text: 'contact.file', draw: () => <FilesTab kind={facts.kind} id={record._id} /> },
]
