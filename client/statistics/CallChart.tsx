/*
 * Asks for the call figures and draws one measure of them, number, duration or average, as a chart
 * over time with the total above it. `measureOf` takes the measure from the address, and the
 * select and the heading of the page use it too, so all of them agree. Drawing goes by the measure
 * in the answer's own query, which keeps figures and units together. Values are first worked out
 * in calls or seconds, then divided by the unit of the axis.
 */
import { numberText } from 'client/platform/numbers'
import { route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { Answered } from 'client/record/figures/Answered'
import { useFigures } from 'client/record/figures/useFigures'
import { TimeChart } from 'client/ui/Chart'
import { colorArray } from 'client/ui/charts'
import { observer } from 'mobx-react-lite'
import { periodText } from 'model/platform/dates'
import { durationText } from 'model/platform/durations'
import { callMeasures } from 'model/statistics/statistics'
import { stepNames } from './FigureChart'
import styles from './FigureChart.module.css'
import type { ViewProps } from './statisticsSpec'

/** What is chosen to be known of calls. */
export const measureOf = (address: URLSearchParams, status?: string) =>
  (status !== 'missed' && callMeasures.find(measure => measure === address.get('dataType'))) || 'call_count'

/** More than three hours are counted in hours. */
const longest = 3 * 60 * 60

/** How many calls there were on each day, how long in all or on average. */
export const CallChart = observer(function CallChart({
  query,
  choices: { isBars },
  ref,
}: ViewProps<'call_statistics'>) {
  // `dataType` stands after the spread, so the checked measure wins over one that `query` may
  // carry.
  const found = useFigures('call_statistics', { ...query, dataType: measureOf(route.query, query.status) })
  return (
    <Answered found={found}>
      {answer => {
        const { dataType: measure = 'call_count' } = answer.query
        // Only the first group is drawn, and there has to be one. `counts` and `amounts` run side
        // by side, one entry for each step of the axis.
        const { counts, amounts } = answer.groups[0]!
        const isCount = measure === 'call_count'
        // An average is seconds by calls: 600 seconds in 5 calls give 120. A day without calls is
        // divided by 1, so it gives 0 and not NaN.
        const worthOf = ({ count, seconds }: { count: number; seconds: number }) =>
          isCount ? count : measure === 'call_duration' ? seconds : seconds / (count || 1)
        const values = counts.map((count, step) => worthOf({ count, seconds: amounts[step]! }))
        // The largest single step decides, not the total; exactly 10800 seconds still count in
        // minutes. More than 10800 calls would set this as well, but `isCount` is asked first
        // wherever it matters.
        const isLong = Math.max(...values) > longest
        // The side of the chart has round numbers of its own unit.
        const unit = isCount ? 1 : isLong ? 3600 : 60
        const unitText = isLong ? t('statistics.hour', { count: 2 }) : t('statistics.minute')
        // Takes a value that is already in the unit of the axis and turns it back into seconds: 4
        // on an axis of hours becomes 14400.
        const amountText = (value: number) => (isCount ? numberText(value) : durationText(value * unit))
        // Worked out from the whole answer, because averages of days cannot be joined. One call of
        // 60 seconds and three of 540 together give 600 / 4 = 150, while the daily averages are 60
        // and 180.
        const total = worthOf({ count: answer.count, seconds: answer.amount ?? 0 }) / unit
        const name = t(`statistics.${measure as (typeof callMeasures)[number]}`)
        return (
          <>
            <p className={styles.total}>
              <b>{amountText(total)}</b> {name}
            </p>
            <div ref={ref} id="chart" className={`chartreport ${styles.plot}`} aria-busy={found.isChanging}>
              <TimeChart
                label={`${name}, ${periodText(answer.query.dateInterval)}: ${amountText(total)}`}
                labels={stepNames(answer.axis)}
                series={[{ name, colour: colorArray[0]!, values: values.map(value => value / unit) }]}
                amountText={amountText}
                axisText={isCount ? numberText : value => `${numberText(value)} ${unitText}`}
                isBars={isBars}
              />
            </div>
          </>
        )
      }}
    </Answered>
  )
})
