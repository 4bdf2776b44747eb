import { putEmail } from 'backend/platform/correspondence'
import type { PutEntry } from 'backend/platform/entries'
import { Contacts } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { clean } from 'model/platform/schema'
import type { LeavingMail, MailGateway } from './gateway'

const answersAfter = 60_000

/**
 * In place of a mail server: what goes to the company's own mailboxes arrives, customers answer after a minute, and all
 * else lies in the outbox. Nothing leaves this machine.
 */
export const mailStandIn: MailGateway = {
  async send(mail, _mailbox, me) {
    const refused = mail.to.find(address => fold(address).startsWith('refused@'))
    if (refused) throw new Error(`550 There is no mailbox ${refused}`)
    const messageId = `<${newId()}@tolvan.example>`
    for (const to of mail.to) {
      const isOurs = arrive(me, { ...mail, to: [to] }, messageId)
      if (!isOurs) await me.backend.mailer.keep({ ...mail, to, text: mail.html.replace(/<[^>]*>/g, ' ') })
      const customer = me.table(Contacts).lookUp('emails.value', to)[0]
      if (customer && !isOurs) setTimeout(answer, answersAfter, me, mail, to, customer.contactname, messageId).unref()
    }
    return messageId
  },
}

function answer(me: Me, { from, subject }: LeavingMail, by: string, name: string, inReplyTo: string) {
  if (me.backend.store.isClosed) return
  const html = '<p>Salam! Məktubunuzu aldıq, tezliklə cavab yazacağıq.</p>'
  const reply = { from: by, to: [from], subject: subject.replace(/^(Re: )?/, 'Re: '), html, attachments: [] }
  arrive(me, reply, `<${newId()}@poct.example>`, { name, inReplyTo: [inReplyTo] })
}

/** Whether the address is one of the company's own. */
function arrive(me: Me, mail: LeavingMail, messageId: string, more: { name?: string; inReplyTo?: string[] } = {}) {
  const [to = ''] = mail.to
  const isMailbox = (settings?: { auth: { user: string } }) => fold(settings?.auth.user ?? '') === fold(to)
  const owners = [
    ...(isMailbox(me.tenant.email_settings) ? [me.tenantId] : []),
    ...me.colleagues().flatMap(({ _id, email_settings }) => (isMailbox(email_settings) ? [_id] : [])),
  ]
  const { database } = me.backend.store
  const put: PutEntry = (kind, entry) => database.put(me.entries(kind), entry)
  const now = new Date()
  me.transaction(() => {
    for (const userId of owners)
      putEmail(
        clean(ReceivedEmailRecord, {
          ...{
            userId,
            syncedAddress: to,
            messageId,
            subject: mail.subject,
            html: mail.html,
            inReplyTo: more.inReplyTo,
          },
          ...{ from: [{ address: mail.from, name: more.name }], to: [{ address: to }] },
          ...{ date: now, receivedDate: now, createdAt: now },
        }),
        put,
      )
  })
  return owners.length > 0
}
