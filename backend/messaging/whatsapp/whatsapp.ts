/*
 * Answers the WhatsApp calls and fills the chat feeds. Reading goes through `isOwn`, which takes
 * connected and closed numbers alike, while sending asks for a connected one: a closed number can
 * be read but not written from. A sent message is stored as waiting and then queued by its id.
 */
import { Chats } from 'backend/messaging/kinds'
import { sendOut } from 'backend/outgoing/outgoing'
import { answers, feeds } from 'backend/platform/answers'
import { ChatMessages, chatKey } from 'backend/platform/correspondence'
import { forbidden, type Me } from 'backend/platform/me'
import { callerOf, reachOf } from 'backend/staged/reach'
import { CallError } from 'live/CallError'
import type { WazzupContactRecord } from 'model/messaging/messages'
import { type Chat, type ChatRow, whatsappMethods, whatsappPublications } from 'model/messaging/whatsappMethods'
import { isPhoneNumber } from 'model/platform/phones'
import type { OwnerKind } from 'model/record/recordKinds'
import { deleteAccount, saveAccount, shownAccount } from './account'
import { chatWith, closedChannels, gatewayNumber, keepMessage, ownChannels } from './chats'
import { chatChannel } from './sending'

/** Whether the chat runs, or ran, over one of the person's numbers. */
function isOwn(me: Me) {
  // The set is built once here, and the returned test can then run over many chats.
  const own = new Set([...ownChannels(me), ...closedChannels(me)].map(({ from }) => from))
  return ({ channel }: Pick<WazzupContactRecord, 'channel'>) => own.has(channel)
}

/**
 * An unknown id and a foreign chat both give undefined, so callers cannot tell one from the other.
 */
function ownChat(me: Me, id = ''): WazzupContactRecord | undefined {
  const chat = me.get(Chats, id)
  return chat && isOwn(me)(chat) ? chat : undefined
}

function rowOf(me: Me, { customers, ...chat }: WazzupContactRecord): ChatRow {
  const { leads: _, ...caller } = callerOf(me, chat.phone, customers)
  return { ...chat, ...caller }
}

/** With the customer behind a record, or with a number of his that was nobody's; the newest first. */
export function chatsOf(me: Me, kind: OwnerKind, id: string): Chat[] {
  // A chat that already has a customer is found by him alone. If Leyla's old number passes to
  // Murad, her chat does not show under him until he writes.
  const sides = reachOf(me, kind, [id]).flatMap(({ byPhone }) => byPhone)
  const ofNobody = sides
    .flatMap(({ keys }) => keys)
    .flatMap(key => me.lookUp(Chats, 'phoneKey', key))
    .filter(({ customers = [] }) => customers.length === 0)
  // Contact and company may share a number.
  const customers = sides.flatMap(({ ids }) => ids)
  return [...new Set([...customers.flatMap(customer => me.lookUp(Chats, 'customer', customer)), ...ofNobody])]
    .filter(isOwn(me))
    .sort((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime())
    .map(({ customers: _, ...chat }) => chat)
}

export const whatsappAnswers = answers(whatsappMethods, {
  'wazzup.send'(me, { _id, text, channel, phone }) {
    // `every` is true for an empty list, so whoever has no number is refused as well.
    if (ownChannels(me).every(({ from }) => from !== channel)) throw forbidden()
    if (!isPhoneNumber(`+${gatewayNumber(phone)}`)) throw new CallError('sms.wrong_number')
    // The same form may go to another number when its answer was lost.
    const id = `${_id} ${chatKey({ channel, phone })}`
    // The message is stored before it is queued, since the channel looks it up by this id. A
    // repeated form skips both steps.
    if (!me.entries(ChatMessages).get(id)) {
      keepMessage(me, { _id: id, text, channel, phone, status: 0 })
      sendOut(me, chatChannel, [id])
    }
    // The chat is there in either case: `keepMessage` stores it together with the message.
    // `customers` is taken out so that the sender does not learn whose number it is.
    const { customers: _, ...chat } = chatWith(me, { phone, channel })!
    return chat
  },
  'wazzup.read'(me, id) {
    const chat = ownChat(me, id)
    // Without a chat of his own the caller gets true, and nothing changes.
    return !chat || me.change(Chats, id, { unreadCount: 0 })
  },
  'save.wazzupSettings': saveAccount,
  'delete.wazzupSettings': deleteAccount,
})

export const whatsappFeeds = feeds(whatsappPublications, {
  wazzupContacts: (me, limit) => ({
    wpContacts: me.page(Chats, { sort: { updatedAt: -1 }, only: isOwn(me) }, 0, limit).map(chat => rowOf(me, chat)),
  }),
  wazzupMessages(me, id, limit) {
    const chat = ownChat(me, id)
    if (!chat) return { wpMessages: [], wpContacts: [] }
    return {
      wpMessages: me.entries(ChatMessages).newest({ key: chatKey(chat) }, 0, limit),
      wpContacts: [rowOf(me, chat)],
    }
  },
  // Each chat comes with its newest message only.
  wazzupContactsByNumber(me, kind, id) {
    const chats = chatsOf(me, kind, id)
    return {
      wpContacts: chats,
      wpMessages: chats.flatMap(chat => me.entries(ChatMessages).newest({ key: chatKey(chat) }, 0, 1)),
    }
  },
  whatsappAccount: me => ({ whatsapp_account: shownAccount(me) }),
})
