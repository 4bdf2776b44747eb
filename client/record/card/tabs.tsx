/*
 * Builds the tabs for deals and files. `dealsTab` gives a list of one or none, so a caller can
 * spread it among other tabs without checking rights itself.
 */
import type { CardTab, OpenCard } from './cardSpec'
import { DealsTab, type DealsTabProps } from './DealsTab'
import { FilesTab } from './FilesTab'
import { canSeeDeals, isOpen } from './StagedPanel'

/** None for who may not see the deals. */
export const dealsTab = (props: DealsTabProps): CardTab[] =>
  canSeeDeals(props.card)
    ? [
        {
          pane: 'tab-11',
          text: 'contact.elaqelisozdesmeler',
          count: props.card.deals.filter(isOpen).length,
          // Receives the props whole, while the count takes in only deals that pass `isOpen`.
          draw: () => <DealsTab {...props} />,
        },
      ]
    : []

export const filesTab = ({ facts, record }: OpenCard): CardTab => ({
  pane: 'tab-10',
  text: 'contact.file',
  draw: () => <FilesTab kind={facts.kind} id={record._id} />,
})
