import { kind } from 'backend/platform/kinds'
import { ofStaged, openIn } from 'backend/staged/kinds'
import type { DealRecord } from 'model/deals/deals'
import type { OfferRecord } from 'model/deals/offers'
import type { KeptPaper } from 'model/deals/papers'

export const Deals = kind<DealRecord>('leads', { guarded: true, keys: { openIn }, together: ofStaged })
/** Whoever sees the deal sees its offers. */
export const Offers = kind<OfferRecord>('offers', {
  guarded: false,
  module: 'offers',
  together: [['products', 'currency', 'total']],
})
/** What stands on the offers of deals that are closed. */
export const Papers = kind<KeptPaper>('papers')
