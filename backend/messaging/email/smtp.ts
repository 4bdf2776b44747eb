import { createReadStream } from 'node:fs'
import { domainToASCII } from 'node:url'
import { TryLater } from 'backend/outgoing/gateway'
import { NoAnswer } from 'backend/platform/mayReach'
import { CallError } from 'live/CallError'
import { fold } from 'model/platform/letters'
import type { EmailGateway } from './gateway'
import { openOutbox } from './mailServer'

/** Servers name domains in Latin letters. */
function onServers(address: string) {
  const domain = address.slice(address.lastIndexOf('@') + 1)
  return fold(address.slice(0, -domain.length) + (domainToASCII(domain) || domain))
}

/** What a broken connection is called here. */
const brokenConnection = /^(ECONNECTION|ESOCKET|ETIMEDOUT)$/

/** It may take the same another time. */
const isForNow = (responseCode = 0) => responseCode >= 400 && responseCode < 500

/** The server that the mailbox names. */
export const smtp: EmailGateway = {
  async send({ attachments, from, name = '', ...mail }, mailbox, me) {
    const outbox = await openOutbox(me.backend, mailbox)
    let isLeaving = false
    outbox.use('stream', ({ message }, goOn) => {
      // It is called once the server has let us in.
      message.processFunc(written => {
        isLeaving = true
        return written
      })
      goOn()
    })
    try {
      const sent = await outbox.sendMail({
        ...mail,
        from: { name, address: from },
        attachments: attachments.map(({ path, ...file }) => ({ ...file, content: createReadStream(path) })),
      })
      const missed = mail.to.flatMap(address => {
        const refusal = sent.rejectedErrors?.find(({ recipient = '' }) => onServers(recipient) === onServers(address))
        return refusal ? { address, reason: refusal.message, isPutOff: isForNow(refusal.responseCode) } : []
      })
      return { id: sent.messageId, missed }
    } catch (error) {
      const { code, responseCode, message } = error as { code?: string; responseCode?: number; message: string }
      if (isLeaving && !responseCode && brokenConnection.test(code ?? '')) throw new NoAnswer()
      // Many providers take so many mails a minute, and no more for now.
      throw isForNow(responseCode) ? new TryLater(message) : new CallError(message, code)
    } finally {
      outbox.close()
    }
  },
}
