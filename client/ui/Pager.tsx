/*
 * Draws the buttons to turn pages for a caller who holds the current page. A click only reports
 * the wanted page through `onTurn`; the buttons change once it comes back as `page`. Everything
 * shown is worked out anew from `page` and `pages` at each render.
 */
import { IconChevronLeft, IconChevronLeftPipe, IconChevronRight, IconChevronRightPipe } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import styles from './Pager.module.css'

interface PagerProps {
  /** Counted from 1. */
  page: number
  pages: number
  /**
   * A click on the current number calls it too, with the same page; only the step buttons hold
   * that back.
   */
  onTurn(page: number): void
  className?: string
}

/** The current page between its neighbours, and the ways to both ends. */
export const Pager = observer(function Pager({ page, pages, onTurn, className = '' }: PagerProps) {
  if (pages < 1) return null
  // Starts one before the current page, but early enough for three numbers at the end: page 5 of 9
  // gives 4, page 9 of 9 gives 7.
  const first = Math.max(1, Math.min(page - 1, pages - 2))
  // With two pages `first` is 1, and the 3 falls away.
  const numbers = [first, first + 1, first + 2].filter(number => number <= pages)
  const step = (label: string, target: number, icon: ReactNode) => (
    // Disabled, it would lose the focus of whoever has just come to the end.
    <button
      type="button"
      aria-label={label}
      title={label}
      aria-disabled={target === page}
      onClick={() => target !== page && onTurn(target)}
    >
      {icon}
    </button>
  )
  return (
    <nav className={`table-pagination ${className} ${styles.pager}`} aria-label={t('table.pages')}>
      {step(t('table.firstPage'), 1, <IconChevronLeftPipe />)}
      {step(t('table.previousPage'), Math.max(1, page - 1), <IconChevronLeft />)}
      {numbers.map(number => (
        <button
          key={number}
          type="button"
          aria-current={number === page ? 'page' : undefined}
          onClick={() => onTurn(number)}
        >
          {number}
        </button>
      ))}
      {step(t('table.nextPage'), Math.min(pages, page + 1), <IconChevronRight />)}
      {step(t('table.lastPage'), pages, <IconChevronRightPipe />)}
    </nav>
  )
})
