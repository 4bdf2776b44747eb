import { type MouseEvent, type RefObject, useEffect, useRef, useState } from 'react'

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

/** What somebody has typed on while a text was on its way; all of it, where he has changed that. */
export function typedSince(sent: string, now: string): string {
  const [before, all] = [sent.trim(), now.trimStart()]
  return all.startsWith(before) ? all.slice(before.length).trimStart() : now
}

/**
 * For a field whose text may say nothing that it could hold: it is marked once somebody leaves it, and no form is saved
 * with it.
 */
export function useReadable(wrong: () => string | false, onLeave?: (field: HTMLInputElement) => boolean) {
  const ref = useRef<HTMLInputElement>(null)
  const [isLeft, setLeft] = useState(true)
  useTyping(ref, leave)
  function leave(): boolean {
    setLeft(true)
    return !wrong() && (onLeave?.(ref.current!) ?? true)
  }
  return { error: isLeft && wrong(), ref, onInput: () => setLeft(false), onBlur: leave }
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

/**
 * For the press on a button beside or below fields. Leaving one may make it higher, by a new tag or a word about what is
 * wrong: the button would move away from under the pointer, and the click miss it.
 */
export const keepFocus = (event: MouseEvent) => event.preventDefault()
