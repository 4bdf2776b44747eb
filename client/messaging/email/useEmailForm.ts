import { useMessageId } from 'client/messaging/messageId'
import { useReceivers } from 'client/messaging/Receivers'
import { currentUser } from 'client/platform/account'
import { showAlert } from 'client/platform/alerts'
import { call } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { required } from 'client/ui/required'
import { useDraft } from 'client/ui/useDraft'
import { sayRefused, useUploads } from 'client/ui/useUploads'
import { type EmailReceiver, WrittenEmail } from 'model/messaging/emailMethods'
import { Email_Attachment_Limit, emailReceiverTypes, Max_Email_File_Size } from 'model/platform/codes'
import { isEmailChecker } from 'model/platform/emailAddress'
import { fold } from 'model/platform/letters'
import { type OwnerKind, typeOf } from 'model/record/recordKinds'
import { useState } from 'react'
import { signatureOf } from './signature'

export interface EmailFormOptions {
  /** Whose addresses stand there from the start; they may change meanwhile. */
  known?: readonly EmailReceiver[]
  /** What kind of record they are of. */
  kind?: OwnerKind
  /** The records, where a form outlives them and goes on for others. */
  records?: readonly string[]
  /** Everybody gets a mail of his own. */
  isBulk?: boolean
  /** Where it stands: what is written there waits under this name for whoever comes back. */
  draft?: string
  /** The email that it answers. */
  answeredId?: string
  /** It leaves from there, unless somebody chooses the other one. */
  mailbox?: WrittenEmail['emailFromType']
  onSent?(): void
}

const place = 'email_attachments'
const sizeOf = (files: readonly { size: number }[]) => files.reduce((sum, { size }) => sum + size, 0)

/** What somebody writes, until it has left. */
export function useEmailForm({
  known = [],
  kind,
  records = [],
  isBulk = false,
  draft,
  answeredId,
  mailbox,
  onSent,
}: EmailFormOptions) {
  const receivers = useReceivers(
    known.map(({ email }) => email),
    records,
    { keyOf: fold, fits: isEmailChecker },
  )
  const uploads = useUploads({
    collection: place,
    mayAdd(files) {
      const all = [...uploads.rows.filter(({ state }) => state !== 'refused'), ...files]
      const tooMany = all.length > Email_Attachment_Limit
      const isTooLarge = sizeOf(all) > Max_Email_File_Size * 1024 * 1024
      if (tooMany) showAlert('danger', t('validationErrors.fileLimit', { count: Email_Attachment_Limit }))
      else if (isTooLarge) showAlert('danger', t('validationErrors.fileSize', { count: Max_Email_File_Size }))
      return !tooMany && !isTooLarge
    },
    onRefused: sayRefused,
    // What the back-end does not hear of, it tidies up by itself after some days.
    forget: files =>
      void call(
        'remove.tempEmailFiles',
        files.map(({ _id }) => _id),
      ).catch(() => undefined),
  })
  const { idOf, forget } = useMessageId()
  const [writtenTo, setWrittenTo] = useState<readonly string[]>([])
  const recordOf = (address: string) => known.find(({ email }) => fold(email) === fold(address))?._id
  const form = useRecordForm({
    start: { emailFrom: '', template: '', subject: '', html: `<p></p>${signatureOf(currentUser()!)}` },
    schema: WrittenEmail,
    means({ emailFrom, subject, html }) {
      const email = {
        receiverType: emailReceiverTypes.indexOf(kind ? typeOf(kind) : 'other'),
        receiverIds: known.flatMap(({ _id = [] }) => _id),
        emailFromType: emailFrom || mailbox,
        emailTo: receivers.now(),
        fileAttachments: uploads.idsIn(place),
        answeredId,
        subject,
        html,
      }
      // A colleague who corrects an address before it is sent again makes no other mail of it.
      const { emailTo: _, ...written } = email
      return { ...email, _id: idOf({ ...written, ...receivers.ownNow() }) }
    },
    wrong: {
      // The field itself names what is no address.
      emailTo: type => (type === 'regEx' ? '' : required(t('contact.email'))),
    },
    whom: records.join(),
    method: isBulk ? 'sendBulkEmail' : 'sendEmail',
    args: ({ emailTo, ...email }) =>
      isBulk ? [email, emailTo.map(address => ({ email: address, _id: recordOf(address) }))] : [{ ...email, emailTo }],
    done: 'emailSettings.isSending',
    onSaved() {
      forget()
      uploads.taken()
      // A card goes on writing to the same people.
      if (kind && !isBulk) setWrittenTo(receivers.ownNow().typed)
      else receivers.reset()
      onSent?.()
    },
  })
  useDraft(draft, form.form)
  return {
    ...form,
    receivers,
    uploads,
    /** It would be lost with the form. */
    isTyped: () =>
      (!draft && form.isTyped()) ||
      uploads.rows.length > 0 ||
      receivers.typed.some(address => !writtenTo.includes(address)),
  }
}
