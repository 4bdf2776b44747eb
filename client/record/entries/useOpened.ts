import { useState } from 'react'

/** What somebody does with an entry of a list, or that he adds one. */
type Deed<Entry> = { deed: 'add'; entry?: undefined } | { deed: 'show' | 'edit' | 'remove'; entry: Entry }
type Opened<Entry> = Deed<Entry> & { opening: number; isOpen: boolean }

/** An entry that somebody has opened, as its list has it now; one that has left the list stays as it was. */
export const asItIsNow = <Entry extends { _id: string }>(opened: Entry, entries: readonly Entry[]): Entry =>
  entries.find(({ _id }) => _id === opened._id) ?? opened

/** The dialog over a list. Each opening is a new one, so that nothing is left of the last. */
export function useOpened<Entry>() {
  const [last, setLast] = useState<Opened<Entry>>()
  // Tables keep these functions from their first drawing: it is the last opening that they count on from.
  const begin = (deed: Deed<Entry>) => setLast(last => ({ ...deed, opening: (last?.opening ?? 0) + 1, isOpen: true }))
  return {
    opened: last && {
      ...last,
      dialog: {
        opened: last.isOpen,
        // An answer that comes late closes its own dialog, not the one that somebody has opened since.
        onClose: () => setLast(now => (now?.opening === last.opening ? { ...now, isOpen: false } : now)),
      },
    },
    add: () => begin({ deed: 'add' }),
    open: (deed: 'show' | 'edit' | 'remove', entry: Entry) => begin({ deed, entry }),
  }
}
