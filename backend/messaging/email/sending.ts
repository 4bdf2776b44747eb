/*
 * Carries stored e-mails from their entry to a mail gateway and writes back how that ended. `send`
 * gets no more than an id: it reads the entry, its body and its files, finds the mailbox and
 * returns the gateway's answer. `settle` turns the outcome into a status, and gives receivers who
 * were missed an entry of their own through `splitOff`. Those put off go back through `sendOut`
 * and so reach `send` again under a new id. `putOff` notes why a mail still waits.
 */
import { pathOnDisk } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import { type Channel, sendOut } from 'backend/outgoing/outgoing'
import { EmailBodies, putSentEmail, SentEmails } from 'backend/platform/correspondence'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { fullName } from 'model/accounts/userHelpers'
import type { EmailSettings } from 'model/messaging/emailSettings'
import type { SentEmailRecord } from 'model/messaging/messages'
import { EmailSentStatus } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { emailGatewayOf, type MissedReceiver, type TakenEmail } from './gateway'

type Sent = Pick<SentEmailRecord, 'userId' | 'mailbox' | 'emailFrom'>

/** The mailbox that it was written from, as long as that is the same one. */
function mailboxOf(me: Me, { userId, mailbox, emailFrom }: Sent): EmailSettings | undefined {
  // The tenant's id in `mailbox` marks the company's mailbox; with anything else the writer's own
  // is looked up.
  const owner = mailbox === me.tenantId ? me.tenant : me.colleagues().find(({ _id }) => _id === userId)
  const settings = owner?.email_settings
  // If the account has been exchanged since the mail was written, there is no mailbox for it, and
  // `send` ends with `noEmailConfiguration` instead of sending from another address.
  return settings && fold(settings.auth.user) === fold(emailFrom) ? settings : undefined
}

/** What the server has said, or the key of a text of ours. */
const reasonOf = ({ error }: CallError) => String(error).slice(0, 500)

/** Of those that it was written to, these alone are named by it. */
const goneTo = ({ customers }: Pick<SentEmailRecord, 'customers'>, emailTo: string[]) => ({
  emailTo,
  customers: customers?.filter(({ at }) => emailTo.some(address => fold(address) === at)),
})

/** `sendOut(me, emailChannel, ids)` in the transaction that stores the e-mails as "sending". */
export const emailChannel: Channel<TakenEmail> = {
  name: 'email',
  atOnce: 3,
  async send(me, id) {
    const email = me.entries(SentEmails).get(id)
    const mailbox = email && mailboxOf(me, email)
    if (!mailbox) throw new CallError(TolvanErrorReasons.noEmailConfiguration)
    const writer = me.colleagues().find(({ _id }) => _id === email.userId)
    const files = (email.fileAttachments ?? []).flatMap(file => me.table(Files).get(file) ?? [])
    // The last reference is named as the mail that is answered, which fits `referencesTo`: it puts
    // that mail's own name at the end.
    return emailGatewayOf(mailbox).send(
      {
        name: writer && fullName(writer),
        from: email.emailFrom,
        to: email.emailTo,
        subject: email.subject ?? '',
        inReplyTo: email.references?.at(-1),
        references: email.references,
        html: me.entries(EmailBodies).get(id)?.html ?? '',
        attachments: files.map(file => ({
          filename: file.name,
          contentType: file.versions.original?.type,
          path: pathOnDisk(me.backend, file),
        })),
      },
      mailbox,
      me,
    )
  },
  settle(me, id, outcome) {
    const email = me.entries(SentEmails).get(id)
    if (!email) return
    const taken = outcome.state === 'answered' ? outcome.answer : undefined
    const missed = taken?.missed ?? []
    // Comparing addresses letter by letter is enough, since the gateways report them just as they
    // stood in `to`.
    const reached = email.emailTo.filter(address => missed.every(other => other.address !== address))
    // With a, b and c as receivers, b refused and c put off, this entry keeps a as sent, b gets a
    // failed entry and c one that is sending.
    const ends = {
      answered: () => ({
        ...goneTo(email, reached),
        sent: EmailSentStatus.Sent,
        sentDate: new Date(),
        errorLog: undefined,
      }),
      refused: () => ({ sent: EmailSentStatus.Failed, errorLog: 'error' in outcome ? reasonOf(outcome.error) : '' }),
      unknown: () => ({ sent: EmailSentStatus.Failed, errorLog: 'emails.mayHaveArrived' }),
    }
    const { database } = me.backend.store
    database.put(me.entries(SentEmails), { ...email, ...ends[outcome.state](), emailId: taken?.id ?? email.emailId })
    const putOff = missed.filter(({ isPutOff }) => isPutOff)
    const refused = missed.filter(({ isPutOff }) => !isPutOff)
    splitOff(me, email, refused)
    const later = splitOff(me, email, putOff)
    // The new entry has to be stored first, because `send` finds the mail by its id alone.
    if (later) sendOut(me, emailChannel, [later], email.emailFrom)
  },
  // The status stays as it is; an answer that comes later clears this reason again.
  putOff(me, id, reason) {
    const email = me.entries(SentEmails).get(id)
    if (email) me.backend.store.database.put(me.entries(SentEmails), { ...email, errorLog: reasonOf(reason) })
  },
}

/** Those who did not get it have one of their own: sent again, it goes to nobody twice. */
function splitOff(me: Me, email: SentEmailRecord, missed: MissedReceiver[]): string | undefined {
  // `settle` passes lists of one kind, either put off or refused, so the first receiver decides
  // the status, and his reason stands for the others.
  const [first] = missed
  if (!first) return undefined
  const receivers = missed.map(({ address }) => address)
  const own = {
    ...email,
    ...goneTo(email, receivers),
    _id: newId(),
    sent: first.isPutOff ? EmailSentStatus.Sending : EmailSentStatus.Failed,
    errorLog: first.reason?.slice(0, 500),
  }
  // The body lies in an entry of its own under the old id, so it has to be fetched for the copy.
  const { text, html } = me.entries(EmailBodies).get(email._id) ?? {}
  putSentEmail({ ...own, text, html }, (kind, entry) => me.backend.store.database.put(me.entries(kind), entry))
  return own._id
}
