import { textWidth } from './textWidth'

/** The colours of series and slices, in this order, from the first again after the last. */
export const colorArray = Array.from({ length: 24 }, (_, index) => `var(--color-series-${index + 1})`)

export interface Size {
  width: number
  height: number
}

interface Series {
  name: string
  colour: string
  /** One for each label, 0 where nothing was. */
  values: readonly number[]
  /** What else is known of each place, such as how many there were; empty where nothing was. */
  details?: readonly string[]
}

export interface OverTime {
  labels: readonly string[]
  series: readonly Series[]
  amountText(amount: number): string
  /** The side of the chart may say it shorter. */
  axisText?(amount: number): string
  isBars?: boolean
}

/** A longer list would cover the chart. */
const mostTold = 12

/** What stands at one place, the largest first, without those that have nothing there. */
export function pointsAt(index: number, { series, amountText }: Pick<OverTime, 'series' | 'amountText'>) {
  const points = series
    .map(({ name, colour, values, details }) => ({
      name,
      colour,
      amount: values[index] ?? 0,
      detail: details?.[index],
    }))
    .filter(({ amount, detail }) => amount !== 0 || detail || series.length === 1)
    .toSorted((a, b) => b.amount - a.amount)
  const told = points.slice(0, mostTold).map(({ name, colour, amount, detail }) => ({
    name,
    colour,
    value: [amountText(amount), detail].filter(Boolean).join(' · '),
  }))
  const left = points.length - told.length
  if (left > 0) told.push({ name: `+${left}`, colour: '', value: '' })
  return told.length > 0 ? told : [{ name: '', colour: '', value: amountText(0) }]
}

/** What a point says, as one sentence to be read aloud. */
export const pointText = (index: number, chart: OverTime) =>
  `${chart.labels[index]}: ${pointsAt(index, chart)
    .map(({ name, value }) => `${name} ${value}`)
    .join(', ')}`

/** Round numbers from below 0 or 0 itself to above all values, in some four steps, none of them smaller than 1. */
export function roundSteps(least: number, most: number): number[] {
  const wanted = Math.max(1, (most - least) / 4)
  const power = 10 ** Math.floor(Math.log10(wanted))
  const part = wanted / power
  const step = power * (part < 1.5 ? 1 : part < 2.5 ? 2 : part < 4 ? 3 : part < 7 ? 5 : 10)
  const [first, last] = [Math.floor(least / step), Math.max(1, Math.ceil(most / step))]
  return Array.from({ length: last - first + 1 }, (_, index) => (first + index) * step)
}

export type Plot = ReturnType<typeof plotOf>

/** Where everything stands that is drawn over days, months or years. */
export function plotOf({ labels, series, amountText, axisText = amountText, ...form }: OverTime, size: Size) {
  // A single day has nothing to join by a line.
  const isBars = form.isBars || labels.length === 1
  const least = Math.min(0, ...series.map(({ values }) => Math.min(...values)))
  const most = Math.max(0, ...series.map(({ values }) => Math.max(...values)))
  const rows = roundSteps(least, most).map(value => ({ value, text: axisText(value) }))
  const widths = labels.map(textWidth)
  const [top, bottom] = [14, size.height - 21]
  // Room for the first and the last label and for the round ends of a line.
  const left = Math.max(13 + Math.max(...rows.map(({ text }) => textWidth(text))), isBars ? 0 : 2 + widths[0]! / 2)
  const right = size.width - (isBars ? 12 : 14 + widths.at(-1)! / 2)
  const apart = (right - left) / (isBars ? labels.length : labels.length - 1)
  const [first, last] = [rows[0]!.value, rows.at(-1)!.value]
  // Words that do not fit are left out evenly.
  const gap = labels.length > 12 ? 12 : 3
  const touch = (step: number) =>
    widths.some((width, index) => {
      const next = widths[index + step]
      return index % step === 0 && next !== undefined && (width + next) / 2 + gap > apart * step
    })
  let labelStep = 1
  while (touch(labelStep)) labelStep++
  return {
    isBars,
    rows,
    labelStep,
    top,
    bottom,
    left,
    right,
    /** How far one place is from the next. */
    apart,
    xOf: (index: number) => left + apart * (isBars ? index + 0.5 : index),
    yOf: (value: number) => bottom - ((value - first) / (last - first)) * (bottom - top),
    /** The place under the pointer. */
    indexAt(x: number) {
      const index = isBars ? Math.floor((x - left) / apart) : Math.round((x - left) / apart)
      return Math.max(0, Math.min(labels.length - 1, index))
    },
  }
}

/** The outline of bars that stand side by side, the one at `side` of `count`, for each value. */
export function barsOf({ apart, xOf, yOf }: Plot, values: readonly number[], side = 0, count = 1): string {
  const width = Math.min(24, (apart * 0.64) / (count + (count - 1) * 0.1))
  const left = (side - count / 2) * width * 1.1 + width * 0.05
  const base = yOf(0)
  return values
    .map((value, index) => {
      if (!value) return ''
      const y = yOf(value)
      const round = Math.max(0, Math.min(2, base - y))
      return `M${xOf(index) + left} ${base}V${y + round}q0 ${-round} ${round} ${-round}h${width - 2 * round}q${round} 0 ${round} ${round}V${base}z`
    })
    .join('')
}

/** How much of a ring is empty, from edge to edge. */
export const hole = 0.7

/** The outline of a slice, from one part of the whole turn to another. */
export function sliceOf(from: number, to: number, radius: number): string {
  const at = (part: number, distance: number) =>
    `${Math.sin(part * 2 * Math.PI) * distance} ${-Math.cos(part * 2 * Math.PI) * distance}`
  const inner = radius * hole
  const isLarge = to - from > 0.5 ? 1 : 0
  // An outline that ends where it began would be none.
  const end = Math.min(to, from + 0.99999)
  return `M${at(from, radius)}A${radius} ${radius} 0 ${isLarge} 1 ${at(end, radius)}L${at(end, inner)}A${inner} ${inner} 0 ${isLarge} 0 ${at(from, inner)}z`
}
