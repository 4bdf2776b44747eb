import { anyText, dictionary, Id, record } from 'model/platform/schema'
import { z } from 'zod'
import { modules } from './rights'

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

const types = Object.values(modules)

/** All modules in their stored order: readers find an entry by its place. */
export const AccessRights = z
  .array(GroupAccessEntry)
  .length(types.length)
  .refine(access => types.every((type, place) => access[place]?.type === type), 'modules out of order')

/** The rights of the signed-in person's group, as the client needs them. */
export const UserAccessRecord = record({ _id: Id, access: AccessRights })
export type UserAccessRecord = z.infer<typeof UserAccessRecord>
