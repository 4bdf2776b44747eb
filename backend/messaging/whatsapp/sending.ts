import type { Channel } from 'backend/outgoing/outgoing'
import { ChatMessages } from 'backend/platform/correspondence'
import { CallError } from 'live/CallError'
import { keepStatus } from './chats'
import { chatGatewayOf } from './gateway'

/** `sendOut(me, chatChannel, [id])` in the transaction that stores the message as waiting. */
export const chatChannel: Channel<void> = {
  name: 'whatsapp',
  // What somebody writes in a row arrives in a row.
  atOnce: 1,
  async send(me, id) {
    const message = me.entries(ChatMessages).get(id)
    const settings = me.tenant.wazzupSettings
    if (!message || !settings) throw new CallError('No WhatsApp account is connected')
    await chatGatewayOf(settings).send(message, settings, me)
  },
  settle(me, id, { state }) {
    // Without an answer it goes on waiting: what has become of it comes through the web hook.
    if (state !== 'unknown') keepStatus(me, id, state === 'answered' ? 1 : 33)
  },
}
