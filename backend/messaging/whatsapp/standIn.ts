import type { Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { keepMessage, keepStatus } from './chats'
import type { ChatGateway } from './gateway'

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
