import { Button, type ButtonProps } from '@mantine/core'
import { type ComponentPropsWithoutRef, useLayoutEffect, useRef } from 'react'

export interface SaveButtonProps extends ButtonProps, Omit<ComponentPropsWithoutRef<'button'>, keyof ButtonProps> {
  busy: boolean
}

/** A button that starts something slow: until the answer is there it keeps its width, turns and takes no click. */
export function SaveButton({ busy, className = '', ...button }: SaveButtonProps) {
  const element = useRef<HTMLButtonElement>(null)
  const hadFocus = useRef(false)
  // While it is busy it cannot keep the focus, which comes back unless it has gone elsewhere meanwhile.
  useLayoutEffect(() => {
    if (busy) hadFocus.current = document.activeElement === element.current
    else if (hadFocus.current && document.activeElement === document.body) element.current?.focus()
  }, [busy])
  return (
    <Button
      {...button}
      ref={element}
      loading={busy}
      loaderProps={{ size: 16 }}
      aria-busy={busy}
      data-once
      className={`${className} ${busy ? 'button--loading' : ''}`}
    />
  )
}
