import { notForForms, reachable } from 'model/contacts/contacts'
import {
  anyText,
  ChosenId,
  CreatedAt,
  GroupId,
  Ids,
  ManyIds,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { CustomFields } from 'model/record/customFields'
import { z } from 'zod'

/** A company that ours sells to; ours is in `tenant.ts`. */
export const CompanyRecord = record({
  _id: OwnId,
  companyname: text(),
  ...reachable,
  /** "none" for nobody. */
  responsibleUser: OptionalId,
  contactCategory: anyText().default(''),
  contactSource: anyText().default('none'),
  /** The tax number. */
  voen: optionalText(),
  contacts: ManyIds.default(() => []),
  tagIds: Ids.default(() => []),
  customFields: CustomFields,
  groupId: GroupId,
  /** Whether `groupId` is "none". */
  publicData: z.boolean().default(true),
  followers: Ids.default(() => []),
  author: OptionalId,
  createdAt: CreatedAt,
  importedAt: z.date().optional(),
})
export type CompanyRecord = z.infer<typeof CompanyRecord>

/** What the form for a new one has to fill in. */
export const NewCompanyRecord = CompanyRecord.omit(notForForms).extend({
  contactCategory: ChosenId,
  contactSource: ChosenId,
})
export type NewCompanyRecord = z.infer<typeof NewCompanyRecord>
