import { Button, type ButtonProps } from '@mantine/core'
import { IconTrash } from '@tabler/icons-react'
import { type ComponentProps, type ComponentPropsWithoutRef, useState } from 'react'
import { ConfirmDialog } from './ConfirmDialog'
import styles from './DeleteButton.module.css'

type QuietDeleteProps = ButtonProps & Omit<ComponentPropsWithoutRef<'button'>, keyof ButtonProps>

/** Red only for whoever reaches for it: until then it is the last thing that one should see. */
export const QuietDelete = ({ className = '', ...button }: QuietDeleteProps) => (
  <Button
    variant="subtle"
    color="red"
    leftSection={<IconTrash />}
    className={`${styles.delete} ${className}`}
    {...button}
  />
)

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
      <QuietDelete className={className} disabled={disabled} title={text} onClick={() => setAsking(true)}>
        {text}
      </QuietDelete>
      <ConfirmDialog {...question} opened={isAsking} onClose={() => setAsking(false)} />
    </>
  )
}
