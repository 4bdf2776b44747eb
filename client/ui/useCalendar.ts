import { t } from 'client/platform/texts'
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { takesEscape } from './escape'
import { useStepBack } from './useStepBack'

/**
 * A calendar under a field for typing: a click opens it, an arrow goes into it, Escape comes back. It closes when
 * neither has the focus any more.
 */
export function useCalendar(name: string) {
  const [isOpen, setOpen] = useState(false)
  const field = useRef<HTMLDivElement>(null)
  const layer = useRef<HTMLDivElement>(null)
  const returnTo = useRef<HTMLElement>(undefined)
  const isEntering = useRef(false)
  useStepBack(isOpen, () => setOpen(false))

  const isInside = (element: EventTarget | null) =>
    element instanceof Node && (field.current?.contains(element) || layer.current?.contains(element))
  const leave = (event: FocusEvent) => {
    if (event.relatedTarget && !isInside(event.relatedTarget)) setOpen(false)
  }
  const close = () => {
    setOpen(false)
    returnTo.current?.focus()
  }

  return {
    isOpen,
    setOpen,
    close,
    field: {
      ...takesEscape(isOpen),
      ref: field,
      onBlur: leave,
      onClick: () => setOpen(true),
      onKeyDown(event: KeyboardEvent) {
        if (event.key === 'Escape' && isOpen) {
          event.stopPropagation()
          setOpen(false)
        }
        if (event.key === 'Enter') {
          setOpen(false)
          finish(event.target as HTMLElement)
        }
        if (event.key !== 'ArrowDown') return
        event.preventDefault()
        returnTo.current = event.target as HTMLElement
        if (layer.current) return enter(layer.current)
        isEntering.current = true
        setOpen(true)
      },
    },
    layer: {
      role: 'dialog',
      'aria-label': name,
      ref(element: HTMLDivElement | null) {
        layer.current = element
        if (element && isEntering.current) requestAnimationFrame(() => enter(element))
        isEntering.current = false
      },
      onBlur: leave,
      onKeyDown(event: KeyboardEvent) {
        if (event.key !== 'Escape') return
        event.stopPropagation()
        close()
      },
      // A press on the calendar leaves the field its focus, so that typing goes on.
      onMouseDown: (event: React.MouseEvent) => event.preventDefault(),
    },
  }
}

/** Whoever presses Enter has typed all: what follows when a field is left follows at once. */
function finish(field: HTMLElement) {
  field.blur()
  field.focus()
}

/** What the arrows are called that lead to other months, years and decades. */
export function stepLabels() {
  const [previous, next] = [t('task.previous'), t('task.next')]
  return {
    previousMonth: previous,
    previousYear: previous,
    previousDecade: previous,
    nextMonth: next,
    nextYear: next,
    nextDecade: next,
  }
}

const enter = (layer: HTMLElement) =>
  layer.querySelector<HTMLElement>('table [tabindex="0"]')?.focus({ preventScroll: true })
