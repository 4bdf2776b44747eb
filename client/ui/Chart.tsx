import { lazy } from 'client/platform/lazy'
import { language } from 'client/platform/texts'
import type { EChartsCoreOption } from 'echarts/core'
import { useMemo, useState } from 'react'
import styles from './Chart.module.css'
import { type Column, columns, funnel, type OverTime, overTime, pointText, type Ring, ring } from './charts'

const ChartDrawing = lazy(() => import('./ChartDrawing'), 'ChartDrawing')

interface ChartProps {
  /** What it shows, and the totals, for whoever does not see it. */
  label: string
  /** Made by one of the functions in `charts.ts`; the same object as long as nothing has changed. */
  options: EChartsCoreOption
  className?: string
}

/** Any chart, as large as its place. */
const Chart = ({ label, options, className = '' }: ChartProps) => (
  <div role="img" aria-label={label} className={`${styles.chart} ${className}`}>
    <ChartDrawing options={options} />
  </div>
)

interface RingChartProps extends Ring, Pick<ChartProps, 'label' | 'className'> {}

/** Parts of a whole. */
export function RingChart({ label, className, ...data }: RingChartProps) {
  const options = useMemo(() => ring(data), [JSON.stringify(data), language.current])
  return <Chart label={label} className={className} options={options} />
}

/** Stages, each as wide as its value. */
export function FunnelChart({ values, ...chart }: Omit<ChartProps, 'options'> & { values: readonly number[] }) {
  const options = useMemo(() => funnel(values), [values.join()])
  return <Chart {...chart} options={options} />
}

interface ColumnChartProps extends Pick<ChartProps, 'label' | 'className'> {
  columns: readonly Column[]
  amountText: OverTime['amountText']
}

/** A few figures side by side. */
export function ColumnChart({ columns: all, amountText, ...chart }: ColumnChartProps) {
  const options = useMemo(() => columns(all, amountText), [JSON.stringify(all), language.current])
  return <Chart {...chart} options={options} />
}

interface TimeChartProps extends OverTime, Pick<ChartProps, 'label' | 'className'> {
  /** A place was chosen, by a click or by Enter. */
  onPick?(index: number): void
}

/**
 * Lines or bars over days, months or years. Whoever comes by keyboard goes from place to place with the arrow keys: the
 * values float beside the point and are read aloud.
 */
export function TimeChart({ label, className = '', onPick, ...data }: TimeChartProps) {
  const [point, setPoint] = useState<number>()
  const last = data.labels.length - 1
  const index = Math.min(point ?? last, last)
  const options = useMemo(() => overTime(data), [JSON.stringify(data), language.current])
  return (
    <div className={`${styles.chart} ${className}`}>
      <ChartDrawing options={options} point={point === undefined ? undefined : index} onPick={onPick} />
      <input
        type="range"
        className={styles.places}
        aria-label={label}
        aria-valuetext={pointText(index, data)}
        max={last}
        value={index}
        onChange={event => setPoint(Number(event.currentTarget.value))}
        onFocus={() => setPoint(index)}
        onBlur={() => setPoint(undefined)}
        onKeyDown={({ key }) => key === 'Enter' && onPick?.(index)}
      />
    </div>
  )
}
