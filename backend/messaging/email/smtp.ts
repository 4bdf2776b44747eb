import { createReadStream } from 'node:fs'
import { isIP } from 'node:net'
import { mayReach, patience } from 'backend/platform/mayReach'
import type { MailGateway } from './gateway'

/** The server that the mailbox names. */
export const smtp: MailGateway = {
  async send({ attachments, ...mail }, { host, port, secure, auth }, me) {
    const address = await mayReach(me.backend, host)
    const { createTransport } = await import('nodemailer')
    const { user, pass, accessToken } = auth
    const transport = createTransport({
      ...{ host: address, port, secure, connectionTimeout: patience, greetingTimeout: patience },
      tls: { servername: isIP(host) ? undefined : host },
      auth: pass ? { user, pass } : { type: 'OAuth2', user, accessToken },
      // What stands in a mail never names a file of ours or an address to fetch.
      ...{ disableFileAccess: true, disableUrlAccess: true },
    })
    try {
      const { messageId } = await transport.sendMail({
        ...mail,
        attachments: attachments.map(({ path, ...file }) => ({ ...file, content: createReadStream(path) })),
      })
      return messageId
    } finally {
      transport.close()
    }
  },
}
