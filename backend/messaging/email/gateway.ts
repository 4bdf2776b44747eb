import type { Gateway } from 'backend/outgoing/gateway'
import { isStandInHost } from 'backend/platform/mayReach'
import type { EmailSettings } from 'model/accounts/tenant'
import { smtp } from './smtp'
import { mailStandIn } from './standIn'

export interface LeavingMail {
  from: string
  /** Who has written it. */
  name?: string
  to: string[]
  subject: string
  html: string
  headers?: Record<string, string>
  /** Where the files lie. */
  attachments: { filename: string; path: string; contentType?: string }[]
}

export interface TakenMail {
  /** The name that the server has given to it. */
  id: string
  /** Who does not get it, though others do. */
  refused: string[]
  /** What the server says to that. */
  reason?: string
}

export type MailGateway = Gateway<LeavingMail, EmailSettings, TakenMail>

export const mailGatewayOf = ({ host }: EmailSettings): MailGateway => (isStandInHost(host) ? mailStandIn : smtp)
