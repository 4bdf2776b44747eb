import type { ReactNode } from 'react'
import styles from './EmptyState.module.css'

interface EmptyStateProps {
  text: ReactNode
  /** The button that adds the first record. */
  action?: ReactNode
}

export const EmptyState = ({ text, action }: EmptyStateProps) => (
  <div className={styles.empty}>
    <p>{text}</p>
    {action}
  </div>
)
