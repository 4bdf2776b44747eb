import { Ellipsis } from 'client/ui/Ellipsis'
import type { ReactNode } from 'react'
import { Link, type LinkProps } from 'react-router'
import styles from './CardFrame.module.css'

/** Anything besides goes to the link. */
export interface CardFrameProps extends Omit<LinkProps, 'title'> {
  title: string
  /** Goes on where the title ends. */
  detail?: string
  /** Stands at the end of the title. */
  mark?: ReactNode
  /** Says more under the pointer. */
  hint?: string
  isBusy?: boolean
  /** It has a chart, and a title as large as that. */
  isLarge?: boolean
  /** It leads nowhere for now: somebody is moving it about. */
  isAsleep?: boolean
  'data-id'?: string
}

/** A figure or a chart that leads to the records behind it: all of the card is one link. */
export function CardFrame(props: CardFrameProps) {
  const { title, detail, mark, hint, isBusy, isLarge, isAsleep, className = '', children, ...link } = props
  return (
    <article className={styles.card} data-large={isLarge || undefined} aria-busy={isBusy}>
      <header className={styles.head}>
        <h2>
          <Link {...link} inert={isAsleep} title={hint} className={`${styles.link} ${className}`}>
            <Ellipsis>
              {title} {detail && <span>{detail}</span>}
            </Ellipsis>
          </Link>
        </h2>
        {mark}
      </header>
      <div className={styles.body}>{children}</div>
    </article>
  )
}
