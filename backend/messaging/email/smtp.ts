/*
 * Sends a mail through the SMTP server of a mailbox and sorts what goes wrong. Receivers refused
 * one by one come back as `missed`, while a failure of the whole mail is thrown, as `TryLater` if
 * the response code speaks of a passing trouble.
 */
import { createReadStream } from 'node:fs'
import { domainToASCII } from 'node:url'
import { isForNow, NotReached, sendThrough } from 'backend/platform/email'
import { TryLater } from 'backend/platform/mayReach'
import { CallError } from 'live/CallError'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fold } from 'model/platform/letters'
import type { EmailGateway } from './gateway'
import { openOutbox } from './mailServer'

/** Servers name domains in Latin letters. */
function onServers(address: string) {
  const domain = address.slice(address.lastIndexOf('@') + 1)
  return fold(address.slice(0, -domain.length) + (domainToASCII(domain) || domain))
}

/** Without a line, no name is found either. */
function whenLost(error: CallError): never {
  throw error.error === TolvanErrorReasons.serviceNotReached ? new NotReached(error) : error
}

/** The server that the mailbox names. */
export const smtp: EmailGateway = {
  async send({ attachments, from, name = '', ...mail }, mailbox, me) {
    // Stands before the `try`, so that what `whenLost` throws goes out as it is.
    const outbox = await openOutbox(me.backend, mailbox).catch(whenLost)
    try {
      const sent = await sendThrough(outbox, {
        ...mail,
        from: { name, address: from },
        attachments: attachments.map(({ path, ...file }) => ({ ...file, content: createReadStream(path) })),
      })
      // The address is given back as it was asked for, not as the server spells it, because
      // `settle` compares it exactly.
      const missed = mail.to.flatMap(address => {
        const refusal = sent.rejectedErrors?.find(({ recipient = '' }) => onServers(recipient) === onServers(address))
        return refusal ? { address, reason: refusal.message, isPutOff: isForNow(refusal.responseCode) } : []
      })
      return { id: sent.messageId, missed }
    } catch (error) {
      if (error instanceof CallError) throw error
      const { code, responseCode, message } = error as { code?: string; responseCode?: number; message: string }
      // Many providers take so many mails a minute, and no more for now.
      throw isForNow(responseCode) ? new TryLater(message) : new CallError(message, code)
    }
  },
}
