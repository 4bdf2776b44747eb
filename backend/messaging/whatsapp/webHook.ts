/*
 * Takes the news that the gateway posts. The envelope is parsed first and then each message by
 * itself; the readable ones are stored in one transaction, in the order they came. Texts of
 * customers go to `keepMessage`, and states of our own messages to `keepStatus`.
 */
import { CompanyMe } from 'backend/platform/me'
import type { WebHook } from 'backend/platform/webHooks'
import { WazzupMessageRecord } from 'model/messaging/messages'
import { endpointsAt } from 'model/platform/endpoints'
import { cleanNumber } from 'model/platform/phones'
import { list, record } from 'model/platform/schema'
import { z } from 'zod'
import { keepMessage, keepStatus } from './chats'

const { _id, phone, channel, text } = WazzupMessageRecord.shape

const News = record({ messages: list(z.unknown(), { max: 5_000 }) })
/**
 * Only the first shape has a `phone`, and `take` tells the two apart by that.
 */
const Message = z.union([
  record({ _id: _id.unwrap(), status: z.literal(99), phone: phone.refine(cleanNumber), channel, text }),
  record({ _id: _id.unwrap(), status: z.literal([1, 2, 3, 13, 33]) }),
])

/** What customers write, and what becomes of our messages. */
export const chatNews: WebHook = {
  address: endpointsAt('').WebAPIWebHooks.Wazzup,
  token: 'wazzupSettings.webhookToken',
  take(backend, tenant, sent) {
    // One that we cannot read takes no other with it: the gateway would not tell them again.
    const news = News.safeParse(sent).data?.messages.map(message => Message.safeParse(message).data)
    // An unreadable envelope gives an empty list too. One readable message out of two is enough to
    // go on; none gives 400.
    const messages = news?.filter(message => !!message) ?? []
    if (messages.length === 0) throw Object.assign(new Error('This is no news of a chat'), { statusCode: 400 })
    const me = new CompanyMe(backend, tenant)
    me.transaction(() => {
      for (const message of messages)
        if ('phone' in message) keepMessage(me, message)
        else keepStatus(me, message._id, message.status)
    })
  },
}
