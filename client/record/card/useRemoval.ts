import { go } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import type { TextKey } from 'client/platform/texts'
import type { Methods } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import { useState } from 'react'

interface Removal<Name extends keyof Methods> {
  method: Name
  args: ArgsOf<Methods[Name]>
  /** Says that it is done. */
  done: TextKey
  /** Where the person goes then. */
  listPath: string
}

/**
 * Deletes the record that a page shows. While `isLeaving`, the page neither misses the record nor asks about what was
 * typed; `remove` gives back `false` when the record is still there.
 */
export function useRemoval<Name extends keyof Methods>({ method, args, done, listPath }: Removal<Name>) {
  const [isLeaving, setLeaving] = useState(false)
  const { save } = useSave()

  async function remove() {
    setLeaving(true)
    const isGone = await save(method, args, { done })
    if (isGone) go(listPath, { replace: true })
    else setLeaving(false)
    return isGone
  }
  return { isLeaving, remove }
}
