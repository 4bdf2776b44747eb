/*
 * Describes the WhatsApp gateway account with its channels, and derives from the channel schema
 * the narrower view that one person gets, without the channel's list of users.
 */
import { Id, Ids, list, optionalText, record, text } from 'model/platform/schema'
import { z } from 'zod'

export const WazzupChannel = record({ _id: Id, from: text(), status: optionalText(), users: Ids })
export type WazzupChannel = z.infer<typeof WazzupChannel>

export const WazzupSettings = record({
  channels: list(WazzupChannel),
  apiKey: text(),
  endpoint: text(),
  webhookToken: text(),
})
export type WazzupSettings = z.infer<typeof WazzupSettings>

/**
 * The key is listed with the endpoint that it is used at; the webhook token has no such setting
 * beside it.
 */
export const wazzupSecrets = {
  'wazzupSettings.apiKey': ['wazzupSettings.endpoint'],
  'wazzupSettings.webhookToken': [],
}

/** The WhatsApp channels that a person may send from, and those whose chats he can only read. */
export const UserWazzupSettings = record({
  _id: Id,
  channels: z.array(
    WazzupChannel.pick({ _id: true, from: true, status: true }).extend({ isClosed: z.boolean().optional() }),
  ),
})
export type UserWazzupSettings = z.infer<typeof UserWazzupSettings>
