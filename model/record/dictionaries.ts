import { UserAccessRecord } from 'model/accounts/groupAccess'
import { languageCodes } from 'model/platform/reference'
import { CreatedAt, Id, Ids, list, missing, OptionalId, OwnId, record, text, translations } from 'model/platform/schema'
import { z } from 'zod'
import { longestTag } from './tags'

/** An entry of the company's own categories or sources. */
export const ValueRecord = record({ _id: OwnId, value: text() })
export type ValueRecord = z.infer<typeof ValueRecord>

export const TagRecord = record({ _id: Id, name: text({ max: longestTag }) })
export type TagRecord = z.infer<typeof TagRecord>

/** Why a deal or a project failed. */
export const FailReasonRecord = record({ _id: Id, name: text() })
export type FailReasonRecord = z.infer<typeof FailReasonRecord>

/** A manufacturer, a type of size or a type of store. */
export const NamedRecord = record({ _id: OwnId, name: text({ max: 50 }), createdAt: CreatedAt })
export type NamedRecord = z.infer<typeof NamedRecord>

/** Below, prices would turn negative. */
export const TaxRate = z.number().min(-100).max(1e6)
export const TaxRecord = NamedRecord.extend({ percent: z.number(), userId: OptionalId })
export type TaxRecord = z.infer<typeof TaxRecord>

export const ProductCategoryRecord = NamedRecord.extend({
  namei18n: translations({ max: 50 }).optional(),
  userId: OptionalId,
})
export type ProductCategoryRecord = z.infer<typeof ProductCategoryRecord>

const OptionTexts = translations({ max: 50 }).optional()

/** What the variants of a product differ in, such as a colour. Name and values must be there in the default language. */
export const ProductOptionRecord = record({
  _id: OwnId,
  name: record({ i18n: OptionTexts }),
  values: list(record({ _id: Id, i18n: OptionTexts })),
  defaultLanguage: z.enum(languageCodes).default('az'),
  userId: OptionalId,
  createdAt: CreatedAt,
}).superRefine(({ name, values, defaultLanguage }, { addIssue }) => {
  if (!name.i18n?.[defaultLanguage]) addIssue(missing('name', 'i18n', defaultLanguage))
  for (const [index, { i18n }] of values.entries())
    if (!i18n?.[defaultLanguage]) addIssue(missing('values', index, 'i18n', defaultLanguage))
})
export type ProductOptionRecord = z.infer<typeof ProductOptionRecord>

/** People with the same rights; records may be for one group only. */
export const UserGroupRecord = UserAccessRecord.extend({
  name: text(),
  /** Groups that were deleted in favour of this one: the journal goes on to name them. */
  standsFor: Ids.optional(),
})
export type UserGroupRecord = z.infer<typeof UserGroupRecord>
