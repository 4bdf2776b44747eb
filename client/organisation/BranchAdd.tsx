/*
 * Shows the form for a new branch, built from `branchSpec`.
 */
import { AddPlace } from 'client/record/places/PlacePages'
import { branchSpec } from './branches'

export const BranchAdd = () => <AddPlace spec={branchSpec} />
