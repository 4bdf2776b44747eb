import { createReadStream } from 'node:fs'
import type { MailGateway } from './gateway'
import { openOutbox } from './mailServer'

/** The server that the mailbox names. */
export const smtp: MailGateway = {
  async send({ attachments, from, name = '', ...mail }, mailbox, me) {
    const outbox = await openOutbox(me.backend, mailbox)
    try {
      const { messageId } = await outbox.sendMail({
        ...mail,
        from: { name, address: from },
        attachments: attachments.map(({ path, ...file }) => ({ ...file, content: createReadStream(path) })),
      })
      return messageId
    } finally {
      outbox.close()
    }
  },
}
