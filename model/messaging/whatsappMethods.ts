import { done, method, publication } from 'model/platform/contract'
import { Id, list, OptionalId, optionalText, record, text } from 'model/platform/schema'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { WazzupContactRecord, WazzupMessageRecord } from './messages'
import { WazzupChannel, WazzupSettings } from './whatsappSettings'

/** So many chats, and so many messages of one, come at a time. */
export const Message_History_Limit = 30
export const longestMessage = 10_000

const Chat = WazzupContactRecord.omit({ customers: true })
export type Chat = z.infer<typeof Chat>

/** It says with whom it is, as far as the person may know. */
export const ChatRow = Chat.extend(Caller.omit({ leads: true }).shape)
export type ChatRow = z.infer<typeof ChatRow>

/** As long as a stand-in answers in place of the WhatsApp service, its settings say so. */
export const isWhatsappSimulated: boolean = true

/** What somebody writes. With the same id it leaves once. */
export const ChatText = record({
  _id: Id,
  text: text({ max: longestMessage }),
  channel: text(),
  phone: text({ max: 50 }),
})

type ChannelNumber = Pick<WazzupChannel, '_id' | 'from'>

/** Whether another row has the number already. */
export const isDouble = (rows: readonly ChannelNumber[], { _id, from }: ChannelNumber) =>
  !!from && rows.some(other => other._id !== _id && other.from === from)

/** The company's account at the gateway as its form has it: an empty key keeps the stored one. */
export const WhatsappAccount = WazzupSettings.extend({
  apiKey: optionalText({ max: 500 }),
  channels: list(WazzupChannel.omit({ status: true }))
    .min(1)
    .refine(rows => !rows.some(row => isDouble(rows, row))),
})
export type WhatsappAccount = z.infer<typeof WhatsappAccount>

const Limit = z.int().min(1).max(10_000)

export const whatsappMethods = {
  /** Gives the chat, with number and channel as it has them. */
  'wazzup.send': method([ChatText], WazzupContactRecord.pick({ _id: true, phone: true, channel: true })),
  'wazzup.read': method([Id], done),
  'save.wazzupSettings': method([WhatsappAccount], done),
  'delete.wazzupSettings': method([], done),
}

export const whatsappPublications = {
  /** The newest comes first. */
  wazzupContacts: publication([Limit], { wpContacts: ChatRow }),
  /** The newest of a chat, and the chat itself. */
  wazzupMessages: publication([OptionalId, Limit], { wpMessages: WazzupMessageRecord, wpContacts: ChatRow }),
  /** The chats with a customer, each with its last message. */
  wazzupContactsByNumber: publication([z.enum(['contact', 'company']), Id], {
    wpContacts: Chat,
    wpMessages: WazzupMessageRecord,
  }),
  /** Root gets it, without the key. */
  whatsappAccount: publication([], { whatsapp_account: WhatsappAccount.extend({ _id: Id }) }),
}
