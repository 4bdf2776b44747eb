import {
  Amount,
  CreatedAt,
  GroupId,
  Id,
  Ids,
  list,
  longest,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { CustomFields } from 'model/record/customFields'
import { z } from 'zod'
import { StagePeriod } from './pipelines'

const AllLanguages = record({ az: text(), en: text(), ru: text() })

/** What a customer pays through a link, in manat. */
export const PaymentLink = record({
  /** The record that it is paid for. */
  paymentId: OptionalId,
  name: AllLanguages,
  description: AllLanguages,
  amount: Amount.min(0),
  /** Where he pays; only the back-end writes it. */
  link: optionalText({ max: longest.link }),
})
export type PaymentLink = z.infer<typeof PaymentLink>

export const DealRecord = record({
  _id: OwnId,
  leadname: text(),
  /** One contact, despite its name. */
  contacts: OptionalId,
  company: OptionalId,
  budget: Amount.default(0),
  currency: OptionalId,
  pipe: Id,
  line: Id,
  lineDates: list(StagePeriod),
  /** The place of its card in the stage, 1 at the top. */
  index: z.number().optional(),
  /** Open, won or failed. */
  status: z.boolean().nullable().default(null),
  /** When it was won or failed. */
  endDay: z.date().optional(),
  /** When it had been won before somebody reopened it: the next win is proposed for that day. */
  formerEndDay: z.date().optional(),
  fail_reason: OptionalId,
  fail_desc: optionalText({ max: longest.note }),
  /** When it should end. */
  date: z.date().nullable().default(null),
  /** How probable it is, in percent. */
  lead_perc: z.number().min(0).max(100).optional(),
  contactSource: OptionalId,
  responsibleUser: OptionalId,
  followers: Ids.default(() => []),
  groupId: GroupId,
  /** Whether `groupId` is "none". */
  publicData: z.boolean().default(true),
  tagIds: Ids.default(() => []),
  /** The customer's tax number. */
  voen: optionalText(),
  customFields: CustomFields,
  paymentLink: PaymentLink.optional(),
  /** The form on a web site that it came from; stays when that is gone. Only the back-end writes it. */
  webform: OptionalId,
  /** The project that was made from it. */
  project_id: OptionalId,
  project_name: optionalText(),
  author: OptionalId,
  createdAt: CreatedAt,
})
export type DealRecord = z.infer<typeof DealRecord>
