import { startOfDay } from 'model/platform/dates'
import { clean } from 'model/platform/schema'
import type { z } from 'zod'

/** Chance that falls the same way at every founding: each name has a luck of its own. */
export function chanceOf(name: string) {
  let state = [...name].reduce((sum, letter) => Math.imul(sum ^ letter.charCodeAt(0), 0x01000193), 0x811c9dc5)

  /** A number from 0 to below 1 (mulberry32). */
  function next() {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  const oneOf = <Entry>(list: readonly Entry[]) => list[Math.floor(next() * list.length)] as Entry
  return {
    between,
    oneOf,
    /** True in so many of a hundred cases. */
    happens: (percent: number) => next() * 100 < percent,
    /** Up to so many different entries, in the order of the list. */
    some<Entry>(list: readonly Entry[], most: number) {
      const chosen = new Set(Array.from({ length: between(0, most) }, () => oneOf(list)))
      return list.filter(entry => chosen.has(entry))
    },
    /** A moment between two others, in working hours where these hold any. */
    moment(from: Date, to: Date) {
      const any = from.getTime() + next() * (to.getTime() - from.getTime())
      const atWork = startOfDay(any).getTime() + (between(9, 18) * 60 + oneOf([0, 5, 10, 20, 30, 45])) * minute
      return new Date(atWork >= from.getTime() && atWork <= to.getTime() ? atWork : any)
    },
  }
}
export type Chance = ReturnType<typeof chanceOf>

const minute = 60_000

/** So many days after today, or before it, by the company's clock. */
export const day = (days: number, hours = 0, minutes = 0) =>
  new Date(startOfDay(Date.now()).getTime() + ((days * 24 + hours) * 60 + minutes) * minute)

/** The record that a form would have saved. */
export const saved = <Schema extends z.ZodObject>(schema: Schema, form: z.input<Schema>) => clean(schema, form)

export const numbered = <Entry>(count: number, make: (index: number) => Entry) =>
  Array.from({ length: count }, (_, index) => make(index))

/** One entry after the other, then from the start again: what stands side by side differs. */
export function inTurn<Entry>(list: readonly Entry[]) {
  let index = 0
  return () => list[index++ % list.length] as Entry
}
