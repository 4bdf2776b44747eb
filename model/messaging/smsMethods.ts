import { done, method, publication } from 'model/platform/contract'
import { anyText, Id, list, ManyIds, OptionalId, openObject, record, text } from 'model/platform/schema'
import { searchValues } from 'model/record/searchValues'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { SmsRecord, SmsTemplateRecord } from './messages'
import { Receiving } from './messagingMethods'
import { SMS_ProviderNames } from './sms'

/** What its form says of a template; with its id, one that is sent twice is stored once. */
export const SmsTemplateEntry = SmsTemplateRecord.pick({ _id: true, name: true, text: true })

/** The text as it was typed, with its codes. */
export const SmsText = record({ _id: Id, text: text({ max: 1_000 }) })
export type SmsText = z.infer<typeof SmsText>

const Numbers = list(text({ max: 50 }))

/** Every mobile number behind these records, without those that somebody has taken out, and others that he typed. */
export const SmsReceivers = record({
  kind: Receiving,
  ids: ManyIds,
  removed: Numbers,
  typed: Numbers,
  /** The card where they were typed. */
  card: OptionalId,
})
export type SmsReceivers = z.infer<typeof SmsReceivers>

/** Every mobile number behind a thousand of the records that a search finds: the first ones, the next ones and on. */
export const FoundReceivers = record({
  kind: Receiving,
  search: openObject().nullish(),
  range: z.int().min(1).max(10_000),
})
export type FoundReceivers = z.infer<typeof FoundReceivers>

/** How many get a text, and how many SMS that takes with each receiver's names in it. */
export const SmsCost = record({ people: z.number(), count: z.number() })
export type SmsCost = z.infer<typeof SmsCost>

/** It lacks the number for whoever may not see it. */
export const SmsRow = SmsRecord.pick({ _id: true, text: true, result: true, createdAt: true }).extend({
  number: z.string().optional(),
})
export type SmsRow = z.infer<typeof SmsRow>

/** What the company signs in with. */
export const SmsAccount = record({
  provider: z.enum(SMS_ProviderNames.map(({ key }) => key)),
  login: text({ max: 200 }),
  // Blanks may belong to it.
  pass: z.string().min(1).max(500),
})
export type SmsAccount = z.infer<typeof SmsAccount>

/** So many stand on a page of the history. */
export const Sms_History_Limit = 30

/** What a search for SMS asks; empty fields ask nothing. */
export const SmsSearch = record({
  number: anyText(),
  text: anyText(),
  createdAt: searchValues.dates,
  /** Sent, failed. */
  smsStatus: z.enum(['1', '0', '']),
  /** Whose numbers are meant. */
  contact: OptionalId.nullable(),
  company: OptionalId.nullable(),
  /** Who sent it. */
  userId: OptionalId,
}).partial()
export type SmsSearch = z.infer<typeof SmsSearch>

/** It says whose number it is, as far as the person may know. */
export const SmsHistoryRow = SmsRecord.pick({
  _id: true,
  number: true,
  text: true,
  result: true,
  userId: true,
  createdAt: true,
}).extend(Caller.omit({ leads: true }).shape)
export type SmsHistoryRow = z.infer<typeof SmsHistoryRow>

export const smsMethods = {
  smsCost: method([SmsText.shape.text, z.union([SmsReceivers, FoundReceivers])], SmsCost),
  /** With the id of its text it leaves once for each number, however often it is sent. */
  sendSmsBulk: method([SmsText, SmsReceivers], done),
  /** The number is what the person has agreed to pay: no more SMS leave. */
  sendSmsBulkToAll: method([SmsText, FoundReceivers, z.number()], done),
  thisObjSmsCount: method([Receiving, Id], z.number()),
  saveSmsSettings: method([SmsAccount], done),
  deleteSMSSettings: method([], done),
  addSmsTemplate: method([SmsTemplateEntry], Id),
  editSmsTemplate: method([Id, SmsTemplateEntry.omit({ _id: true })], done),
  deleteSmsTemplate: method([Id], done),
}

export const smsPublications = {
  /** One more than a page has, where there are more. */
  smsHistory: publication([record({ searchQuery: SmsSearch, pageNum: z.int().min(1) })], { sms_base: SmsHistoryRow }),
  thisObjSms: publication([Receiving, Id, z.int().min(1).max(10_000)], { sms_base: SmsRow }),
  smsTemplates: publication([], { smsTemplates: SmsTemplateRecord }),
}
