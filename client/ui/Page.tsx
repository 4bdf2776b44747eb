import { useEntryState } from 'client/platform/entryState'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import styles from './Page.module.css'
import { SkipButton } from './SkipButton'
import { useNewHeading } from './useNewHeading'
import { useTabTitle } from './useTabTitle'

interface PageProps {
  title: ReactNode
  /** What the browser's tab says, where the title is more than a text. */
  tab?: string
  /** How many records there are, or another short figure. Empty while it is on its way. */
  total?: string
  /** What to do next, beside the title. */
  actions?: ReactNode
  /** Filters, search, export and the like, at the far end. */
  tools?: ReactNode
  /**
   * `panels` scrolls as a whole, as does `sheet`, whose content takes all the room that is left; the content of `table` and
   * `board` scrolls by itself, between head and foot. `columns` does so too where the window has room for more than one.
   */
  form?: 'panels' | 'sheet' | 'columns' | 'table' | 'board'
  /** Stays in view at the bottom: the buttons of a form, the pages of a table. */
  foot?: ReactNode
  /** Whoever steps back to it finds it scrolled as he left it. For pages that have their height at once. */
  keepsPlace?: boolean
  /** It waits behind another page. */
  hidden?: boolean
  className?: string
  children: ReactNode
}

export function Page({
  title,
  tab = typeof title === 'string' ? title : '',
  total,
  actions,
  tools,
  form = 'panels',
  foot,
  keepsPlace = false,
  hidden = false,
  className = '',
  children,
}: PageProps) {
  const heading = useNewHeading(hidden)
  const end = useRef<HTMLElement>(null)
  useTabTitle(hidden ? undefined : tab)
  const content = useRef<HTMLDivElement>(null)
  const place = useEntryState('page', () => ({ scrollTop: 0 }))
  useLayoutEffect(() => {
    if (keepsPlace) content.current!.scrollTop = place.scrollTop
  }, [])
  const rememberPlace = () => {
    place.scrollTop = content.current!.scrollTop
  }
  return (
    <section hidden={hidden} className={`${styles.page} ${styles[form]} ${className}`}>
      <div ref={content} className={styles.scroll} onScroll={keepsPlace ? rememberPlace : undefined}>
        <header className={styles.head}>
          <h1 {...heading} className={styles.title}>
            {title} {total !== undefined && <span className={styles.total}>{total}</span>}
          </h1>
          {actions && <div className={styles.actions}>{actions}</div>}
          {tools && <div className={styles.tools}>{tools}</div>}
        </header>
        <div className={styles.body}>
          {form === 'table' && foot && <SkipButton text="table.skip" to={end} />}
          {children}
        </div>
      </div>
      {foot && (
        <footer ref={end} tabIndex={-1} className={styles.foot}>
          {foot}
        </footer>
      )}
    </section>
  )
}
