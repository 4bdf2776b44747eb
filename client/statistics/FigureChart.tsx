import { amountText, numberText } from 'client/platform/numbers'
import { reasonOf } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { FigureFunnel } from 'client/record/figures/FigureFunnel'
import { FigureList } from 'client/record/figures/FigureList'
import { groupName, useGroupNames } from 'client/record/figures/groupNames'
import { type FigureAnswer, type FoundFigures, largestFirst } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { RingChart, TimeChart } from 'client/ui/Chart'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { dateRangeText, showDate } from 'model/platform/dates'
import { type Ref, useState } from 'react'
import styles from './FigureChart.module.css'
import type { StatisticsSpec } from './statisticsSpec'
import type { Choices } from './useChoices'

interface FigureChartProps {
  form: StatisticsSpec['form']
  choices: Choices
  found: FoundFigures
  /** What is counted. */
  title: string
  ref: Ref<HTMLDivElement>
}

/** The figures, over time or as parts of a whole, and the list of their names beside them. */
export const FigureChart = observer(function FigureChart({ form, choices, found, title, ref }: FigureChartProps) {
  const { answer, error, isChanging } = found
  useGroupNames(answer?.query.groupOption)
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
  const shown = groups
    .filter(({ id }) => !hidden.has(id))
    .map(group => ({ ...group, name: nameOf(group), value: isSum ? (group.amount ?? 0) : group.count }))
  const total = isSum ? `${amountText(amount)} ${currency}` : numberText(count)
  const drawing = {
    label: `${title}, ${dateRangeText(query.dateInterval)}: ${total}`,
    amountText: isSum ? amountText : numberText,
  }
  if (form === 'funnel')
    return (
      <div ref={ref} id="chart" className={`chartreport ${styles.funnel}`} aria-busy={isChanging}>
        <FigureFunnel answer={answer} label={drawing.label} isSum={isSum} />
      </div>
    )
  return (
    <div className={`chartreport ${styles.whole}`} aria-busy={isChanging}>
      <div ref={ref} id="chart" className={styles.plot} data-form={form}>
        {form === 'ring' ? (
          <RingChart {...drawing} slices={shown} total={isSum ? amountText(amount) : total} />
        ) : (
          <TimeChart
            {...drawing}
            labels={axis.steps.map(step => showDate(step, patternOf(axis), language.ofDates))}
            series={shown.map(({ name, colour, amounts, counts }) => ({
              ...{ name, colour, values: isSum ? amounts : counts },
            }))}
            isBars={choices.isBars}
          />
        )}
      </div>
      <div className={styles.names}>
        <div>
          <FigureList
            answer={{ ...answer, groups }}
            nameOf={nameOf}
            currency={currency}
            hidden={hidden}
            onToggle={toggle}
            sharesOf={form === 'ring' ? (isSum ? 'amount' : 'count') : undefined}
          />
        </div>
      </div>
    </div>
  )
})

/** No two places of one chart are called alike. */
const patternOf = ({ unit, steps }: FigureAnswer['axis']) =>
  ({ day: 'D MMM', month: steps.length > 12 ? 'MMM YYYY' : 'MMM', year: 'YYYY' })[unit]
