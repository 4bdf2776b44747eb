import { type RefObject, useEffect, useRef } from 'react'

/** Makes a value of what still stands typed; `false` when nothing can be made of it, which the field then says. */
type Finish = () => boolean | Promise<boolean>

const fields = new Map<Element, RefObject<Finish>>()

/** For fields where one can type more than they hold as a value, such as tags and names of records. */
export function useTyping(field: RefObject<Element | null>, finish: Finish) {
  const latest = useRef(finish)
  latest.current = finish
  useEffect(() => {
    const element = field.current
    if (!element) return
    fields.set(element, latest)
    return () => void fields.delete(element)
  }, [])
}

/**
 * Comes before every save: on a phone a tap on "Save" does not leave the field, and a name that was just edited may
 * still be looked up. `false` says that a field is marked as wrong, so the save stops. Read the form's values afterwards,
 * with `getValues()`.
 */
export async function finishTyping(within: Element = document.body): Promise<boolean> {
  const here = [...fields].filter(([field]) => within.contains(field))
  const kept = await Promise.all(here.map(([, finish]) => finish.current()))
  return kept.every(Boolean)
}
