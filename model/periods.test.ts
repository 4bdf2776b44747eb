/*
 * Collects the date interval from the arguments of the publications and checks that parsing it
 * moves the end to the last millisecond of its day in Baku. A publication that gains a
 * dateInterval is tested without being listed here.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { publications } from './api'
import type { Publication } from './platform/contract'

/** The periods that a publication is asked for. */
function periodsIn(schema: z.core.$ZodType): z.ZodType[] {
  const { def } = (schema as z.core.$ZodTypes)._zod
  if (def.type === 'tuple') return def.items.flatMap(periodsIn)
  if (def.type === 'union') return def.options.flatMap(periodsIn)
  // An object is searched for its own dateInterval, no deeper.
  if (def.type === 'object') return 'dateInterval' in def.shape ? [def.shape.dateInterval as z.ZodType] : []
  return 'innerType' in def ? periodsIn(def.innerType) : []
}

const asked = Object.entries<Publication>(publications).flatMap(([name, { args }]) =>
  periodsIn(args).map(period => [name, period] as const),
)

test.each(asked)('%s counts the last day to its end, also where it is named by its midnight', (_, period) => {
  const midnight = new Date('2026-12-24T00:00+04:00')
  expect(period.parse({ start: midnight, end: midnight })).toEqual({
    start: midnight,
    end: new Date('2026-12-24T23:59:59.999+04:00'),
  })
})
