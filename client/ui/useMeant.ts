import { Meaning } from 'client/platform/meaning'
import { useState } from 'react'
import { leaveUnheard } from './secondClicks'

/**
 * For a button that does something else once a colleague was faster: says at a press whether it is meant. It is not while
 * nobody can have read yet what the button does now; whoever presses again a moment later is heard. His own changes count only
 * with `countsOwn`.
 */
export function useMeant(what: unknown, countsOwn = false): () => boolean {
  const [meaning] = useState(() => new Meaning(what, countsOwn))
  meaning.becomes(what)
  return () => {
    const isMeant = meaning.isMeant()
    if (!isMeant) leaveUnheard()
    return isMeant
  }
}
