import { canSendEmail } from 'model/accounts/userHelpers'
import type { ReceivedEmailRecord, SentEmailRecord, SmsRecord, WazzupMessageRecord } from 'model/messaging/messages'
import { EmailSentStatus } from 'model/platform/codes'
import { fold } from 'model/platform/letters'
import { dialledNumbers, phoneKey } from 'model/platform/phones'
import type { Customer } from 'model/staged/callers'
import type { CallRecord } from 'model/telephony/calls'
import { isLostCall, isMissedColleague, isUnreadCall } from 'model/telephony/telephony'
import type { Entry, EntryKind, PutEntry } from './entries'
import type { Me } from './me'
import type { Vault } from './secrets'

// What is said between the company and its customers lies on disk alone.

export interface Said extends Entry {
  customers?: Customer[]
}
export interface SaidKind<Doc extends Said> extends EntryKind<Doc> {
  /** The numbers or addresses of the other side, as they are compared. */
  waysOf(entry: Doc): string[]
}

export const withKey = (customer: string) => `with ${customer}`
/** The key of mails with people who worked for the company then, and of somebody who worked nowhere. */
export const staffKey = (company: string) => `staff ${company}`
export const aloneKey = (contact: string) => `alone ${contact}`

/** Customers, and each number or address that was nobody's. */
function sidesOf<Doc extends Said>(kind: SaidKind<Doc>, entry: Doc): string[] {
  const { customers = [] } = entry
  const known = new Set(customers.map(({ at }) => at))
  return [...customers.map(({ _id }) => withKey(_id)), ...kind.waysOf(entry).filter(way => way && !known.has(way))]
}

/** Most calls are of these directions and outcomes, so that a look at the newest finds enough of them. */
const usual: readonly (string | undefined)[] = ['incoming', 'outgoing', 'answered', 'noAnswer', undefined, '']

/** The key of calls with a direction or an outcome that few have. */
export const seldomKeys = ({ callStatus, disposition }: { callStatus?: string; disposition?: string }) =>
  [callStatus, disposition].filter(state => !usual.includes(state)).map(state => `is ${state}`)

export const Calls: SaidKind<CallRecord> = {
  name: 'callHistory',
  waysOf: ({ number }) => [phoneKey(number)],
  keysOf: call => {
    const employers = (call.customers ?? []).map(({ _id, company }) => (company ? staffKey(company) : aloneKey(_id)))
    const sides = [...sidesOf(Calls, call), ...employers, call.userId].filter(side => !!side)
    const unread = isUnreadCall(call) ? ['unread', ...sides.map(side => `unread ${side}`)] : []
    return [...sides, call.callId && `call ${call.callId}`, ...unread, ...seldomKeys(call)]
  },
  textsOf: ({ number, userNumber = '' }) => [number, userNumber].flatMap(dialledNumbers),
  countedAs: call => {
    if (isMissedColleague(call)) return []
    const { callStatus, disposition, userId, rangToo } = call
    const isAnswered = disposition === 'answered'
    const names = ['all', ...(callStatus ? [callStatus] : [])]
    if (isLostCall(call)) names.push('missed')
    // Only these have a length, for averages.
    if (isAnswered) names.push(...names.map(name => `${name}Answered`))
    if (disposition === 'noAnswer') names.push('noAnswer')
    return names.flatMap(name => [...(rangToo ? [] : [name]), ...(userId ? [`${name} ${userId}`] : [])])
  },
  secondsOf: ({ callDuration }) => callDuration,
}

type Headers<Email> = Omit<Email, 'text' | 'html'>
type EmailBody = Pick<ReceivedEmailRecord, '_id' | 'createdAt' | 'text' | 'html'>

/**
 * The mailboxes whose mails the person reads: his own and the company's, by the ids of their owners. Whoever connects one
 * with a colleague's address still finds nothing of his.
 */
export const mailboxesOf = (me: Me): string[] => (canSendEmail(me.user) ? [me.id, me.tenantId] : [])

/** The key of the mails in a mailbox that an uploaded file came or went with. */
export const fileKey = (owner: string, file: string) => `${owner} file ${file}`

