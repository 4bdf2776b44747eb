import { Button, type ButtonProps } from '@mantine/core'
import type { ComponentPropsWithoutRef } from 'react'

interface SaveButtonProps extends ButtonProps, Omit<ComponentPropsWithoutRef<'button'>, keyof ButtonProps> {
  busy: boolean
}

/** A button that starts something slow: until the answer is there it keeps its width, turns and takes no click. */
export const SaveButton = ({ busy, className = '', ...button }: SaveButtonProps) => (
  <Button
    {...button}
    loading={busy}
    loaderProps={{ size: 16 }}
    aria-busy={busy}
    className={`${className} ${busy ? 'button--loading' : ''}`}
  />
)
