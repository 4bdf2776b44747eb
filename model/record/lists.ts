import { sharedArgs } from 'model/platform/contract'
import { dictionary, GroupId, Id, list, OptionalId } from 'model/platform/schema'
import { z } from 'zod'
import { searchOf } from './criteria'
import type { RecordKind } from './recordKinds'

const longestPage = 100

/** What the publication of a list is asked with: rows a page, how many come before it, the sort and the search. */
export const pageArgs = <Kind extends RecordKind>(kind: Kind) =>
  sharedArgs(
    z.number().int().min(1).max(longestPage),
    z.number().int().min(0),
    SortOrder.nullish(),
    searchOf(kind).optional(),
  )

/** A sort key of the list's columns with its direction; others sort nothing. */
export const SortOrder = dictionary(z.literal([1, -1]))

/** What rows of all lists show in place of the ids that the record holds. What the person may not see is missing. */
export const rowNames = {
  responsibleUser: z.string().optional(),
  responsibleUserId: OptionalId,
  author: z.string().optional(),
  /** A group's name, or "none" for everybody. */
  groupId: GroupId.optional(),
  /** The names of the tags. */
  tagIds: z.array(z.string()).optional(),
  contactSource: z.string().optional(),
  /** What the company's own fields hold, as text, by the field's id. */
  custom: z.record(z.string(), z.string()).optional(),
}

export const Selected = list(Id, { max: longestPage })
