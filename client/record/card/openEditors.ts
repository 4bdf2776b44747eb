import { type RefObject, useEffect, useRef } from 'react'

/** Whether leaving the card would lose something of this form. */
export type IsTyped = () => boolean

const editors = new Set<RefObject<IsTyped>>()

/** For every form on a card that is lost with it: the card is not left without a question. */
export function useOpenEditor(isTyped: IsTyped) {
  const latest = useRef(isTyped)
  latest.current = isTyped
  useEffect(() => {
    editors.add(latest)
    return () => void editors.delete(latest)
  }, [])
}

/** The same as a part of a form that others use too. */
export function OpenEditor({ isTyped }: { isTyped: IsTyped }) {
  useOpenEditor(isTyped)
  return null
}

export const isEditorTyped = () => [...editors].some(({ current }) => current())
