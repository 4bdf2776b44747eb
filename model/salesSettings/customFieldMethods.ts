import { done, method, publication } from 'model/platform/contract'
import { dictionary, Id, Ids, list, record } from 'model/platform/schema'
import {
  CustomFieldDefinition,
  CustomFieldOption,
  CustomFieldVisibility,
  customFieldKinds,
} from 'model/record/customFields'
import { UserGroupRecord } from 'model/record/dictionaries'
import { EntryName } from 'model/record/entryMethods'
import { z } from 'zod'

const Kind = z.enum(customFieldKinds)

export const mostOptions = 250

/** What a field may become; its input and what may be typed there stay. */
const CustomFieldChanges = record({
  name: EntryName,
  rowCount: CustomFieldDefinition.shape.rowCount,
  multi: CustomFieldDefinition.shape.multi,
  /** Options that are new or were changed. Those that a colleague has added meanwhile stay. */
  options: list(CustomFieldOption, { max: mostOptions }),
  removed: Ids,
})

export const customFieldMethods = {
  addCustomField: method([Kind, CustomFieldDefinition, CustomFieldVisibility], done),
  editCustomField: method([Kind, Id, CustomFieldChanges, CustomFieldVisibility], done),
  /** Deletes everything that was ever written into it, too. */
  delete_user_custom_field: method([Id, Kind], done),
}

/** Which of the company's own fields a group sees. */
export const FieldVisibility = UserGroupRecord.pick({ _id: true, name: true }).extend({
  fields: dictionary(z.boolean()),
})
export type FieldVisibility = z.infer<typeof FieldVisibility>

export const customFieldPublications = {
  fieldVisibility: publication([Kind], { field_visibility: FieldVisibility }),
}
