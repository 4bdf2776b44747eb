import { lazy } from 'client/platform/lazy'
import type { AddingProps } from 'client/record/entries/addingTo'

const AddSupplier = lazy(async () => ({ default: (await import('./AddSupplier')).AddSupplier }))

/** Adds a supplier without leaving the form that needs him. */
export const addingSupplier = (props: AddingProps) => <AddSupplier {...props} />
