/*
 * Plays the mail server within the process. `send` hands each receiver who is not refused to
 * `arrive`, which stores the mail for the owners of that address; where nobody owns it, the mailer
 * keeps the mail, and a known contact answers through `answerLater`. That answer comes in through
 * `arrive` as well.
 */
import { readFile } from 'node:fs/promises'
import { Contacts } from 'backend/contacts/kinds'
import { storeArrived } from 'backend/files/uploads'
import { isToldToOther } from 'backend/platform/email'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { clean } from 'model/platform/schema'
import { keepArrived } from './arrival'
import type { EmailGateway, LeavingEmail } from './gateway'

const answersAfter = 60_000

/**
 * In place of a mail server: what goes to the company's own mailboxes arrives, customers answer after a minute, and all
 * else lies in the outbox. Nothing leaves this machine.
 */
export const emailStandIn: EmailGateway = {
  async send(mail, _mailbox, me) {
    const refused = mail.to.filter(address => fold(address).startsWith('refused@'))
    const reason = refused.length > 0 ? `550 There is no mailbox ${refused[0]}` : undefined
    // As long as one receiver is left, the refused ones are reported as `missed`; a mail without
    // receivers ends here too.
    if (refused.length === mail.to.length) throw new CallError(reason)
    const messageId = `<${newId()}@tolvan.example>`
    for (const to of mail.to.filter(address => !refused.includes(address))) {
      // One receiver at a time, since `arrive` looks at the first address in `to` and no further.
      const isOurs = await arrive(me, { ...mail, to: [to] }, messageId)
      if (!isOurs) await me.backend.mailer.keep({ ...mail, to, text: mail.html.replace(/<[^<>]*>/g, ' ') })
      const customer = me.table(Contacts).lookUp('addresses', fold(to))[0]
      if (customer && !isOurs) answerLater(me, mail, to, customer.contactname, messageId)
    }
    return { id: messageId, missed: refused.map(address => ({ address, reason })) }
  },
}

function answerLater(me: Me, { from, subject }: LeavingEmail, by: string, name: string, inReplyTo: string) {
  const html = '<p>Salam! Məktubunuzu aldıq, tezliklə cavab yazacağıq.</p>'
  // "Tea" becomes "Re: Tea", and "Re: Tea" stays as it is.
  const reply = { from: by, name, to: [from], subject: subject.replace(/^(Re: )?/, 'Re: '), html, attachments: [] }
  const answer = () => {
    // The store may have been closed during the minute of waiting.
    if (me.backend.store.isClosed) return
    arrive(me, reply, `<${newId()}@poct.example>`, [inReplyTo]).catch(console.error)
  }
  // Without `unref` the waiting answer would keep the process alive.
  setTimeout(answer, answersAfter).unref()
}

/** Whether the address is one of the company's own. */
async function arrive(me: Me, mail: LeavingEmail, messageId: string, inReplyTo?: string[]) {
  const [to = ''] = mail.to
  const isMailbox = (settings?: { auth: { user: string } }) => fold(settings?.auth.user ?? '') === fold(to)
  // The company and several colleagues may share one address; each owner then gets a mail and
  // files of his own.
  const owners = [
    ...(isMailbox(me.tenant.email_settings) ? [me.tenantId] : []),
    ...me.colleagues().flatMap(({ _id, email_settings }) => (isMailbox(email_settings) ? [_id] : [])),
  ]
  const now = new Date()
  for (const userId of owners) {
    if (isToldToOther(me.backend, userId, Object.entries(mail.headers ?? {}).join())) continue
    const fileAttachments: string[] = []
    // Files are read and stored before the transaction, whose callback does not wait for anything.
    for (const { filename, path } of mail.attachments)
      fileAttachments.push(await storeArrived(me, 'email_attachments', filename, await readFile(path)))
    const email = clean(ReceivedEmailRecord, {
      userId,
      syncedAddress: to,
      messageId,
      inReplyTo,
      fileAttachments,
      from: [{ address: mail.from, name: mail.name }],
      to: [{ address: to }],
      subject: mail.subject,
      html: mail.html,
      date: now,
      receivedDate: now,
      createdAt: now,
    })
    me.transaction(() => keepArrived(me, email))
  }
  // Owners who were passed over above count too: the address is still one of ours, so the mail
  // goes neither to the outbox nor to a customer.
  return owners.length > 0
}
