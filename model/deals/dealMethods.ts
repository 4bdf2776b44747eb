import { publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { isNameOf, nameOnly, Typed } from 'model/record/pickers'
import { progress } from 'model/record/staged'
import { z } from 'zod'
import { DealRecord } from './deals'

/** Where a deal of a customer stands. */
export const DealLine = DealRecord.pick(progress).partial().extend({ _id: Id, leadname: z.string() })
export type DealLine = z.infer<typeof DealLine>

export const DealNameRow = DealRecord.pick({ ...nameOnly, leadname: true })
export type DealNameRow = z.infer<typeof DealNameRow>

export const dealMethods = { checkLeadIdandName: isNameOf }

export const dealPublications = {
  /** The deals that a typed text may mean, the likeliest first. */
  leadNamesOnly: publication([Typed], { lead_names: DealNameRow }),
}
