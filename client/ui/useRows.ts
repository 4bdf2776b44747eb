import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'

/**
 * Rows of fields that people add, change and remove. The form holds them, and gets a new list each time. A row that was
 * added has the focus; once one is gone, the button that adds them has it.
 */
export function useRows<Row>(rows: readonly Row[], onChange: (rows: Row[]) => void) {
  const [added, setAdded] = useState<number>()
  const addButton = useRef<HTMLButtonElement>(null)
  return {
    lines: rows.map((row, index) => ({
      row,
      /** It was added a moment ago: its first field takes the focus. */
      isNew: index === added,
      change: (changed: Row) => onChange(rows.with(index, changed)),
      remove() {
        // Where there was no room for another row, the button comes back only now.
        flushSync(() => {
          setAdded(undefined)
          onChange(rows.toSpliced(index, 1))
        })
        addButton.current?.focus()
      },
    })),
    add(row: Row) {
      setAdded(rows.length)
      onChange([...rows, row])
    },
    addButton,
  }
}
