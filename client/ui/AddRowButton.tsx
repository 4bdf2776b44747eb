import { UnstyledButton } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { Ref } from 'react'
import styles from './AddRowButton.module.css'

interface AddRowButtonProps {
  id?: string
  /** Outside scripts know it by this. */
  className?: string
  /** Tells it from the others of a form, for whoever does not see where it stands. */
  what: string
  onClick(): void
  ref?: Ref<HTMLButtonElement>
}

/** Stands below rows of fields and adds an empty one. */
export const AddRowButton = ({ what, className = '', ...button }: AddRowButtonProps) => (
  <UnstyledButton {...button} aria-description={what} className={`${styles.add} ${className}`}>
    <IconPlus size={14} aria-hidden />
    {t('contact.add')}
  </UnstyledButton>
)
