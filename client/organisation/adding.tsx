import { lazy } from 'client/platform/lazy'
import type { AddingProps } from 'client/record/entries/addingTo'

/** Adds a place without leaving the form that needs it, which chooses it then. */
function adding(name: keyof typeof import('./AddPlaces')) {
  const Adding = lazy(() => import('./AddPlaces'), name)
  return (props: AddingProps) => <Adding {...props} />
}

export const addingStore = adding('AddStore')
export const addingBranch = adding('AddBranch')
export const addingLegalEntity = adding('AddLegalEntity')
export const addingSupplier = adding('AddSupplier')
