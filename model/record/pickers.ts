import { method } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { z } from 'zod'

/** What somebody looks for, as he types it. */
export const Typed = z.string().max(500)

/** What a picker shows of a record; fields that the person may not see are missing. */
export const nameOnly = { _id: true, groupId: true } as const
export const withReach = { ...nameOnly, phones: true, emails: true } as const

/** Whether a visible record has this id and this name; a changed or emptied text gives up the choice. */
export const isNameOf = method([Id, Typed], z.boolean())
