import { UnstyledButton } from '@mantine/core'
import type { ComponentProps } from 'react'
import styles from './Editor.module.css'

interface ControlProps extends ComponentProps<'button'> {
  /** What it does, for whoever does not know its icon. */
  title: string
}

/** One of the editor's tools. What is marked in the text stays marked while somebody presses it. */
export const Control = (props: ControlProps) => (
  <UnstyledButton
    aria-label={props.title}
    {...props}
    className={styles.control}
    onMouseDown={event => event.preventDefault()}
  />
)
