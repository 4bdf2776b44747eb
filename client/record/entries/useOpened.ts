import { useState } from 'react'

/** The dialog over the page. Each opening is a new one, so that nothing is left of the last. */
interface Opened<Entry> {
  deed: 'add' | 'edit' | 'remove'
  entry?: Entry
  opening: number
  isOpen: boolean
}

export function useOpened<Entry>() {
  const [opened, setOpened] = useState<Opened<Entry>>()
  return {
    opened,
    open: (deed: Opened<Entry>['deed'], entry?: Entry) =>
      setOpened({ deed, entry, opening: (opened?.opening ?? 0) + 1, isOpen: true }),
    dialog: opened && { opened: opened.isOpen, onClose: () => setOpened({ ...opened, isOpen: false }) },
  }
}
