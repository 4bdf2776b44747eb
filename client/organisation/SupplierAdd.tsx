/*
 * Shows the form for a new supplier, built from `supplierSpec`.
 */
import { AddPlace } from 'client/record/places/PlacePages'
import { supplierSpec } from './suppliers'

export const SupplierAdd = () => <AddPlace spec={supplierSpec} />
