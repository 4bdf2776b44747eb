import { UnstyledButton } from '@mantine/core'
import type { AriaAttributes, ReactNode } from 'react'

interface OpeningButtonProps extends AriaAttributes {
  id?: string
  className?: string
  onClick(): void
  children: ReactNode
}

/**
 * Opens something that can be read. It does so, too, where somebody may not change the fields around it: browsers switch
 * every real button off there.
 */
export const OpeningButton = (button: OpeningButtonProps) => (
  <UnstyledButton
    component="span"
    role="button"
    tabIndex={0}
    {...button}
    onKeyDown={event => {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      event.currentTarget.click()
    }}
  />
)
