import { emailChannel } from './messaging/email/sending'
import { smsChannel } from './messaging/sms/sending'
import { chatChannel } from './messaging/whatsapp/sending'
import type { Channel } from './outgoing/outgoing'

/** Every way for messages to leave the house, each from its own room. */
export const channels: Channel[] = [chatChannel, emailChannel, smsChannel]
