import type { Gateway } from 'backend/outgoing/gateway'
import type { WazzupMessageRecord } from 'model/messaging/messages'
import type { WazzupSettings } from 'model/messaging/whatsappSettings'
import { chatStandIn } from './standIn'

/** What becomes of a message later comes through its web hook. */
export type ChatGateway = Gateway<Pick<WazzupMessageRecord, '_id' | 'phone' | 'channel' | 'text'>, WazzupSettings, void>

export const chatGatewayOf = (_account: WazzupSettings): ChatGateway => chatStandIn
