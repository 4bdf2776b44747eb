/*
 * Builds the tab of a customer's deals as a list with one entry or none. Its count covers only the
 * open deals, though the tab itself lists closed ones too.
 */
import type { CardTab } from 'client/record/card/cardSpec'
import { isOpen } from 'client/staged/facts'
import { DealsTab, type DealsTabProps } from './DealsTab'
import { canSeeDeals } from './StagedPanel'

/** None for who may not see the deals. */
export const dealsTab = (props: DealsTabProps): CardTab[] =>
  canSeeDeals(props.card)
    ? [
        {
          paneId: 'tab-11',
          text: 'contact.elaqelisozdesmeler',
          count: props.card.deals.filter(isOpen).length,
          draw: () => <DealsTab {...props} />,
        },
      ]
    : []
