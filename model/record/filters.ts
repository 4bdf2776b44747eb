import {
  anyText,
  asTyped,
  GroupId,
  Id,
  list,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { z } from 'zod'

const FilteredKind = z.enum(['contact', 'company', 'lead', 'project'])

export const FilterCondition = record({
  _id: Id,
  mainType: FilteredKind,
  /** A record field, or the id of a custom field. */
  field: text(),
  condition: z.enum(['included', 'notIncluded']),
  queryValue: asTyped(z.union([anyText(), list(anyText())])),
  customField: z.boolean().optional(),
  customFieldType: optionalText(),
})
export type FilterCondition = z.infer<typeof FilterCondition>

/** A search of a list that can be used again. */
export const SavedFilter = record({
  _id: OwnId,
  name: text(),
  groupId: GroupId,
  /** Whoever saved it has it, whatever the group. */
  responsibleUser: OptionalId,
  type: FilteredKind,
  /** All of these must hold, and one of `anyConditions` at least. */
  allConditions: list(FilterCondition).default(() => []),
  anyConditions: list(FilterCondition).default(() => []),
})
export type SavedFilter = z.infer<typeof SavedFilter>
