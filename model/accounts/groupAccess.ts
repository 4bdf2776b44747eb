import { anyText, dictionary, Id, list, record } from 'model/platform/schema'
import { z } from 'zod'

/** 1 grants, 0 refuses. */
const Flags = dictionary(z.literal([0, 1]))

/** What a user group may do with one kind of record, and which of its fields it may see. */
export const GroupAccessEntry = record({
  _id: z.number().int(),
  type: anyText(),
  actions: Flags,
  fields: Flags.optional(),
})
export type GroupAccessEntry = z.infer<typeof GroupAccessEntry>

/** What is not among them is refused. */
export const AccessRights = list(GroupAccessEntry, { max: 200 })

/** The rights of the signed-in person's group, as the client needs them. */
export const UserAccessRecord = record({ _id: Id, access: AccessRights })
export type UserAccessRecord = z.infer<typeof UserAccessRecord>
