import { Button } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { type ComponentProps, useState } from 'react'
import { ConfirmDialog } from './ConfirmDialog'
import styles from './DeleteButton.module.css'

interface DeleteButtonProps extends Omit<ComponentProps<typeof ConfirmDialog>, 'opened' | 'onClose'> {
  text: string
  className?: string
  disabled?: boolean
}

/** Deletes what the page shows, after a question. */
export function DeleteButton({ text, className = '', disabled, ...question }: DeleteButtonProps) {
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <Button
        variant="subtle"
        color="red"
        className={`${styles.delete} ${className}`}
        disabled={disabled}
        leftSection={<IconTrash size={16} stroke={1.75} />}
        title={text}
        onClick={() => setAsking(true)}
      >
        {text}
      </Button>
      <ConfirmDialog {...question} opened={isAsking} onClose={() => setAsking(false)} />
    </>
  )
}
