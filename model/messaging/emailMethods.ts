import { CountRecord } from 'model/accounts/frame'
import { Email_Attachment_Limit } from 'model/platform/codes'
import { done, method, publication, sharedArgs } from 'model/platform/contract'
import { anyText, email, Id, Ids, list, longest, OptionalId, optionalText, record, text } from 'model/platform/schema'
import { RecordFile } from 'model/record/cardMethods'
import { z } from 'zod'
import { EmailSettings, MailboxRow } from './emailSettings'
import { EmailTemplateRecord, ReceivedEmailRecord, SentEmailRecord } from './messages'
import { Receiving } from './messagingMethods'

/** What its form says of a template; with its id, one that is sent twice is stored once. */
export const EmailTemplateEntry = EmailTemplateRecord.omit({ createdAt: true })

/**
 * What somebody has written. Its codes stand in the text until the back-end puts names in their place. It leaves once,
 * however often it comes with the same id.
 */
export const WrittenEmail = SentEmailRecord.pick({
  _id: true,
  receiverIds: true,
  receiverType: true,
  subject: true,
  html: true,
}).extend({
  /** The own mailbox, or the company's; left out where there is one only. */
  emailFromType: z.literal([0, 1]).optional(),
  emailTo: list(email(), { max: 500 }).min(1),
  fileAttachments: Ids.max(Email_Attachment_Limit).default(() => []),
  /** The email that it answers, received or sent. */
  answeredId: OptionalId,
})
export type WrittenEmail = z.output<typeof WrittenEmail>

/** Each gets a mail of his own, with the names of his record where he stands for one. */
const EmailReceiver = record({ email: email(), _id: OptionalId })
export type EmailReceiver = z.infer<typeof EmailReceiver>

/** Whose mailbox it is: the person's own, or the one that the company writes from. */
const MailboxType = z.enum(['private', 'company'])
export type MailboxType = z.infer<typeof MailboxType>

/** Its password is typed anew each time, as nobody gets to see the stored one. */
export const MailboxForm = EmailSettings.extend({
  auth: record({ user: email({ max: 100 }), pass: text({ max: 500 }) }),
})

const disconnect = method([record({ deleteEmails: z.boolean() })], done)

export const emailMethods = {
  'save.email.settings': method([MailboxForm], done),
  'save.privateEmail.settings': method([MailboxForm], done),
  'delete.companyEmail.settings': disconnect,
  'delete.privateEmail.settings': disconnect,
  /** The page of a mail service that wants its people to allow us in, and what they bring back from there. */
  'email.getOathUrl': method([record({ type: MailboxType, address: email({ max: 100 }) })], z.string()),
  'email.saveCompanyOathToken': method(
    [record({ type: MailboxType, code: anyText({ max: longest.token }), state: anyText({ max: longest.token }) })],
    z.string(),
  ),
  sendEmail: method([WrittenEmail], done),
  sendBulkEmail: method([WrittenEmail.omit({ emailTo: true, answeredId: true }), list(EmailReceiver).min(1)], done),
  /** One that has failed. */
  reSendEmail: method([Id], done),
  'email.read': method([Ids], done),
  'email.remove': method([Ids], z.number()),
  'sentEmail.remove': method([Ids], z.number()),
  /** A new one, or one that is there. */
  'emailTemplate.save': method([EmailTemplateEntry], Id),
  'emailTemplate.remove': method([Id], done),
  /** The own signature; an empty one stands for the usual words. */
  'edit.emailSign': method([anyText({ max: longest.note })], done),
}

export const emailFolders = ['full', 'privateEmail', 'company'] as const

const EmailSearch = record({
  /** Words of the subject, a name or an address. */
  name: optionalText(),
  /** Mails from and to the customer behind a record. */
  kind: Receiving.optional(),
  obj_id: OptionalId,
})
export type EmailSearch = z.infer<typeof EmailSearch>

/** How many, and which page of them, counted from 1. */
const page = sharedArgs(z.number().int().min(1).max(100), z.number().int().min(1).max(10_000))

export const ReceivedEmailRow = ReceivedEmailRecord.pick({
  _id: true,
  from: true,
  subject: true,
  fileAttachments: true,
  read: true,
  createdAt: true,
})
export type ReceivedEmailRow = z.infer<typeof ReceivedEmailRow>

export const SentEmailRow = SentEmailRecord.pick({
  _id: true,
  emailTo: true,
  subject: true,
  fileAttachments: true,
  sent: true,
  errorLog: true,
  createdAt: true,
})
export type SentEmailRow = z.infer<typeof SentEmailRow>

export const OpenReceivedEmail = ReceivedEmailRow.extend(
  ReceivedEmailRecord.pick({
    userId: true,
    to: true,
    replyTo: true,
    text: true,
    html: true,
    errorLogs: true,
    lacks: true,
  }).shape,
)
export const OpenSentEmail = SentEmailRow.extend(
  SentEmailRecord.pick({ userId: true, mailbox: true, emailFrom: true, text: true, html: true }).shape,
)
export type OpenReceivedEmail = z.infer<typeof OpenReceivedEmail>
export type OpenSentEmail = z.infer<typeof OpenSentEmail>

/** Root alone gets to know the servers too. */
const MailboxSettingsRow = MailboxRow.partial().required({ auth: true })
export type MailboxSettingsRow = z.infer<typeof MailboxSettingsRow>
const CompanyMailbox = record({ _id: Id, email_settings: MailboxSettingsRow })

export const emailPublications = {
  emailTemplates: publication([], { emailTemplates: EmailTemplateRecord }),
  /** Mailboxes whose server does not let us in any more, by their owner: the person or the company. */
  refusedMailboxes: publication([], { refused_mailboxes: record({ _id: Id }) }),
  /** The company's mailbox. */
  thisUserCompanyEmailSettingsLimited: publication([], { company_mailbox: CompanyMailbox }),
  receivedEmails: publication([...page, z.enum(emailFolders), EmailSearch], { received_emails: ReceivedEmailRow }),
  sentEmails: publication([...page, EmailSearch], { sent_emails: SentEmailRow }),
  receivedEmail: publication([Id], { open_received_email: OpenReceivedEmail, email_attachments: RecordFile }),
  sentEmail: publication([Id], { open_sent_email: OpenSentEmail, email_attachments: RecordFile }),
  // Unread mails
  receivedEmailsCount: publication([], { received_emails_count: CountRecord }),
  receivedCompanyEmailsCount: publication([], { received_company_emails_count: CountRecord }),
}
