import { createReadStream } from 'node:fs'
import { TryLater } from 'backend/outgoing/gateway'
import { fold } from 'model/platform/letters'
import type { MailGateway } from './gateway'
import { openOutbox } from './mailServer'

/** The server that the mailbox names. */
export const smtp: MailGateway = {
  async send({ attachments, from, name = '', ...mail }, mailbox, me) {
    const outbox = await openOutbox(me.backend, mailbox)
    try {
      const sent = await outbox.sendMail({
        ...mail,
        from: { name, address: from },
        attachments: attachments.map(({ path, ...file }) => ({ ...file, content: createReadStream(path) })),
      })
      const isRefused = (address: string) => (sent.rejected ?? []).some(one => fold(one) === fold(address))
      return { id: sent.messageId, refused: mail.to.filter(isRefused), reason: sent.rejectedErrors?.[0]?.message }
    } catch (error) {
      const { responseCode = 0, message } = error as { responseCode?: number; message: string }
      // Many providers take so many mails a minute, and no more for now.
      throw responseCode >= 400 && responseCode < 500 ? new TryLater(message) : error
    } finally {
      outbox.close()
    }
  },
}
