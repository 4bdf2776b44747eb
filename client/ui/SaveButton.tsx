import { ActionIcon, type ActionIconProps, Button, type ButtonProps } from '@mantine/core'
import type { ComponentPropsWithoutRef } from 'react'
import { useFocusBack } from './useFocusBack'

export interface SaveButtonProps extends ButtonProps, Omit<ComponentPropsWithoutRef<'button'>, keyof ButtonProps> {
  busy: boolean
}

/** A button that starts something slow: until the answer is there it keeps its width, turns and takes no click. */
export function SaveButton({ busy, className = '', ...button }: SaveButtonProps) {
  const element = useFocusBack<HTMLButtonElement>(busy)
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

interface BusyIconProps extends ActionIconProps, Omit<ComponentPropsWithoutRef<'button'>, keyof ActionIconProps> {
  busy: boolean
}

/** The same without words. */
export function BusyIcon({ busy, ...button }: BusyIconProps) {
  const element = useFocusBack<HTMLButtonElement>(busy)
  return <ActionIcon {...button} ref={element} loading={busy} aria-busy={busy} />
}
