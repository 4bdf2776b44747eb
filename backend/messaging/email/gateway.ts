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
  /** Where the files lie. */
  attachments: { filename: string; path: string; contentType?: string }[]
}

/** Gives the name that the server has given to the mail. */
export type MailGateway = Gateway<LeavingMail, EmailSettings, string>

export const mailGatewayOf = ({ host }: EmailSettings): MailGateway => (isStandInHost(host) ? mailStandIn : smtp)
