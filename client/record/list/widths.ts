import { onResize } from 'client/ui/onResize'
import { type RefObject, useLayoutEffect, useState } from 'react'
import styles from './ListTable.module.css'

/** In pixels, by column key. */
export type Widths = Record<string, number>

export const totalWidth = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width, 0)

export const drawnWidths = ({ tHead }: HTMLTableElement): Widths =>
  Object.fromEntries(
    [...tHead!.rows[0]!.cells].map(cell => [cell.dataset.field, Math.ceil(cell.getBoundingClientRect().width)]),
  )

/**
 * How wide the area is in which the table scrolls, and how wide each column has to be for all that stood in it since the
 * list was opened: none becomes narrower when somebody turns the page.
 */
export function useMeasures(table: RefObject<HTMLTableElement | null>, isAside: boolean, ...drawn: unknown[]) {
  const [room, setRoom] = useState(0)
  const [uncut, setUncut] = useState<Widths>({})
  useLayoutEffect(() => {
    const element = table.current!
    const area = element.parentElement!
    // Each question for a size or a place lays out the whole table: there is one, while it stands uncut.
    const scrolled = isAside && area.scrollLeft
    element.classList.add(styles.uncut!)
    setRoom(area.clientWidth)
    const wanted = Object.entries(drawnWidths(element))
    element.classList.remove(styles.uncut!)
    if (scrolled) area.scrollLeft = scrolled
    setUncut(known => {
      const wider = wanted.filter(([key, width]) => width > (known[key] ?? 0))
      return wider.length > 0 ? { ...known, ...Object.fromEntries(wider) } : known
    })
  }, drawn)
  useLayoutEffect(() => {
    const area = table.current!.parentElement!
    return onResize(area, () => setRoom(area.clientWidth))
  }, [])
  return { room, uncut }
}

interface Column {
  key: string
  /** Its usual width. */
  width: number
  /** Keeps that width in any case. */
  head?: unknown
}

/** No single long text takes all the room. */
const widest = 400
/** Their months are written out, and the time stands at the end. */
const moments = ['createdAt', 'callDate']
/** What is left of a long text where room is short; a date or a number stays whole. */
function least({ key }: Column): number {
  if (moments.includes(key)) return widest
  return key === 'emails' || key === 'tagIds' ? 110 : 164
}

/**
 * Each column as wide as what stands in it. Where that is too much the longest texts give way; where there is room left
 * over, it goes to those that are cut or narrower than usual.
 */
export function fittingWidths(columns: readonly Column[], uncut: Widths, room: number): number[] {
  const wanted = columns.map(({ key, width, head }) => (head ? width : (uncut[key] ?? width)))
  const cut = (most: number) => wanted.map((width, index) => Math.min(width, Math.max(most, least(columns[index]!))))
  let most = 280
  while (most > 110 && totalWidth(cut(most)) > room) most -= 2
  // Too much even so: it scrolls, and may as well be read with ease.
  const widths = cut(totalWidth(cut(most)) > room ? 220 : most)

  const lacks = widths.map((width, index) =>
    Math.max(0, Math.max(columns[index]!.width, Math.min(widest, wanted[index]!)) - width),
  )
  const part = Math.min(1, Math.max(0, room - totalWidth(widths)) / (totalWidth(lacks) || 1))
  return widths.map((width, index) => Math.floor(width + lacks[index]! * part))
}
