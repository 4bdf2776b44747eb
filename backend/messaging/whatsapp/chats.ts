import { Chats } from 'backend/messaging/kinds'
import { ChatMessages } from 'backend/platform/correspondence'
import { chatWays, ownersNow, withCustomers } from 'backend/platform/customers'
import type { Me } from 'backend/platform/me'
import { WazzupContactRecord, WazzupMessageRecord } from 'model/messaging/messages'
import type { WazzupChannel } from 'model/messaging/whatsappSettings'
import { phoneKey } from 'model/platform/phones'
import { clean } from 'model/platform/schema'

const isOf =
  (me: Me) =>
  ({ users }: WazzupChannel) =>
    me.isRoot || users.includes(me.id)

/** The numbers that the person writes from, and whose chats he reads. */
export const ownChannels = (me: Me) => me.tenant.wazzupSettings?.channels.filter(isOf(me)) ?? []

/** Numbers that are disconnected: he still reads what was written. */
export const closedChannels = (me: Me) => me.tenant.closedWhatsapp?.filter(isOf(me)) ?? []

/** A number as the gateway has it: digits alone, the country's first. */
export function gatewayNumber(typed: string): string {
  const key = phoneKey(typed)
  return key.length === 9 ? `994${key}` : key
}

type Chat = Pick<WazzupContactRecord, 'phone' | 'channel'>

/** The chat with this number on this channel, in whatever spelling. */
export const chatWith = (me: Me, { phone, channel }: Chat) =>
  me.lookUp(Chats, 'phoneKey', phoneKey(phone)).find(chat => chat.channel === channel)

/** Stores a message and lifts its chat to the top; one that is told again is there already. */
export function keepMessage(
  me: Me,
  message: Partial<WazzupMessageRecord> & Chat & Pick<WazzupMessageRecord, 'status'>,
) {
  const known = chatWith(me, message)
  const { phone, channel } = known ?? { ...message, phone: gatewayNumber(message.phone) }
  const kept = clean(WazzupMessageRecord, { ...message, phone, channel })
  const messages = me.entries(ChatMessages)
  if (messages.get(kept._id)) return
  const unreadCount = (known?.unreadCount ?? 0) + (kept.status === 99 ? 1 : 0)
  const chat = clean(WazzupContactRecord, { phone, channel, ...known, unreadCount, updatedAt: kept.createdAt })
  const { database } = me.backend.store
  database.put(me.table(Chats), withCustomers(chatWays, chat, ownersNow(me)))
  database.put(messages, kept)
}

/** Waiting, sent, delivered, read: what was read does not become delivered again, however late the news of that comes. */
const steps = [0, 1, 2, 3]

/** What the gateway tells of a message of ours. */
export function keepStatus(me: Me, id: string, status: WazzupMessageRecord['status']) {
  const messages = me.entries(ChatMessages)
  const message = messages.get(id)
  if (!message || message.status === 99) return
  const isLate = steps.includes(status) && steps.indexOf(status) <= steps.indexOf(message.status)
  if (!isLate) me.backend.store.database.put(messages, { ...message, status })
}
