import { isDesktop } from 'client/platform/device'
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { FigureFilter } from 'client/record/figures/filter'
import { type FigureFeed, useFigures } from 'client/record/figures/useFigures'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { canSeeStatistics, type StatisticsType } from 'model/accounts/rights'
import type { Publications } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import type { FigureQuery } from 'model/statistics/statistics'
import { type ReactNode, useId } from 'react'
import { Link } from 'react-router'
import styles from './Part.module.css'

export interface PartOfPage {
  filter: FigureFilter
}

/** What every part of the page is asked with. */
export const figureQuery = ({ period, user, pipe, currency }: FigureFilter) => ({
  dateInterval: period,
  user,
  pipe,
  currency,
})

/** Figures in the currency that is chosen over the page: the company's own is known once the company has come. */
export const useSums = <Name extends FigureFeed>(name: Name | false, ...args: ArgsOf<Publications[Name]>) =>
  useFigures((args[0] as FigureQuery).currency ? name : false, ...args)

/** The statistics behind a part, with the same filter but for what that leaves out, for whoever may open them. */
export function statisticsOf(
  type: StatisticsType,
  page: string,
  filter: FigureFilter,
  more: Record<string, unknown> = {},
) {
  if (!isDesktop() || !canSeeStatistics(currentRights(), type)) return undefined
  const chosen = Object.entries({ ...Object.fromEntries(filter.address), curr: filter.currency, ...more })
  const known = chosen.flatMap(([name, value]) => (value === undefined ? [] : [[name, `${value}`]]))
  return `/statistic/${page}?${new URLSearchParams(known)}`
}

interface PartProps {
  title: ReactNode
  detail?: ReactNode
  /** Where the title leads. */
  to?: string
  /** Outside scripts know that link by it. */
  linkClass?: string
  /** It takes seven or five of twelve columns, a half, a third or a quarter. */
  width: 'wide' | 'narrow' | 'half' | 'third' | 'quarter'
  isBusy?: boolean
  className?: string
  children: ReactNode
}

export const Part = observer(function Part(props: PartProps) {
  const { title, detail, to, linkClass = '', width, isBusy, className = '', children } = props
  const id = useId()
  return (
    <section
      className={`${styles.part} ${className}`}
      data-width={width}
      aria-labelledby={id}
      aria-busy={isBusy || undefined}
    >
      <h2 id={id}>
        {to ? (
          <Link to={to} className={`dashboard-title ${linkClass}`}>
            {title}
          </Link>
        ) : (
          title
        )}{' '}
        {detail && <span>{detail}</span>}
      </h2>
      <div className={styles.body}>{children}</div>
    </section>
  )
})

/** Keeps the place of a part that the person may not see. */
export const Hidden = observer(function Hidden({ width }: Pick<PartProps, 'width'>) {
  return (
    <section className={`dashboard_hidden_content ${styles.part}`} data-width={width}>
      <EmptyState text={t('dashboard.hidden_content')} />
    </section>
  )
})
