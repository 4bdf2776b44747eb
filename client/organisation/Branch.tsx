/*
 * Shows the page of one branch, as `branchSpec` describes it.
 */
import { PlacePage } from 'client/record/places/PlacePages'
import { branchSpec } from './branches'

export const Branch = () => <PlacePage spec={branchSpec} />
