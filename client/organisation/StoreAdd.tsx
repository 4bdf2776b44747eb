import { AddPlace } from './PlacePages'
import { storeSpec } from './stores'

export const StoreAdd = () => <AddPlace spec={storeSpec} />
