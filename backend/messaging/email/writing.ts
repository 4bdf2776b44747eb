import { fileOf, keepFiles } from 'backend/files/files'
import { sendOut } from 'backend/outgoing/outgoing'
import { putSentEmail, SentEmails } from 'backend/platform/correspondence'
import { putSaid } from 'backend/platform/customers'
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { happened } from 'backend/record/happened'
import { reachOf } from 'backend/staged/reach'
import { CallError } from 'live/CallError'
import type { EmailReceiver, WrittenEmail } from 'model/messaging/emailMethods'
import { SentEmailRecord } from 'model/messaging/messages'
import {
  EmailMaxResendCount,
  EmailSenderType,
  EmailSentStatus,
  emailReceiverTypes,
  Max_Email_File_Size,
} from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { fillEmail } from 'model/platform/mergeCodes'
import { clean } from 'model/platform/schema'
import { kindOfType, type OwnerKind } from 'model/record/recordKinds'
import { referencesTo } from './reading'
import { emailChannel } from './sending'

/** Where a mail leaves from: the chosen mailbox, else the own one, else the company's. */
function senderOf(me: Me, chosen?: 0 | 1) {
  const { Private, Company } = EmailSenderType
  const mailboxes = [
    { type: Private, mailbox: me.id, settings: me.user.email_settings },
    { type: Company, mailbox: me.tenantId, settings: me.tenant.email_settings },
  ]
  const sender = mailboxes.find(({ type, settings }) => settings && (chosen === undefined || type === chosen))
  if (!sender) throw new CallError(TolvanErrorReasons.noEmailConfiguration)
  return { mailbox: sender.mailbox, emailFrom: sender.settings!.auth.user }
}

type Written = Omit<WrittenEmail, 'emailTo'>
type Email = Pick<SentEmailRecord, '_id' | 'emailTo' | 'html' | 'receiverIds'>

const kindOf = (type: WrittenEmail['receiverType']) => kindOfType[emailReceiverTypes[type]] as OwnerKind | undefined

/** The names for the codes in a mail, by the records that it speaks to. Those that the person does not see have none. */
function receiversOf(me: Me, { receiverType, receiverIds = [] }: Written) {
  const kind = kindOf(receiverType)
  const reached = kind ? reachOf(me, kind, receiverIds) : []
  return new Map(reached.map(({ _id, receiver }) => [_id, receiver]))
}

/**
 * What somebody has written, for programs that have none of our styles: lines stand as close as he saw them, and empty ones
 * are not lost. Names of our files lead nowhere, since their links carry the key of whoever copied them; an address that
 * was copied itself loses it.
 */
const bodyOf = ({ html = '' }: Written) =>
  html
    .replace(/(<(?:li|td|th)(?: [^<>]*)?>)?<p>(<\/p>)?/g, (_, cell = '', end = '') => {
      const margin = cell ? '0' : '0 0 7px'
      return `${cell}<p style="margin:${margin};white-space:pre-wrap">${end && `<br>${end}`}`
    })
    .replace(/ href="([^"]*)"/g, (link, address) => (/[?;&]xmtok=/.test(address) ? '' : link))
    .replace(/(\?|&amp;)xmtok=[\w-]+/g, '')

/** One mail to all its addresses. */
export function sendEmail(me: Me, { emailTo, ...written }: WrittenEmail): true {
  const receivers = receiversOf(me, written)
  const [receiver = {}] = receivers.values()
  const html = fillEmail(bodyOf(written), receiver)
  return send(me, written, [{ _id: written._id, emailTo, html, receiverIds: [...receivers.keys()] }])
}

/** A mail for each address, with the names of its own record. */
export function sendBulkEmail(me: Me, written: Written, to: EmailReceiver[]): true {
  const receivers = receiversOf(me, written)
  const body = bodyOf(written)
  const emails = to.map(({ email, _id = '' }, index) => {
    const receiver = receivers.get(_id)
    return {
      _id: `${written._id}.${index}`,
      emailTo: [email],
      html: fillEmail(body, receiver ?? {}),
      receiverIds: receiver && [_id],
    }
  })
  return send(me, written, emails, true)
}

function send(me: Me, written: Written, emails: Email[], bulk = false): true {
  const known = me.entries(SentEmails).get(emails[0]!._id)
  // Its answer got lost on the way.
  if (known?.userId === me.id) return true
  if (known) throw new CallError(TolvanErrorReasons.duplicateKey)
  const { emailFromType, subject, receiverType, fileAttachments, answeredId } = written
  const references = answeredId && referencesTo(me, answeredId)
  const sender = senderOf(me, emailFromType)
  attach(me, fileAttachments)
  const put = putSaid(me)
  for (const email of emails)
    putSentEmail(
      clean(SentEmailRecord, {
        ...email,
        ...sender,
        userId: me.id,
        subject,
        receiverType,
        fileAttachments,
        references,
        bulk,
      }),
      put,
    )
  sendOut(
    me,
    emailChannel,
    emails.map(({ _id }) => _id),
    sender.emailFrom,
  )
  tell(me, written, emails, sender.mailbox === me.tenantId)
  return true
}

/** Colleagues read of it where it concerns a record or left from the company's mailbox: all else is the writer's own. */
function tell(me: Me, { receiverType }: Written, emails: Email[], isCompany: boolean) {
  const kind = kindOf(receiverType)
  const [id, ...others] = emails.flatMap(({ receiverIds = [] }) => receiverIds)
  const record = kind && id && others.length === 0 ? seenRecord(me, kind, id) : undefined
  if (!id && !isCompany) return
  happened(me, {
    type: 'email',
    action: 'send',
    because: record && { kind: kind!, record },
    action_data_emails: emails.flatMap(({ emailTo }) => emailTo),
  })
}

/**
 * Only what the person has uploaded himself: the files of others would go out with it. Another mail may have them already,
 * when its answer got lost and he has changed a word since.
 */
function attach(me: Me, ids: string[]) {
  const files = ids.map(id => fileOf(me, 'email_attachments', id))
  if (files.some(file => file?.user_id !== me.id)) throw new CallError(TolvanErrorReasons.noObjectFound)
  const size = files.reduce((sum, file) => sum + file!.size, 0)
  if (size > Max_Email_File_Size * 1024 * 1024) throw new CallError('invalidSize')
  keepFiles(me, 'email_attachments', ids)
}

/** The own ones that have failed, from the mailbox that stands in the place of the first one by now. */
export function resendEmail(me: Me, id: string): true {
  const emails = me.entries(SentEmails)
  const email = emails.get(id)
  if (email?.userId !== me.id || email.isRemoved) throw new CallError(TolvanErrorReasons.noObjectFound)
  // Somebody has pressed twice.
  if (email.sent !== EmailSentStatus.Failed) return true
  if (email.resendCount >= EmailMaxResendCount) throw new CallError(TolvanErrorReasons.emailResendCount)
  const sender = senderOf(me, email.mailbox === me.tenantId ? EmailSenderType.Company : EmailSenderType.Private)
  const resendCount = email.resendCount + 1
  me.backend.store.database.put(emails, {
    ...email,
    ...sender,
    sent: EmailSentStatus.Sending,
    resendCount,
    errorLog: undefined,
  })
  sendOut(me, emailChannel, [id], sender.emailFrom)
  return true
}
