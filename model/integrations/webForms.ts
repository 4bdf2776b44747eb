import { PaymentLink } from 'model/deals/deals'
import { languageCodes } from 'model/platform/reference'
import {
  Amount,
  CreatedAt,
  GroupId,
  Ids,
  list,
  longest,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { z } from 'zod'

export const WebFormField = record({
  _id: OwnId,
  required: z.boolean().default(false),
  /** The record that the answer goes to. */
  type: z.enum(['contact', 'company', 'lead']),
  /** "name", "mobile", "formEmail", "note" or the id of a custom field. */
  content: text(),
  /** The label. */
  value: text(),
  /** A field of the company's own has it. */
  customType: optionalText(),
})
export type WebFormField = z.infer<typeof WebFormField>

/** A form on the company's web site; each answer becomes a contact or company, and a deal. */
export const WebFormRecord = record({
  _id: OwnId,
  name: text(),
  /** Who looks after the new records. */
  respon: OptionalId,
  pipe: OptionalId,
  line: OptionalId,
  /** Stands before the names of new deals. */
  prefix: optionalText(),
  language: z.enum(languageCodes).default('az'),
  source: OptionalId,
  currency: OptionalId,
  /** When the new deals should end. */
  lead_date: z.date().nullable().default(null),
  lead_budget: Amount.min(0).default(0),
  /** Who is told of each answer, besides those whom the new deal concerns. */
  notifyUser: OptionalId,
  groupId: GroupId,
  contactCategory: OptionalId,
  companyCategory: OptionalId,
  inMessage: optionalText({ max: longest.note }),
  sMessage: optionalText({ max: longest.note }),
  tagIds: Ids.default(() => []),
  fields: list(WebFormField).min(1),
  paymentLink: PaymentLink.omit({ paymentId: true, link: true }).optional(),
  /** Whether visitors may answer. */
  active: z.boolean().default(true),
  /** How often it was shown. */
  seenBy: z.int().min(0).default(0),
  /** Its deals count from here on. */
  countedFrom: z.date().optional(),
  author: OptionalId,
  createdAt: CreatedAt,
  updatedAt: z.date().optional(),
})
export type WebFormRecord = z.infer<typeof WebFormRecord>

/** What is wrong with questions, by their ids: it says nothing, or an earlier one asks for the same. */
export function questionProblems(fields: readonly Pick<WebFormField, '_id' | 'type' | 'content' | 'value'>[]) {
  const asked = new Set<string>()
  const problems = new Map<string, 'empty' | 'askedTwice'>()
  for (const { _id, type, content, value } of fields) {
    const about = `${type} ${content}`
    if (!value.trim()) problems.set(_id, 'empty')
    else if (asked.has(about)) problems.set(_id, 'askedTwice')
    asked.add(about)
  }
  return problems
}
