import { method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { z } from 'zod'
import { SmsTemplateRecord } from './messages'

/** What its form says of a template; with its id, one that is sent twice is stored once. */
export const SmsTemplateEntry = SmsTemplateRecord.pick({ _id: true, name: true, text: true })

export const smsMethods = {
  addSmsTemplate: method([SmsTemplateEntry], Id),
  editSmsTemplate: method([Id, SmsTemplateEntry.omit({ _id: true })], z.literal(true)),
  deleteSmsTemplate: method([Id], z.literal(true)),
}

export const smsPublications = {
  smsTemplates: publication([], { smsTemplates: SmsTemplateRecord }),
}
