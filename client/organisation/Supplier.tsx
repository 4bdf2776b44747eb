/*
 * Shows the page of one supplier, as `supplierSpec` describes it.
 */
import { PlacePage } from 'client/record/places/PlacePages'
import { supplierSpec } from './suppliers'

export const Supplier = () => <PlacePage spec={supplierSpec} />
