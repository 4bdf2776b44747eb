import type { EChartsCoreOption } from 'echarts/core'
import styles from './Chart.module.css'

/** The colours of series and slices, in this order, from the first again after the last. */
export const colorArray = Array.from({ length: 24 }, (_, index) => `var(--color-series-${index + 1})`)

interface Series {
  name: string
  colour: string
  /** One for each label, 0 where nothing was. */
  values: readonly number[]
}

export interface OverTime {
  labels: readonly string[]
  series: readonly Series[]
  amountText(amount: number): string
  /** The side of the chart may say it shorter. */
  axisText?(amount: number): string
  isBars?: boolean
}

/** The library takes a colour as it is, and pictures that are saved know no style sheet. */
const drawn = (colour: string) =>
  getComputedStyle(document.documentElement).getPropertyValue(colour.replace(/^var\((.*)\)$/, '$1'))

const fontFamily = () => getComputedStyle(document.body).fontFamily
const small = () => ({ fontFamily: fontFamily(), fontSize: 12, color: drawn('--color-ink-muted') })

// Live pages would never rest if each new value came with a movement.
const base = () => ({ animation: false, textStyle: small() })

/** Days, months or years, with a line or bars for each series. */
export function overTime({ labels, series, amountText, axisText = amountText, ...form }: OverTime): EChartsCoreOption {
  // A single day has nothing to join by a line.
  const isBars = form.isBars || labels.length === 1
  const line = { lineStyle: { color: drawn('--color-line') } }
  const axisLabel = { ...small(), hideOverlap: true }
  return {
    ...base(),
    // Room for the last label and for the round end of a line.
    grid: { left: 2, right: 12, top: 10, bottom: 4, outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
    xAxis: {
      type: 'category',
      data: [...labels],
      boundaryGap: isBars,
      axisLine: line,
      axisTick: { show: false },
      axisLabel: { ...axisLabel, interval: labels.length > 12 ? 'auto' : 0, margin: 10 },
    },
    yAxis: {
      type: 'value',
      minInterval: 1,
      splitNumber: 4,
      splitLine: line,
      axisLabel: { ...axisLabel, formatter: axisText },
    },
    tooltip: {
      trigger: 'axis',
      formatter: (points: { dataIndex: number }[]) => tipOf(points[0]!.dataIndex, { labels, series, amountText }),
      axisPointer: {
        type: isBars ? 'shadow' : 'line',
        lineStyle: { color: drawn('--color-line-field'), type: 'solid' },
        shadowStyle: { color: 'rgb(19 32 39 / 5%)' },
      },
      ...floating(),
      position: besidePoint,
    },
    series: series.map(({ name, values, colour }) => ({
      name,
      data: [...values],
      color: drawn(colour),
      ...(isBars ? bars : lines()),
      ...(!isBars && series.length === 1 && { areaStyle: { opacity: 0.08 } }),
    })),
  }
}

export interface Column {
  name: string
  colour: string
  value: number
}

/** A few figures side by side, each in its own colour. They stand in words beside it. */
export function columns(all: readonly Column[], amountText: OverTime['amountText']): EChartsCoreOption {
  const series = [{ name: '', colour: '', values: all.map(({ value }) => value) }]
  return {
    ...overTime({ labels: all.map(({ name }) => name), series, amountText, isBars: true }),
    tooltip: { show: false },
    series: {
      ...bars,
      data: all.map(({ value, colour }) => ({ value, itemStyle: { ...bars.itemStyle, color: drawn(colour) } })),
    },
  }
}

/** It stands at the top, on the side with more room: it hides no point that one looks at. */
const besidePoint = (
  [x]: [number, number],
  _data: unknown,
  _tip: unknown,
  _point: unknown,
  { contentSize, viewSize }: { contentSize: [number, number]; viewSize: [number, number] },
) => [x < viewSize[0] / 2 ? x + 12 : x - contentSize[0] - 12, 0]

const bars = {
  type: 'bar',
  barMaxWidth: 24,
  barGap: '10%',
  barCategoryGap: '36%',
  itemStyle: { borderRadius: [2, 2, 0, 0] },
}
const lines = () => ({
  type: 'line',
  lineStyle: { width: 2 },
  symbol: 'circle',
  symbolSize: 8,
  showSymbol: false,
  itemStyle: { borderColor: drawn('--color-surface'), borderWidth: 2 },
})

/** What stands at one place, the largest first. */
const pointsAt = (index: number, series: readonly Series[]) =>
  series.map(({ values, ...one }) => ({ ...one, value: values[index] ?? 0 })).toSorted((a, b) => b.value - a.value)

/** What a point says, as one sentence to be read aloud. */
export const pointText = (index: number, { labels, series, amountText }: OverTime) =>
  `${labels[index]}: ${pointsAt(index, series)
    .map(({ name, value }) => `${name} ${amountText(value)}`)
    .join(', ')}`

/** An element, never a text: names come from people, and a text would be taken for markup. */
function tipWith(title: string, lines: readonly { name: string; colour: string; value: string }[]): HTMLElement {
  const tip = document.createElement('div')
  tip.className = styles.tip!
  const put = (tag: string, text: string, colour = '') => {
    const part = document.createElement(tag)
    part.textContent = text
    part.style.background = colour
    tip.append(part)
  }
  if (title) put('strong', title)
  for (const { name, colour, value } of lines) {
    put('i', '', colour)
    put('span', name)
    put('b', value)
  }
  return tip
}

const tipOf = (index: number, { labels, series, amountText }: OverTime) =>
  tipWith(
    labels[index] ?? '',
    pointsAt(index, series).map(({ value, ...point }) => ({ ...point, value: amountText(value) })),
  )

const floating = () => ({
  backgroundColor: drawn('--color-surface'),
  borderWidth: 0,
  padding: [8, 12],
  extraCssText: 'border-radius: var(--radius-control); box-shadow: var(--shadow-floating)',
})

export interface Ring {
  /** Parts of a whole; the list beside it names them. */
  slices: readonly { name: string; colour: string; value: number }[]
  amountText(amount: number): string
  /** What stands in the middle. */
  total: string
  unit?: string
}

/** One without a value, or with less than nothing, has no slice. */
export function ring({ slices, amountText, total, unit = '' }: Ring): EChartsCoreOption {
  const shown = slices.filter(({ value }) => value > 0)
  const large = { ...small(), color: drawn('--color-ink'), fontSize: 24, fontWeight: 600, lineHeight: 30 }
  return {
    ...base(),
    tooltip: {
      trigger: 'item',
      formatter({ dataIndex }: { dataIndex: number }) {
        const { value, ...slice } = shown[dataIndex]!
        return tipWith('', [{ ...slice, value: amountText(value) }])
      },
      ...floating(),
    },
    series: {
      type: 'pie',
      radius: ['70%', '100%'],
      // The library writes a label for every slice, one upon the other: only the first one gets it.
      data: shown.map(({ name, colour, value }, index) => ({
        name,
        value,
        itemStyle: { color: drawn(colour) },
        label: { show: index === 0 },
      })),
      itemStyle: { borderColor: drawn('--color-surface'), borderWidth: 2 },
      emphasis: { scale: false },
      labelLine: { show: false },
      label: {
        position: 'center',
        formatter: [`{total|${total}}`, ...(unit ? [`{unit|${unit}}`] : [])].join('\n'),
        rich: { total: large, unit: { ...small(), lineHeight: 16 } },
      },
    },
  }
}

/**
 * Stages in the order in which deals go through them, each as wide as its value, from the middle. The rows of the lists
 * beside it are as high, so no stage needs a colour of its own.
 */
export function funnel(values: readonly number[]): EChartsCoreOption {
  const most = Math.max(...values, 1)
  const bar = { type: 'bar', stack: 'stage', barWidth: '72%' }
  return {
    ...base(),
    grid: { left: 0, right: 0, top: 0, bottom: 0 },
    xAxis: { type: 'value', max: most, show: false },
    yAxis: { type: 'category', data: values.map((_, index) => index), inverse: true, show: false },
    series: [
      { ...bar, data: values.map(value => (most - value) / 2), color: 'transparent', silent: true },
      { ...bar, data: [...values], color: drawn('--color-series-1'), itemStyle: { borderRadius: 3 } },
    ],
  }
}