/**
 * Every key that people ask for begins with the owner of the mailbox. `createdAt` is when a mail arrived there, whenever
 * we have fetched it.
 */
export const IncomingEmails: SaidKind<Headers<ReceivedEmailRecord>> = {
  name: 'synced_emails',
  waysOf: ({ from }) => from.map(({ address }) => fold(address)),
  keysOf: email => {
    const { userId, customers = [], read, fileAttachments = [], isRemoved } = email
    if (isRemoved) return []
    const found = [userId, ...sidesOf(IncomingEmails, email).map(side => `${userId} ${side}`)]
    return [
      ...found,
      ...(read ? [] : found.map(key => `unread ${key}`)),
      ...fileAttachments.map(file => fileKey(userId, file)),
      ...customers.map(({ _id }) => withKey(_id)),
    ]
  },
  textsOf: ({ subject, from, to }) => [subject, ...[...from, ...to].flatMap(({ name, address }) => [name, address])],
  countedAs: ({ userId }) => ['received', `received ${userId}`],
}

export const SentEmails: SaidKind<Headers<SentEmailRecord>> = {
  name: 'emails',
  waysOf: ({ emailTo }) => emailTo.map(fold),
  keysOf: email => {
    const { userId, mailbox = userId, customers = [], receiverIds = [], fileAttachments = [], isRemoved } = email
    if (isRemoved) return []
    return [
      mailbox,
      ...[...sidesOf(SentEmails, email), ...receiverIds].map(receiver => `${mailbox} ${receiver}`),
      ...fileAttachments.map(file => fileKey(mailbox, file)),
      ...customers.map(({ _id }) => withKey(_id)),
    ]
  },
  textsOf: ({ subject, emailTo }) => [subject, ...emailTo],
  countedAs({ userId, receiverType, sent, isRemoved }) {
    // It was taken back before it left.
    if (isRemoved && sent === EmailSentStatus.Sending) return []
    return [
      ...(sent === EmailSentStatus.Sent
        ? ['sent', `sent ${userId}`, `receivers ${receiverType}`, `receivers:${userId} ${receiverType}`]
        : []),
      `states ${sent}`,
      `states:${userId} ${sent}`,
    ]
  },
}

/** The texts of mails that came or went, by their ids: apart, since lists and searches go through thousands of them. */
export const EmailBodies: EntryKind<EmailBody> = { name: 'email_bodies', keysOf: () => [] }

export function putEmail({ text, html, ...email }: ReceivedEmailRecord, put: PutEntry) {
  put(IncomingEmails, email)
  put(EmailBodies, { _id: email._id, createdAt: email.createdAt, text, html })
}

export function putSentEmail({ text, html, ...email }: SentEmailRecord, put: PutEntry) {
  put(SentEmails, email)
  put(EmailBodies, { _id: email._id, createdAt: email.createdAt, text, html })
}

export const SentSms: SaidKind<SmsRecord> = {
  name: 'sms_base',
  waysOf: ({ number }) => [phoneKey(number)],
  keysOf: sms => [sms.userId, ...sidesOf(SentSms, sms), sms.obj_id || undefined],
  textsOf: ({ text, number }) => [text, ...dialledNumbers(number)],
  countedAs: ({ userId, receiverKind = 'other' }) => [
    'sent',
    `sent ${userId}`,
    `receivers ${receiverKind}`,
    `receivers:${userId} ${receiverKind}`,
  ],
}

/** Each number gets a text once, so it decides the id, which everybody reads who may read the text. */
export const smsId = ({ sign }: Pick<Vault, 'sign'>, text: string, numberKey: string) =>
  `${text} ${sign(`sms ${text} ${numberKey}`)}`

/** A chat is one customer's number on one channel. */
export const chatKey = ({ channel, phone }: { channel: string; phone: string }) => `${channel} ${phoneKey(phone)}`

export const ChatMessages: EntryKind<WazzupMessageRecord> = {
  name: 'wazzup_messages',
  keysOf: message => [chatKey(message)],
}
