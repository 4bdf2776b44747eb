/*
 * Describes a store and infers its type from the same schema, so the two cannot drift apart. The
 * link to branches stands on their side: branchOf looks for the store in each branch's
 * `settings.stores`.
 */
import { ContactPerson } from 'model/organisation/organisation'
import { CreatedAt, GroupId, Ids, longest, OptionalId, OwnId, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'

export const StoreRecord = record({
  _id: OwnId,
  name: text(),
  code: optionalText(),
  phone: optionalText(),
  address: optionalText(),
  note: optionalText({ max: longest.note }),
  responsibleUser: OptionalId,
  groupId: GroupId,
  author: OptionalId,
  contactPerson: ContactPerson,
  settings: record({
    type: OptionalId,
    /** Not stored here: the branches name their stores. */
    branches: Ids.optional(),
    active: z.boolean().optional(),
  }),
  createdAt: CreatedAt,
})
export type StoreRecord = z.infer<typeof StoreRecord>
