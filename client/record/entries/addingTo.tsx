import { lazy } from 'client/platform/lazy'
import type { EntryFormName } from './entryForms'

/** Adds an entry to a list without leaving the form that needs it. */
export interface AddingProps {
  opened: boolean
  onClose(): void
  /** Told the id of the new entry, so that the form chooses it. */
  onAdded(id: string, name: string): void
  /** What stands as its name at first. */
  called?: string
}

export const AddEntry = lazy(() => import('./AddEntry'), 'AddEntry')

/** The form of such an entry, fetched when somebody first asks for it. */
export const addingTo = (of: EntryFormName) => (props: AddingProps) => <AddEntry of={of} {...props} />
