import { type RefObject, useLayoutEffect, useState } from 'react'
import styles from './ListTable.module.css'

/** In pixels, by column key. */
export type Widths = Record<string, number>

const sumOf = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width, 0)

export const drawnWidths = ({ tHead }: HTMLTableElement): Widths =>
  Object.fromEntries([...tHead!.rows[0]!.cells].map(cell => [cell.dataset.field, cell.offsetWidth]))

/** No single long name takes all the room. */
const widest = 400

/**
 * How wide each column has to be for all that stood in it since the list was opened: none becomes narrower when
 * somebody turns the page.
 */
export function useUncutWidths(table: RefObject<HTMLTableElement | null>, ...drawn: unknown[]): Widths {
  const [widths, setWidths] = useState<Widths>({})
  useLayoutEffect(() => {
    const element = table.current!
    const area = element.parentElement!
    const { scrollLeft } = area
    element.classList.add(styles.uncut!)
    const wanted = Object.entries(drawnWidths(element))
    element.classList.remove(styles.uncut!)
    area.scrollLeft = scrollLeft
    setWidths(known => {
      const wider = wanted.filter(([key, width]) => width > (known[key] ?? 0))
      return wider.length > 0 ? { ...known, ...Object.fromEntries(wider) } : known
    })
  }, drawn)
  return widths
}

/** What the columns leave over of the table's width goes to those that are cut: what they lack, or a part of it. */
export function shareRest(columns: readonly { key: string; width: number }[], uncut: Widths): (number | string)[] {
  const lacks = columns.map(({ key, width }) => Math.max(0, Math.min(widest, uncut[key] ?? 0) - width))
  const lacking = sumOf(lacks)
  const rest = `clamp(0px, 100cqi - ${sumOf(columns.map(({ width }) => width))}px, ${lacking}px)`
  return columns.map(({ width }, place) => {
    const lack = lacks[place]!
    return lack > 0 ? `calc(${width}px + ${lack / lacking} * ${rest})` : width
  })
}
