import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { DeletedPlace } from 'model/organisation/organisationMethods'

const texts = {
  stores: 'namedByStores',
  offers: 'namedByOffers',
  branches: 'namedByBranches',
  products: 'namedByProducts',
} as const

/** What becomes of those who name a place that is about to be deleted. */
export const NamedBy = observer(function NamedBy({ place, id }: { place: DeletedPlace; id: string }) {
  const { docs } = useSubscription('namedBy', place, id)
  return docs.map(({ _id, count }) => <p key={_id}>{t(texts[_id as keyof typeof texts], { count })}</p>)
})
