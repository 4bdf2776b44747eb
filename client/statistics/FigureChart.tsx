import { useSubscription } from 'client/platform/connection'
import { amountText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { FigureList } from 'client/record/figures/FigureList'
import { type FigureAnswer, type FoundFigures, largestFirst } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { TimeChart } from 'client/ui/Chart'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { dateRangeText, showDate } from 'model/platform/dates'
import { type Ref, useState } from 'react'
import styles from './FigureChart.module.css'
import { groupName } from './groupNames'
import type { Choices } from './useChoices'

interface FigureChartProps {
  choices: Choices
  found: FoundFigures
  /** What is counted. */
  title: string
  ref: Ref<HTMLDivElement>
}

/** The figures over time, and the list of their names beside it. */
export const FigureChart = observer(function FigureChart({ choices, found, title, ref }: FigureChartProps) {
  useSubscription('thisComaniesResponsibleUsers')
  useSubscription('thisLeadFailes')
  const { answer, error, isChanging } = found
  const [hidden, setHidden] = useState<ReadonlySet<string | number>>(new Set())
  if (!answer && !error) return <div className={styles.whole} aria-busy />
  if (!answer || error || answer.count === 0)
    return (
      <div className={styles.nothing}>
        <EmptyState text={error ? reasonOf(error) : t('yeterince_melumat_yoxdur')} />
      </div>
    )

  function toggle(id: string | number) {
    const next = new Set(hidden)
    if (!next.delete(id)) next.add(id)
    setHidden(next)
  }
  const { query, count, amount, axis } = answer
  const currency = currencyName(query.currency)
  const isSum = choices.measure === 'budget' && amount !== undefined
  const groups = largestFirst(answer.groups, isSum ? 'amount' : 'count')
  const nameOf = ({ id }: { id: string | number }) => (query.groupOption ? groupName(query.groupOption, id) : title)
  const total = isSum ? `${amountText(amount)} ${currency}` : numberText(count)
  return (
    <div className={`chartreport ${styles.whole}`} aria-busy={isChanging}>
      <div ref={ref} id="chart" className={styles.plot}>
        <TimeChart
          label={`${title}, ${dateRangeText(query.dateInterval)}: ${total}`}
          labels={axis.steps.map(step => showDate(step, patternOf(axis), language.ofDates))}
          series={groups
            .filter(({ id }) => !hidden.has(id))
            .map(group => ({
              name: nameOf(group),
              colour: group.colour,
              values: isSum ? group.amounts : group.counts,
            }))}
          amountText={isSum ? amountText : numberText}
          isBars={choices.isBars}
        />
      </div>
      <div className={styles.names}>
        <div>
          <FigureList
            answer={{ ...answer, groups }}
            nameOf={nameOf}
            currency={currency}
            hidden={hidden}
            onToggle={toggle}
          />
        </div>
      </div>
    </div>
  )
})

/** No two places of one chart are called alike. */
const patternOf = ({ unit, steps }: FigureAnswer['axis']) =>
  ({ day: 'D MMM', month: steps.length > 12 ? 'MMM YYYY' : 'MMM', year: 'YYYY' })[unit]
