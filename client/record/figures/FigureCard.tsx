/*
 * Draws one figure as a linked card: a count, a sum or both, then the change in percent and a
 * caption. The figure, its error and its busy state come in as props, and `CardFrame` gets
 * whatever is not used here. An error takes the place of the figure; with neither, the card is
 * empty and marked busy.
 */
import { IconArrowDownRight, IconArrowUpRight } from '@tabler/icons-react'
import { amountText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { Ellipsis } from 'client/ui/Ellipsis'
import type { CallError } from 'live/CallError'
import { observer } from 'mobx-react-lite'
import { changeSince, type PeriodComparison } from 'model/record/figures'
import { CardFrame, type CardFrameProps } from './CardFrame'
import styles from './FigureCard.module.css'

interface FigureCardProps extends Omit<CardFrameProps, 'detail' | 'hint' | 'isBusy' | 'children'> {
  /** Nothing until it is known. */
  figure: PeriodComparison | undefined
  /**
   * The figure at hand stays drawn meanwhile; the card is only marked busy.
   */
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

/** One figure, and how it has changed. */
export const FigureCard = observer(function FigureCard(props: FigureCardProps) {
  const { figure, isChanging, error, currency, hasCount, isGood, caption, ...frame } = props
  // Undefined without a figure or a comparison; then the hint, the arrow and the percentage are
  // all left out.
  const change = figure && changeSince(figure)
  // Falls to the down arrow when there is no change too, which does no harm: it is drawn only
  // above 0 percent.
  const Arrow = change?.isMore ? IconArrowUpRight : IconArrowDownRight
  // Where there is none, the number says it all.
  const sum = figure?.amount !== undefined && !(hasCount && figure.amount === 0) && amountText(figure.amount)
  // `data-good` compares direction with `isGood`: fewer of something unwanted is false === false,
  // so good. At 0 percent it is left unset, being neither.
  return (
    <CardFrame
      {...frame}
      isBusy={!figure || isChanging}
      hint={change && `${t('dashboard.compared')}: ${amountText(figure.before)} ${currency}`}
    >
      {error ? (
        <p className={styles.foot}>{reasonOf(error)}</p>
      ) : (
        figure && (
          <>
            <p className={styles.value} data-counted={hasCount} data-long={(sum || '').length > 10 || undefined}>
              {(hasCount || !sum) && <strong>{numberText(figure.count)}</strong>}
              {sum && (hasCount ? <span>{sum}</span> : <strong>{sum}</strong>)}
              {sum && <small>{currency}</small>}
            </p>
            <p className={styles.foot}>
              {change && (
                <span
                  className={styles.change}
                  data-good={change.percent > 0 ? change.isMore === isGood : undefined}
                  role="img"
                  aria-label={`${change.isMore || change.percent === 0 ? '' : '−'}${change.percent}%`}
                >
                  {change.percent > 0 && <Arrow size={14} stroke={2} />}
                  {change.percent}%
                </span>
              )}
              <Ellipsis>{caption}</Ellipsis>
            </p>
          </>
        )
      )}
    </CardFrame>
  )
})
