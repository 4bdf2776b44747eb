import { Button } from '@mantine/core'
import { type Icon, IconChevronDown } from '@tabler/icons-react'
import type { ComponentPropsWithRef } from 'react'

export interface ToolButtonProps extends Omit<ComponentPropsWithRef<'button'>, 'color' | 'style'> {
  icon: Icon
  label: string
  isOpen: boolean
  /** What it has opened lies below it, and closes with the next press. */
  isMenu?: boolean
  /** Marks that it leaves records out. */
  isNarrowing?: boolean
}

/** Stands over a list and opens a dialog or a menu. */
export const ToolButton = ({
  icon: Icon,
  label,
  isOpen,
  isMenu = false,
  isNarrowing = false,
  ...button
}: ToolButtonProps) => (
  <Button
    {...button}
    variant={isNarrowing ? 'light' : 'subtle'}
    color={isNarrowing ? undefined : 'gray'}
    leftSection={<Icon />}
    rightSection={isMenu && <IconChevronDown />}
    title={label}
    aria-haspopup="dialog"
    aria-expanded={isOpen}
  >
    {label}
  </Button>
)
