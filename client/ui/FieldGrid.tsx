import type { ReactNode } from 'react'
import styles from './FieldGrid.module.css'
import { SteadyFields } from './SteadyFields'

interface FieldGridProps {
  /** Each field has a line of its own. */
  isSingle?: boolean
  children: ReactNode
}

/** The fields of a form, two beside each other where there is room. */
export const FieldGrid = ({ isSingle = false, children }: FieldGridProps) => (
  <div className={`${styles.fields} ${isSingle ? styles.lines : ''}`}>
    <SteadyFields>{children}</SteadyFields>
  </div>
)

/** A field that needs the whole line. */
export const WideField = ({ children }: { children: ReactNode }) => <div className={styles.wide}>{children}</div>
