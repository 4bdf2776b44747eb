import { isSame } from 'live/merge'
import { newId } from 'model/platform/ids'
import { useRef } from 'react'

/**
 * The id of a message that is being written. Sent once more because its answer got lost, it is still the same one; with
 * another word in it, it is another. `forget` it once it has left: people write the same thing twice.
 */
export function useMessageId() {
  const last = useRef({ id: newId(), content: {} as object })
  return {
    idOf(content: object) {
      if (!isSame(last.current.content, content)) last.current = { id: newId(), content }
      return last.current.id
    },
    forget() {
      last.current = { id: newId(), content: {} }
    },
  }
}
