/*
 * Shows the form for a new store, built from `storeSpec`.
 */
import { AddPlace } from 'client/record/places/PlacePages'
import { storeSpec } from './stores'

export const StoreAdd = () => <AddPlace spec={storeSpec} />
