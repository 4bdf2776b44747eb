/*
 * Shows the page of one store, as `storeSpec` describes it.
 */
import { PlacePage } from 'client/record/places/PlacePages'
import { storeSpec } from './stores'

export const Store = () => <PlacePage spec={storeSpec} />
