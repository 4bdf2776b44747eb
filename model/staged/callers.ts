import { Id, record } from 'model/platform/schema'
import { z } from 'zod'

/** Whom a number leads to, as far as the person who asks may see them. */
export const Caller = record({
  contacts: z.array(record({ _id: Id, contactname: z.string() })),
  companies: z.array(record({ _id: Id, companyname: z.string() })),
  /** Their open deals, the newest first. */
  leads: z.array(record({ _id: Id, leadname: z.string() })),
})
export type Caller = z.infer<typeof Caller>
