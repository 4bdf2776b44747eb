import type { ReactNode } from 'react'
import styles from './Panel.module.css'

interface PanelProps {
  title?: ReactNode
  /** Small buttons at the end of the head. */
  actions?: ReactNode
  /** The accent line around a panel whose values are being edited. */
  isEdited?: boolean
  /** Rows and tabs reach from edge to edge. */
  isFlush?: boolean
  children?: ReactNode
}

export function Panel({ title, actions, isEdited = false, isFlush = false, children }: PanelProps) {
  return (
    <section className={styles.panel} data-edited={isEdited || undefined}>
      {(title || actions) && (
        <header className={styles.head}>
          <h2>{title}</h2>
          {actions && <div className={styles.actions}>{actions}</div>}
        </header>
      )}
      <div className={isFlush ? undefined : styles.body}>{children}</div>
    </section>
  )
}
