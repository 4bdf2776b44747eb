import type { ReactNode } from 'react'
import styles from './Properties.module.css'

/** What a record says of itself, line by line. */
export const Properties = ({ children }: { children: ReactNode }) => <dl className={styles.list}>{children}</dl>

interface PropertyProps {
  label: ReactNode
  children: ReactNode
  /** The value takes as many lines as it needs, in place of one with "…". */
  isLong?: boolean
}

export const Property = ({ label, children, isLong = false }: PropertyProps) => (
  <div className={styles.line}>
    <dt>{label}</dt>
    <dd className={isLong ? styles.long : styles.value}>{children}</dd>
  </div>
)
