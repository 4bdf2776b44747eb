import type { ReactNode } from 'react'
import { CountBadge } from './CountBadge'
import styles from './Panel.module.css'

interface PanelProps {
  title?: ReactNode
  count?: number
  /** Small buttons at the end of the head. */
  actions?: ReactNode
  /** The accent line around a panel whose values are being edited. */
  isEdited?: boolean
  /** Rows and tabs reach from edge to edge. */
  isFlush?: boolean
  /** Save and cancel. */
  foot?: ReactNode
  id?: string
  className?: string
  children?: ReactNode
}

export function Panel({
  title,
  count,
  actions,
  isEdited = false,
  isFlush = false,
  foot,
  id,
  className = '',
  children,
}: PanelProps) {
  return (
    <section id={id} className={`${styles.panel} ${className}`} data-edited={isEdited || undefined}>
      {(title || actions) && (
        <header className={styles.head}>
          <h2>{title}</h2>
          <CountBadge count={count} />
          {actions && <div className={styles.actions}>{actions}</div>}
        </header>
      )}
      <div className={isFlush ? undefined : styles.body}>{children}</div>
      {foot && <footer className={styles.foot}>{foot}</footer>}
    </section>
  )
}
