import { EmailSentStatus } from 'model/platform/codes'
import {
  anyText,
  CreatedAt,
  email,
  Id,
  Ids,
  list,
  longest,
  ManyIds,
  OptionalId,
  OwnId,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { Customers } from 'model/staged/callers'
import { z } from 'zod'
import { SmsResult } from './sms'

/** Somebody has deleted it: nothing is left but what statistics count of days gone by. */
const IsRemoved = z.literal(true).optional()

export const SentEmailRecord = record({
  _id: OwnId,
  /** Who wrote it. */
  userId: Id,
  /** Whose mailbox it left: the writer's own, unless this is the company's id. */
  mailbox: OptionalId,
  receiverIds: ManyIds.optional(),
  /** Contact, company, other, deal, project. */
  receiverType: z.literal([0, 1, 2, 3, 4]),
  emailTo: list(email(), { max: 5_000 }).min(1),
  customers: Customers.optional(),
  emailFrom: email(),
  subject: optionalText({ max: 255 }),
  text: optionalText({ max: longest.email }),
  html: optionalText({ max: longest.email }),
  sent: z.literal(Object.values(EmailSentStatus)).default(EmailSentStatus.Sending),
  sentDate: z.date().optional(),
  resendCount: z.number().default(0),
  /** The mail server's name for it. */
  emailId: optionalText(),
  /** The emails before it, by such names; it answers the last one. */
  references: z.array(z.string()).optional(),
  fileAttachments: Ids.optional(),
  errorLog: optionalText(),
  errorLogs: z.array(z.string()).optional(),
  bulk: z.boolean().default(false),
  companyId: OptionalId,
  isRemoved: IsRemoved,
  createdAt: CreatedAt,
})
export type SentEmailRecord = z.infer<typeof SentEmailRecord>

/** Some senders only say what they are called. */
const Address = record({ address: z.string().default(''), name: optionalText() })

/** A message as a mailbox held it: whoever wrote it kept to no rule of ours. */
export const ReceivedEmailRecord = record({
  _id: OwnId,
  /** Whose mailbox it is; the company's own id for the company's. */
  userId: Id,
  /** The mailbox that it came from. */
  syncedAddress: text(),
  uid: optionalText(),
  /** Where it lies there by now, if another program has moved it away and back: the id that it would come in with. */
  place: OptionalId,
  messageId: text(),
  references: z.array(z.string()).optional(),
  inReplyTo: z.array(z.string()).optional(),
  flags: z.array(z.string()).optional(),
  to: z.array(Address),
  from: z.array(Address),
  /** Who wants the answer, where it is not the sender: a shop writes for its customers. */
  replyTo: z.array(Address).optional(),
  customers: Customers.optional(),
  subject: optionalText(),
  text: optionalText({ max: longest.email }),
  html: optionalText({ max: longest.email }),
  date: z.date().optional(),
  receivedDate: z.date().optional(),
  fileAttachments: Ids.optional(),
  /** The names of files that were left out. */
  errorLogs: z.array(z.string()).optional(),
  /** Its end, as it is too long, or all that it says, as that opens somebody's account. */
  lacks: z.enum(['end', 'account']).optional(),
  read: z.boolean().default(false),
  isRemoved: IsRemoved,
  createdAt: CreatedAt,
})
export type ReceivedEmailRecord = z.infer<typeof ReceivedEmailRecord>

export const EmailTemplateRecord = record({
  _id: OwnId,
  name: text(),
  html: text({ max: longest.email }),
  createdAt: CreatedAt,
})
export type EmailTemplateRecord = z.infer<typeof EmailTemplateRecord>

export const SmsRecord = record({
  _id: OwnId,
  userId: Id,
  number: text(),
  customers: Customers.optional(),
  text: text({ max: longest.note }),
  /** The record that it was sent from. */
  obj_id: OptionalId,
  receiverKind: z.enum(['contact', 'company', 'lead', 'project']).optional(),
  /** Missing while it is on its way. */
  result: SmsResult.optional(),
  createdAt: CreatedAt,
})
export type SmsRecord = z.infer<typeof SmsRecord>

export const SmsTemplateRecord = record({
  _id: OwnId,
  name: text({ max: 50 }),
  text: text({ max: 320 }),
  userId: OptionalId,
  createdAt: CreatedAt,
})
export type SmsTemplateRecord = z.infer<typeof SmsTemplateRecord>

/** One customer's WhatsApp number on one channel. */
const chat = { phone: text(), channel: Id }

export const WazzupContactRecord = record({
  _id: OwnId,
  ...chat,
  /** Those that the last message had. */
  customers: Customers.optional(),
  unreadCount: z.number().default(0),
  updatedAt: z.date(),
})
export type WazzupContactRecord = z.infer<typeof WazzupContactRecord>

export const WazzupMessageRecord = record({
  _id: OwnId,
  ...chat,
  text: anyText({ max: longest.note }),
  /** Waiting, sent, delivered, read, not deliverable, failed, and 99 for one from the customer. */
  status: z.literal([0, 1, 2, 3, 13, 33, 99]),
  createdAt: CreatedAt,
})
export type WazzupMessageRecord = z.infer<typeof WazzupMessageRecord>
