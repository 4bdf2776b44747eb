import {
  type ComponentProps,
  Fragment,
  type MouseEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import styles from './Chart.module.css'
import { barsOf, hole, type OverTime, type Plot, plotOf, pointsAt, pointText, type Size, sliceOf } from './charts'
import { onResize } from './onResize'
import { textWidth } from './textWidth'

interface ChartProps {
  /** What it shows, and the totals, for whoever does not see it. */
  label: string
  className?: string
}

interface DrawingProps extends Omit<ComponentProps<'div'>, 'children'> {
  children(size: Size): ReactNode
}

/** A drawing is as large as its place, which it never stretches. */
function Drawing({ children, ...place }: DrawingProps) {
  const element = useRef<HTMLDivElement>(null)
  const [size, setSize] = useState<Size>()
  useLayoutEffect(() => {
    const { current } = element
    return onResize(current!, () => setSize({ width: current!.clientWidth, height: current!.clientHeight }))
  }, [])
  return (
    <div {...place} ref={element} className={styles.drawing} aria-hidden>
      {size && size.width > 0 && size.height > 0 && children(size)}
    </div>
  )
}

/** Pictures that are saved know no style sheet, so everything says itself how it looks. */
const Svg = (props: ComponentProps<'svg'>) => (
  <svg fontSize={12} fill="var(--color-ink-muted)" dominantBaseline="central" {...props} />
)

/** Where in the drawing the pointer is. */
function placeOf({ currentTarget, clientX, clientY }: MouseEvent) {
  const { left, top } = currentTarget.getBoundingClientRect()
  return { x: clientX - left, y: clientY - top }
}

interface TipProps {
  /** The point that it belongs to. */
  x: number
  y?: number
  width: number
  title?: string
  lines: readonly { name: string; colour: string; value: string }[]
}

/** It stands on the side with more room: it hides no point that one looks at. */
const Tip = ({ x, y = 0, width, title, lines }: TipProps) => (
  <div className={styles.tip} style={{ top: y, ...(x < width / 2 ? { left: x + 12 } : { right: width - x + 12 }) }}>
    {title && <strong>{title}</strong>}
    {lines.map(({ name, colour, value }, index) => (
      <Fragment key={index}>
        <i style={{ background: colour }} />
        <span>{name}</span>
        <b>{value}</b>
      </Fragment>
    ))}
  </div>
)

interface RingChartProps extends ChartProps {
  /** Parts of a whole; the list beside it names them. */
  slices: readonly { name: string; colour: string; value: number }[]
  amountText(amount: number): string
  /** What stands in the middle: all slices together. */
  total: string
  unit?: string
}

/** Parts of a whole. One without a value, or with less than nothing, has no slice. */
export function RingChart({ label, className = '', slices, amountText, total, unit }: RingChartProps) {
  const [pointed, setPointed] = useState<{ index: number; x: number; y: number }>()
  const shown = slices.filter(({ value }) => value > 0)
  const sum = shown.reduce((sum, { value }) => sum + value, 0)
  const ends = shown.map((_, index) => shown.slice(0, index + 1).reduce((sum, { value }) => sum + value, 0) / sum)
  const slice = pointed && shown[pointed.index]
  const roomIn = ({ width, height }: Size) => Math.min(width, height) * hole * 0.9
  /** The figure says enough where a small ring has no room for its word. */
  const fits = (size: Size) => !!unit && textWidth(unit) < roomIn(size)
  /** Strong letters are a little wider. */
  const totalSize = (size: Size) => Math.min(24, (12 * roomIn(size)) / textWidth(total) / 1.1)
  return (
    <div role="img" aria-label={label} className={`${styles.chart} ${className}`}>
      <Drawing onMouseLeave={() => setPointed(undefined)}>
        {({ width, height }) => (
          <>
            <Svg
              width={width}
              height={height}
              viewBox={`${-width / 2} ${-height / 2} ${width} ${height}`}
              onMouseMove={event => {
                const index = [...event.currentTarget.children].indexOf(event.target as Element)
                setPointed({ index, ...placeOf(event) })
              }}
            >
              {shown.map(({ colour }, index) => (
                <path
                  key={index}
                  className={styles.slice}
                  d={sliceOf(ends[index - 1] ?? 0, ends[index]!, Math.min(width, height) / 2)}
                  fill={colour}
                  stroke={shown.length > 1 ? 'var(--color-surface)' : undefined}
                  strokeWidth={2}
                  strokeLinejoin="round"
                />
              ))}
              {shown.length > 0 && (
                <g textAnchor="middle">
                  <text
                    y={fits({ width, height }) ? -8 : 0}
                    fill="var(--color-ink)"
                    fontSize={totalSize({ width, height })}
                    fontWeight={600}
                  >
                    {total}
                  </text>
                  {fits({ width, height }) && <text y={15}>{unit}</text>}
                </g>
              )}
            </Svg>
            {slice && <Tip {...pointed} width={width} lines={[{ ...slice, value: amountText(slice.value) }]} />}
          </>
        )}
      </Drawing>
    </div>
  )
}

/**
 * Stages in the order in which deals go through them, each as wide as its value, from the middle. The rows of the lists
 * beside it are as high, so no stage needs a colour of its own.
 */
export function FunnelChart({ label, className = '', values }: ChartProps & { values: readonly number[] }) {
  const most = Math.max(...values, 1)
  return (
    <div role="img" aria-label={label} className={`${styles.chart} ${className}`}>
      <Drawing>
        {({ width, height }) => (
          <Svg width={width} height={height}>
            {values.map((value, index) => (
              <rect
                key={index}
                x={((1 - value / most) / 2) * width}
                y={((index + 0.14) / values.length) * height}
                width={(Math.max(0, value) / most) * width}
                height={(0.72 / values.length) * height}
                rx={3}
                fill="var(--color-series-1)"
              />
            ))}
          </Svg>
        )}
      </Drawing>
    </div>
  )
}

interface ColumnChartProps extends ChartProps, Pick<OverTime, 'amountText'> {
  columns: readonly { name: string; colour: string; value: number }[]
}

/** A few figures side by side, each in its own colour. They stand in words beside it. */
export function ColumnChart({ label, className = '', columns, amountText }: ColumnChartProps) {
  const labels = columns.map(({ name }) => name)
  const series = [{ name: '', colour: '', values: columns.map(({ value }) => value) }]
  return (
    <div role="img" aria-label={label} className={`${styles.chart} ${className}`}>
      <Drawing>
        {size => {
          const plot = plotOf({ labels, series, amountText, isBars: true }, size)
          return (
            <Svg {...size}>
              <Axes plot={plot} labels={labels} />
              {columns.map(({ colour, value }, index) => (
                <path
                  key={index}
                  d={barsOf(
                    plot,
                    columns.map((_, each) => (each === index ? value : 0)),
                  )}
                  fill={colour}
                />
              ))}
            </Svg>
          )
        }}
      </Drawing>
    </div>
  )
}

const Axes = ({ plot, labels }: { plot: Plot; labels: readonly string[] }) => (
  <>
    <path
      d={plot.rows.map(({ value }) => `M${plot.left} ${plot.yOf(value)}H${plot.right}`).join('')}
      stroke="var(--color-line)"
      shapeRendering="crispEdges"
    />
    <g textAnchor="end">
      {plot.rows.map(({ value, text }) => (
        <text key={value} x={plot.left - 8} y={plot.yOf(value)}>
          {text}
        </text>
      ))}
    </g>
    <g textAnchor="middle">
      {labels.map(
        (label, index) =>
          index % plot.labelStep === 0 && (
            <text key={index} x={plot.xOf(index)} y={plot.bottom + 13.5}>
              {label}
            </text>
          ),
      )}
    </g>
  </>
)

interface TimeChartProps extends OverTime, ChartProps {
  /** A place was chosen, by a click or by Enter. */
  onPick?(index: number): void
}

/**
 * Lines or bars over days, months or years. Whoever comes by keyboard goes from place to place with the arrow keys: the
 * values float beside the point and are read aloud.
 */
export function TimeChart({ label, className = '', onPick, ...data }: TimeChartProps) {
  const { labels, series } = data
  const [pointed, setPointed] = useState<number>()
  const [focused, setFocused] = useState<number>()
  const last = labels.length - 1
  const index = Math.min(focused ?? last, last)
  const shown = pointed ?? (focused === undefined ? undefined : index)
  return (
    <div className={`${styles.chart} ${className}`}>
      <Drawing data-picks={!!onPick || undefined} onMouseLeave={() => setPointed(undefined)}>
        {size => {
          const plot = plotOf(data, size)
          return (
            <>
              <Svg
                {...size}
                onMouseMove={event => setPointed(plot.indexAt(placeOf(event).x))}
                onClick={event => onPick?.(plot.indexAt(placeOf(event).x))}
              >
                <Axes plot={plot} labels={labels} />
                {shown !== undefined && <Mark plot={plot} index={shown} />}
                {series.map(({ colour, values }, side) =>
                  plot.isBars ? (
                    <path key={side} d={barsOf(plot, values, side, series.length)} fill={colour} />
                  ) : (
                    <Line key={side} plot={plot} colour={colour} values={values} isFilled={series.length === 1} />
                  ),
                )}
                {shown !== undefined &&
                  !plot.isBars &&
                  series.map(({ colour, values }, side) => (
                    <circle
                      key={side}
                      cx={plot.xOf(shown)}
                      cy={plot.yOf(values[shown] ?? 0)}
                      r={4}
                      fill={colour}
                      stroke="var(--color-surface)"
                      strokeWidth={2}
                    />
                  ))}
              </Svg>
              {shown !== undefined && (
                <Tip x={plot.xOf(shown)} width={size.width} title={labels[shown]} lines={pointsAt(shown, data)} />
              )}
            </>
          )
        }}
      </Drawing>
      <input
        type="range"
        className={styles.places}
        aria-label={label}
        aria-valuetext={pointText(index, data)}
        max={last}
        value={index}
        onChange={event => setFocused(Number(event.currentTarget.value))}
        onFocus={() => setFocused(index)}
        onBlur={() => setFocused(undefined)}
        onKeyDown={({ key }) => key === 'Enter' && onPick?.(index)}
      />
    </div>
  )
}

interface LineProps {
  plot: Plot
  colour: string
  values: readonly number[]
  isFilled: boolean
}

function Line({ plot: { xOf, yOf }, colour, values, isFilled }: LineProps) {
  const line = `M${values.map((value, index) => `${xOf(index)} ${yOf(value)}`).join('L')}`
  return (
    <>
      {isFilled && <path d={`${line}V${yOf(0)}H${xOf(0)}z`} fill={colour} fillOpacity={0.08} />}
      <path d={line} fill="none" stroke={colour} strokeWidth={2} strokeLinejoin="bevel" />
    </>
  )
}

/** Leads from the values at one place to its name. */
const Mark = ({ plot: { isBars, xOf, apart, top, bottom }, index }: { plot: Plot; index: number }) =>
  isBars ? (
    <rect
      x={xOf(index) - apart / 2}
      y={top}
      width={apart}
      height={bottom - top}
      fill="var(--color-ink)"
      fillOpacity={0.05}
    />
  ) : (
    <path d={`M${xOf(index)} ${top}V${bottom}`} stroke="var(--color-line-field)" shapeRendering="crispEdges" />
  )
