import type { Gateway } from 'backend/outgoing/gateway'
import type { Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import type { WazzupMessageRecord } from 'model/messaging/messages'
import type { WazzupSettings } from 'model/messaging/whatsappSettings'
import { keepMessage, keepStatus } from './chats'

/** What becomes of a message later comes through its web hook. */
export type ChatGateway = Gateway<Pick<WazzupMessageRecord, '_id' | 'phone' | 'channel' | 'text'>, WazzupSettings, void>

/** In place of a WhatsApp service: each message is delivered and read in some seconds, and the customer answers. */
export const chatStandIn: ChatGateway = {
  async send({ _id, phone, channel }, _settings, me) {
    later(me, 2, () => keepStatus(me, _id, 2))
    later(me, 5, () => keepStatus(me, _id, 3))
    later(me, 8, () =>
      keepMessage(me, { _id: `answer${_id}`, phone, channel, text: 'Oldu, çox sağ olun!', status: 99 }),
    )
  },
}

const later = (me: Me, seconds: number, happen: () => void) =>
  setTimeout(() => {
    if (!me.backend.store.isClosed) onItsOwn(() => me.transaction(happen))
  }, seconds * 1_000).unref()
