import { letRowsMove } from 'client/platform/hand'
import { useSave } from 'client/platform/save'
import { type MouseEvent, useState } from 'react'

/** Deletes a notification without a question. Its row may keep its place for a moment, as one that is gone. */
export function useDeletion(id: string) {
  const { save } = useSave()
  const [isGone, setGone] = useState(false)
  const remove = ({ detail }: MouseEvent) =>
    save('deleteNotify', [id], {
      after() {
        setGone(true)
        // Whoever deletes by keyboard goes on with the next one.
        if (detail === 0) letRowsMove()
      },
    })
  return { isGone, remove }
}
