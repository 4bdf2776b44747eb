import { EmailTemplates, Inboxes } from 'backend/messaging/kinds'
import { answers, feeds, slow } from 'backend/platform/answers'
import { IncomingEmails, mailboxesOf, SentEmails } from 'backend/platform/correspondence'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { canSendEmail } from 'model/accounts/userHelpers'
import {
  emailMethods,
  emailPublications,
  type MailboxType,
  OpenReceivedEmail,
  OpenSentEmail,
  ReceivedEmailRow,
  SentEmailRow,
} from 'model/messaging/emailMethods'
import { EmailTemplateRecord } from 'model/messaging/messages'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean, partOf } from 'model/platform/schema'
import { authoriseMailbox, connect, disconnecting, takeAuthorised } from './connecting'
import { markRead, openEmail, receivedEmails, removeReceived, removeSent, sentEmails, unreadIn } from './reading'
import { resendEmail, sendBulkEmail, sendEmail } from './writing'

/** Goes on only for whoever may send e-mails. */
function needsEmail(me: Me): Me {
  if (!canSendEmail(me.user)) throw new CallError(TolvanErrorReasons.noEmailSendAccess)
  return me
}

const mayConnect = (me: Me, type: MailboxType) => needsEmail(type === 'company' ? me.needsRoot() : me)

/** The company's texts are kept among its settings. */
const mayKeepTexts = (me: Me) => needsEmail(me.needs('settings', 'show'))

export const emailAnswers = answers(emailMethods, {
  'save.email.settings': slow((me, settings) => connect(mayConnect(me, 'company'), 'company', settings)),
  'save.privateEmail.settings': slow((me, settings) => connect(mayConnect(me, 'private'), 'private', settings)),
  'delete.companyEmail.settings': disconnecting('delete.companyEmail.settings', 'company'),
  'delete.privateEmail.settings': disconnecting('delete.privateEmail.settings', 'private'),
  'email.getOathUrl': (me, { type, address }) => authoriseMailbox(mayConnect(me, type), type, address),
  'email.saveCompanyOathToken': slow((me, { type, ...back }) => takeAuthorised(mayConnect(me, type), type, back)),
  sendEmail: (me, email) => sendEmail(needsEmail(me), email),
  sendBulkEmail: (me, email, receivers) => sendBulkEmail(needsEmail(me), email, receivers),
  reSendEmail: (me, id) => resendEmail(needsEmail(me), id),
  'email.read': markRead,
  'email.remove': removeReceived,
  'sentEmail.remove': removeSent,
  'emailTemplate.save'(me, template) {
    const { _id, ...changes } = template
    if (mayKeepTexts(me).get(EmailTemplates, _id)) me.change(EmailTemplates, _id, changes)
    else me.insert(EmailTemplates, clean(EmailTemplateRecord, template))
    return _id
  },
  'emailTemplate.remove': (me, id) => mayKeepTexts(me).remove(EmailTemplates, id),
  'edit.emailSign': (me, html) =>
    needsEmail(me).change(Users, me.id, { profile: { ...me.user.profile, emailSign: html.trim() || undefined } }),
})

export const emailFeeds = feeds(emailPublications, {
  emailTemplates: me => ({
    emailTemplates: canSendEmail(me.user) ? me.find(EmailTemplates, {}, { sort: { createdAt: -1 } }) : [],
  }),
  refusedMailboxes: me => ({
    refused_mailboxes: mailboxesOf(me).flatMap(_id => (me.get(Inboxes, _id)?.isRefused ? { _id } : [])),
  }),
  thisUserCompanyEmailSettingsLimited(me) {
    const { email_settings } = me.tenant
    if (!email_settings || !canSendEmail(me.user)) return { company_mailbox: [] }
    const { auth, ...servers } = email_settings
    const shown = { ...(me.isRoot && servers), auth: { user: auth.user } }
    return { company_mailbox: [{ _id: me.tenantId, email_settings: shown }] }
  },
  receivedEmails: (me, ...wanted) => ({
    received_emails: receivedEmails(me, ...wanted).map(email => partOf(ReceivedEmailRow, email)),
  }),
  sentEmails: (me, ...wanted) => ({
    sent_emails: sentEmails(me, ...wanted).map(email => partOf(SentEmailRow, email)),
  }),
  receivedEmail(me, id) {
    const { emails, files } = openEmail(me, IncomingEmails, id)
    return { open_received_email: emails.map(email => partOf(OpenReceivedEmail, email)), email_attachments: files }
  },
  sentEmail(me, id) {
    const { emails, files } = openEmail(me, SentEmails, id)
    return { open_sent_email: emails.map(email => partOf(OpenSentEmail, email)), email_attachments: files }
  },
  receivedEmailsCount: me => ({ received_emails_count: [{ _id: me.id, count: unreadIn(me, 'privateEmail') }] }),
  receivedCompanyEmailsCount: me => ({
    received_company_emails_count: [{ _id: me.id, count: unreadIn(me, 'company') }],
  }),
})
