import { IconArrowDownRight, IconArrowUpRight } from '@tabler/icons-react'
import { amountText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { Ellipsis } from 'client/ui/Ellipsis'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { changeSince, type PeriodComparison } from 'model/record/figures'
import type { ReactNode } from 'react'
import { Link, type LinkProps } from 'react-router'
import styles from './FigureCard.module.css'

/** Anything besides goes to the link. */
interface FigureCardProps extends Omit<LinkProps, 'title'> {
  title: string
  /** At the end of the title. */
  mark?: ReactNode
  /** Nothing until it is known. */
  figure: PeriodComparison | undefined
  isChanging?: boolean
  error?: CallError
  /** What the sum is in. */
  currency: string
  /** Says how many there are, before what they come to. */
  hasCount?: boolean
  /** More of it is good for the company. */
  isGood: boolean
  caption: string
}

/** One figure, how it has changed, and the way to the records behind it: all of the card is one link. */
export const FigureCard = observer(function FigureCard(props: FigureCardProps) {
  const { title, mark, figure, isChanging, error, currency, hasCount, isGood, caption, className = '', ...link } = props
  const change = figure && changeSince(figure)
  const Arrow = change?.isMore ? IconArrowUpRight : IconArrowDownRight
  const sum = figure?.amount !== undefined && amountText(figure.amount)
  return (
    <article className={styles.card} aria-busy={!figure || isChanging}>
      <header className={styles.head}>
        <h2>
          <Ellipsis>{title}</Ellipsis>
        </h2>
        {mark}
      </header>
      <Link {...link} className={`${styles.link} ${className}`}>
        {error ? (
          <span className={styles.foot}>{reasonOf(error)}</span>
        ) : (
          figure && (
            <>
              <span className={styles.value} data-long={(sum || '').length > 12 || undefined}>
                {(hasCount || !sum) && <strong>{numberText(figure.count)}</strong>}
                {sum && (hasCount ? <span>{sum}</span> : <strong>{sum}</strong>)}
                {sum && <small>{currency}</small>}
              </span>
              <span className={styles.foot}>
                {change && (
                  <span
                    className={styles.change}
                    data-good={change.percent > 0 ? change.isMore === isGood : undefined}
                    title={`${amountText(figure.before)} → ${sum}`}
                  >
                    {change.percent > 0 && <Arrow size={14} stroke={2} />}
                    {change.percent}%
                  </span>
                )}
                <Ellipsis>{caption}</Ellipsis>
              </span>
            </>
          )
        )}
      </Link>
    </article>
  )
})
