import type { ReactNode } from 'react'
import styles from './RowTools.module.css'

interface RowToolsProps {
  /** What one of them has opened is still there. */
  isOpen?: boolean
  className?: string
  children: ReactNode
}

/** What can be done with one row of a list: small buttons at its end. */
export const RowTools = ({ isOpen = false, className = '', children }: RowToolsProps) => (
  <span className={`${styles.tools} ${className}`} data-open={isOpen || undefined}>
    {children}
  </span>
)
