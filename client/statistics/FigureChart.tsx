/*
 * Draws an answer as a funnel, a ring or a chart over time, and puts the list of names beside the
 * last two. `draw` settles once whether sums or counts are shown, then orders and names the groups
 * and leaves the hidden ones out of the drawing. The list still gets all groups, so that a hidden
 * one can be brought back. What is hidden is held by the owner through `useHidden`, which lets
 * others leave out the same names.
 */
import { amountText, numberText } from 'client/platform/numbers'
import { language } from 'client/platform/texts'
import { Answered } from 'client/record/figures/Answered'
import { FigureFunnel } from 'client/record/figures/FigureFunnel'
import { FigureList } from 'client/record/figures/FigureList'
import { groupName, useGroupNames } from 'client/record/figures/groupNames'
import { type FigureAnswer, type FoundFigures, largestFirst } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { RingChart, TimeChart } from 'client/ui/Chart'
import { observer } from 'mobx-react-lite'
import { periodText, showDate } from 'model/platform/dates'
import { sumOf } from 'model/platform/prices'
import { type Ref, useState } from 'react'
import styles from './FigureChart.module.css'
import type { ChartChoices, StatisticsSpec } from './statisticsSpec'

/** Names that somebody takes out of a chart for a while. */
export function useHidden() {
  const [ids, setIds] = useState<ReadonlySet<string | number>>(new Set())
  return {
    ids,
    // A copy is changed, because React skips an update to the same object. `delete` tells whether
    // the id was there: with 3 hidden, toggling 3 leaves nothing hidden, and toggling 5 leaves 3
    // and 5.
    toggle(id: string | number) {
      const next = new Set(ids)
      if (!next.delete(id)) next.add(id)
      setIds(next)
    },
  }
}

interface FigureChartProps {
  id?: string
  form?: StatisticsSpec['form']
  choices: ChartChoices
  found: FoundFigures
  hidden: ReturnType<typeof useHidden>
  /** What is counted. */
  title: string
  /** Says in the middle of a ring what was counted. */
  unit?: string
  hasTotal?: boolean
  ref?: Ref<HTMLDivElement>
}

/** The figures, over time or as parts of a whole, and the list of their names beside them. */
export const FigureChart = observer(function FigureChart(props: FigureChartProps) {
  const { id = 'chart', form, choices, found, hidden, title, unit, hasTotal, ref } = props
  // While this is false, `nameOf` gives grouped figures an empty name.
  const areNamed = useGroupNames(found.answer?.query.groupOption)

  function draw(answer: FigureAnswer) {
    const { query, count, amount, axis } = answer
    const currency = currencyName(query.currency)
    // An answer may come without an amount; then counts are drawn even if the budget was chosen.
    const isSum = choices.measure === 'budget' && amount !== undefined
    // Deadlines keep the order of their ids, compared as numbers so that 2 comes before 10; other
    // groups go by size. `toSorted` leaves the answer itself as it was.
    const groups =
      query.groupOption === 'by_deadline'
        ? answer.groups.toSorted((a, b) => Number(a.id) - Number(b.id))
        : largestFirst(answer.groups, isSum ? 'amount' : 'count')
    // Ungrouped figures are one series, called by the title.
    const nameOf = ({ id }: { id: string | number }) =>
      query.groupOption ? (areNamed ? groupName(query.groupOption, id) : '') : title
    // `value` is for the slices of a ring; a chart over time reads `counts` or `amounts` of the
    // same groups.
    const shown = groups
      .filter(({ id }) => !hidden.ids.has(id))
      .map(group => ({ ...group, name: nameOf(group), value: isSum ? (group.amount ?? 0) : group.count }))
    // Covers hidden groups too, unlike the middle of a ring, which adds up what is shown. With
    // groups of 5 and 3 and the second hidden, the label says 8 and the ring 5.
    const total = isSum ? `${amountText(amount)} ${currency}` : numberText(count)
    const drawing = {
      label: `${title}, ${periodText(query.dateInterval)}: ${total}`,
      amountText: isSum ? amountText : numberText,
    }
    // A funnel gets the whole answer, so hiding does not touch it, and it has no list of names
    // beside it.
    if (form === 'funnel')
      return (
        <div ref={ref} id={id} className={`chartreport ${styles.funnel}`} aria-busy={found.isChanging}>
          <FigureFunnel answer={answer} label={drawing.label} isSum={isSum} />
        </div>
      )
    // Where an amount is known, each step of a chart over time carries the other measure as a
    // detail: the count beside a sum, the sum beside a count. A step with no records has an empty
    // one.
    return (
      <div className={`chartreport ${styles.whole}`} aria-busy={found.isChanging}>
        <div ref={ref} id={id} className={styles.plot} data-form={form}>
          {form === 'ring' ? (
            <RingChart
              {...drawing}
              slices={shown}
              total={drawing.amountText(sumOf(shown.map(({ value }) => value)))}
              unit={isSum ? currency : unit}
            />
          ) : (
            <TimeChart
              {...drawing}
              labels={stepNames(axis)}
              series={shown.map(({ name, colour, amounts, counts }) => ({
                name,
                colour,
                values: isSum ? amounts : counts,
                ...(amount !== undefined && {
                  details: counts.map((count, step) =>
                    count === 0 ? '' : isSum ? numberText(count) : `${amountText(amounts[step])} ${currency}`,
                  ),
                }),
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
              hidden={hidden.ids}
              onToggle={hidden.toggle}
              hasTotal={hasTotal}
              sharesOf={form === 'ring' ? (isSum ? 'amount' : 'count') : undefined}
            />
          </div>
        </div>
      </div>
    )
  }

  return <Answered found={found}>{draw}</Answered>
})

/**
 * Twelve months can do with the month alone; a thirteenth would repeat a name, so from there on
 * the year is added. The chart of calls names its steps here as well.
 */
export const stepNames = (axis: FigureAnswer['axis']) =>
  axis.steps.map(step => showDate(step, patternOf(axis), language.ofDates))

/** No two places of one chart are called alike. */
const patternOf = ({ unit, steps }: FigureAnswer['axis']) =>
  ({ day: 'D MMM', month: steps.length > 12 ? 'MMM YYYY' : 'MMM', year: 'YYYY' })[unit]
