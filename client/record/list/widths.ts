import { type RefObject, useLayoutEffect, useState } from 'react'
import styles from './ListTable.module.css'

/** In pixels, by column key. */
export type Widths = Record<string, number>

const sumOf = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width, 0)

export const drawnWidths = ({ tHead }: HTMLTableElement): Widths =>
  Object.fromEntries([...tHead!.rows[0]!.cells].map(cell => [cell.dataset.field, cell.offsetWidth]))

/** Whether the columns leave nothing over of the width that there is. */
export function useIsFull(table: RefObject<HTMLTableElement | null>, columns: readonly { width: number }[]): boolean {
  const [isFull, setFull] = useState(false)
  const least = sumOf(columns.map(({ width }) => width))
  useLayoutEffect(() => {
    const area = table.current!.parentElement!
    const compare = () => setFull(area.clientWidth <= least)
    const observer = new ResizeObserver(compare)
    observer.observe(area)
    compare()
    return () => observer.disconnect()
  }, [least])
  return isFull
}

/** No single long name takes all the room. */
const widest = 400

/**
 * How wide each column has to be for all that stood in it since the list was opened: none becomes narrower when
 * somebody turns the page. It is not measured where there is no room to share.
 */
export function useUncutWidths(
  table: RefObject<HTMLTableElement | null>,
  isFull: boolean,
  ...drawn: unknown[]
): Widths {
  const [widths, setWidths] = useState<Widths>({})
  useLayoutEffect(() => {
    if (isFull) return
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
  }, [isFull, ...drawn])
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
