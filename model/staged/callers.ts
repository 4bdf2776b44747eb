import { Id, OptionalId, record } from 'model/platform/schema'
import { z } from 'zod'

/** Whom a number leads to, as far as the person who asks may see them. */
export const Caller = record({
  contacts: z.array(record({ _id: Id, contactname: z.string() })),
  companies: z.array(record({ _id: Id, companyname: z.string() })),
  /** Their open deals, the newest first. */
  leads: z.array(record({ _id: Id, leadname: z.string() })),
  /** It is a customer's whom the person does not get to see by it: he learns that much, never whose it is. */
  isKnown: z.boolean().optional(),
})
export type Caller = z.infer<typeof Caller>

/** Whom a call or a message was with. It stays with him, whoever has his number or address later. */
const Customer = record({
  /** A contact, or a company whose own number or address it was. */
  _id: Id,
  /** Number or address, as they are compared. */
  at: z.string(),
  /** Where the contact worked. */
  company: OptionalId,
})
export type Customer = z.infer<typeof Customer>
export const Customers = z.array(Customer)
