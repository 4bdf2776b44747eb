import { isIP } from 'node:net'
import type { Backend } from 'backend/platform/backend'
import { mayReach, patience } from 'backend/platform/mayReach'
import type { FetchMessageObject, ImapFlow } from 'imapflow'
import type { EmailSettings } from 'model/accounts/tenant'
import type { Transporter } from 'nodemailer'

/** With attachments of 25 MB, as they are written in a mail. */
const longestLetter = 40_000_000

const loginOf = ({ user, pass, accessToken }: EmailSettings['auth']) =>
  pass ? { user, pass } : { type: 'OAuth2' as const, user, accessToken }

/** What sends mails from this mailbox. Whoever opens it closes it. */
export async function openOutbox(backend: Backend, { host, port, secure, auth }: EmailSettings): Promise<Transporter> {
  const address = await mayReach(backend, host)
  const { createTransport } = await import('nodemailer')
  return createTransport({
    ...{ host: address, port, secure, connectionTimeout: patience, greetingTimeout: patience },
    tls: { servername: isIP(host) ? undefined : host },
    auth: loginOf(auth),
    // What stands in a mail never names a file of ours or an address to fetch.
    ...{ disableFileAccess: true, disableUrlAccess: true },
  })
}

/** The letters that lie in this mailbox. Whoever opens it closes it. */
export async function openInbox(backend: Backend, settings: EmailSettings): Promise<ImapFlow> {
  const { imapHost, imapPort, imapSecure, auth } = settings
  const address = await mayReach(backend, imapHost)
  const { ImapFlow } = await import('imapflow')
  const client = new ImapFlow({
    ...{ host: address, port: imapPort, secure: imapSecure, servername: isIP(imapHost) ? undefined : imapHost },
    auth: loginOf(auth),
    ...{ connectionTimeout: patience, greetingTimeout: patience, maxLiteralSize: 2 * longestLetter, logger: false },
    // A new letter is told while nothing else is asked.
    autoIdleDelay: 1_000,
    // Else the silence would be taken for a broken connection.
    maxIdleTime: 4 * 60_000,
  })
  // It closes by itself then; without a listener the whole back-end would.
  client.on('error', () => undefined)
  try {
    await client.connect()
    await client.mailboxOpen('INBOX', { readOnly: true })
    return client
  } catch (error) {
    client.close()
    throw error
  }
}

/** A letter as it lies there; the end of a far too long one is missing. */
export const letterAt = (inbox: ImapFlow, uid: number): Promise<FetchMessageObject | false> =>
  inbox.fetchOne(String(uid), { source: { maxLength: longestLetter }, internalDate: true, flags: true }, { uid: true })
