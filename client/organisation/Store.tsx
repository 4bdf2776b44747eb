import { useSubscription } from 'client/platform/connection'
import { PlaceCard } from 'client/record/places/PlacePages'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Loading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import { useParams } from 'react-router'
import { storeSpec } from './stores'

export const Store = observer(function Store() {
  const { id = '' } = useParams()
  const { ready, docs } = useSubscription('getStore', id)
  const [store] = docs
  if (!ready) return <Loading />
  if (!store) return <AppNotFound />
  return <PlaceCard key={id} spec={storeSpec} place={store} removeMethod="delete.store" listPath="/stores" />
})
