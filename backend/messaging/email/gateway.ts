import type { Gateway } from 'backend/outgoing/gateway'
import type { EmailSettings } from 'model/messaging/emailSettings'
import { isStandInHost } from 'model/platform/standIns'
import { smtp } from './smtp'
import { emailStandIn } from './standIn'

export interface LeavingEmail {
  from: string
  /** Who has written it. */
  name?: string
  to: string[]
  subject: string
  html: string
  headers?: Record<string, string>
  /** By these, the programs of customers show an answer beside what it answers. */
  inReplyTo?: string
  references?: string[]
  /** Where the files lie. */
  attachments: { filename: string; path: string; contentType?: string }[]
}

export interface TakenEmail {
  /** The name that the server has given to it. */
  id: string
  /** Who does not get it, though others do, or not yet. */
  missed: MissedReceiver[]
}

export interface MissedReceiver {
  address: string
  /** What the server says to that. */
  reason?: string
  /** It may take a mail for him another time. */
  isPutOff?: boolean
}

export type EmailGateway = Gateway<LeavingEmail, EmailSettings, TakenEmail>

export const emailGatewayOf = ({ host }: EmailSettings): EmailGateway => (isStandInHost(host) ? emailStandIn : smtp)
