import type { AddingProps } from './addingTo'
import { type EntryFormName, entryForms } from './entryForms'

/** The form for a new entry of this list; the same one as long as it stands. */
export function AddEntry({ of, ...props }: AddingProps & { of: EntryFormName }) {
  const Form = entryForms[of]
  return <Form {...props} />
}
