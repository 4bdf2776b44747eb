import { method, publication } from 'model/platform/contract'
import { Id, OptionalId, record, text } from 'model/platform/schema'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { WazzupContactRecord, WazzupMessageRecord } from './messages'

/** So many chats, and so many messages of one, come at a time. */
export const Message_History_Limit = 30
export const longestMessage = 10_000

/** A chat with whose number it is, as far as the person may know. */
export const ChatRow = WazzupContactRecord.extend({
  contacts: Caller.shape.contacts,
  companies: Caller.shape.companies,
})
export type ChatRow = z.infer<typeof ChatRow>

/** What somebody writes. With the same id it leaves once. */
export const ChatText = record({
  _id: Id,
  text: text({ max: longestMessage }),
  channel: text(),
  phone: text({ max: 50 }),
})

const done = z.literal(true)
const Limit = z.int().min(1).max(10_000)

export const whatsappMethods = {
  /** Gives the chat, with number and channel as it has them. */
  'wazzup.send': method([ChatText], WazzupContactRecord.pick({ _id: true, phone: true, channel: true })),
  'wazzup.read': method([Id], done),
}

export const whatsappPublications = {
  /** The newest first. */
  wazzupContacts: publication([Limit], { wpContacts: ChatRow }),
  /** The newest of a chat, and the chat itself. */
  wazzupMessages: publication([OptionalId, Limit], { wpMessages: WazzupMessageRecord, wpContacts: ChatRow }),
}
