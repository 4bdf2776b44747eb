import { dropFiles, fileOf } from 'backend/files/files'
import { takeBack } from 'backend/outgoing/outgoing'
import { EmailBodies, fileKey, IncomingEmails, mailboxesOf, SentEmails } from 'backend/platform/correspondence'
import type { Entry, EntryKind } from 'backend/platform/entries'
import type { Me } from 'backend/platform/me'
import { fileLine } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { keysByEmail, reachOf } from 'backend/staged/reach'
import type { EmailSearch, emailFolders } from 'model/messaging/emailMethods'
import type { SentEmailRecord } from 'model/messaging/messages'
import { EmailSentStatus } from 'model/platform/codes'
import { askedPage } from 'model/platform/pages'

type Folder = (typeof emailFolders)[number]

const ownersIn = (me: Me, folder: Folder) =>
  mailboxesOf(me).filter(owner => folder === 'full' || (owner === me.id) === (folder === 'privateEmail'))

/** What stands for a record in the keys of mails: its customer, and his addresses. */
const customerKeys = (me: Me, { kind, obj_id = '' }: EmailSearch) =>
  kind ? keysByEmail(reachOf(me, kind, [obj_id])) : []

const within = (owners: string[], keys: string[]) => owners.flatMap(owner => keys.map(key => `${owner} ${key}`))

const receivedKeys = (me: Me, folder: Folder, search: EmailSearch) => {
  const owners = ownersIn(me, folder)
  return search.kind ? within(owners, customerKeys(me, search)) : owners
}

export const receivedEmails = (me: Me, limit: number, page: number, folder: Folder, search: EmailSearch) =>
  me
    .entries(IncomingEmails)
    .newest({ key: receivedKeys(me, folder, search), text: search.name }, ...askedPage(page, limit))

/** Counts the mails of the customer behind a record. */
export const countReceived = (me: Me, search: EmailSearch) =>
  me.entries(IncomingEmails).count({ key: receivedKeys(me, 'full', search) })

export function sentEmails(me: Me, limit: number, page: number, search: EmailSearch) {
  const owners = mailboxesOf(me)
  const { kind, obj_id = '' } = search
  const seen = kind ? reachOf(me, kind, [obj_id]).map(({ _id }) => _id) : []
  const key = kind ? within(owners, [...seen, ...customerKeys(me, search)]) : owners
  return me.entries(SentEmails).newest({ key, text: search.name }, ...askedPage(page, limit))
}

export const unreadIn = (me: Me, folder: Folder) =>
  me.entries(IncomingEmails).count({ key: ownersIn(me, folder).map(owner => `unread ${owner}`) })

interface Email extends Entry {
  userId: string
  /** The company's mails alone have it. */
  mailbox?: string
  fileAttachments?: string[]
  isRemoved?: true
}

/** Whose mailbox it lies in. */
const ownerOf = ({ mailbox, userId }: Email) => mailbox ?? userId

/** The mail, if it lies in a mailbox that the person reads. */
function emailOf<Doc extends Email>(me: Me, kind: EntryKind<Doc>, id: string): Doc | undefined {
  const email = me.entries(kind).get(id)
  return email && !email.isRemoved && mailboxesOf(me).includes(ownerOf(email)) ? email : undefined
}

/** More than a few hundred make a line that some servers refuse; the newest lead to the others. */
const mostReferences = 20

/** What an answer to this mail names, so that it stands beside it. */
export function referencesTo(me: Me, id: string): string[] | undefined {
  const received = emailOf(me, IncomingEmails, id)
  const sent = emailOf(me, SentEmails, id)
  const { references = received?.inReplyTo ?? [] } = received ?? sent ?? {}
  const names = [...references, received?.messageId ?? sent?.emailId ?? '']
  // A mail that came without a name has one of ours, which nobody else knows.
  return names.at(-1)?.startsWith('<') ? names.slice(-mostReferences) : undefined
}

/** The mail with its text and what is known of its files. */
export function openEmail<Doc extends Email>(me: Me, kind: EntryKind<Doc>, id: string) {
  const email = emailOf(me, kind, id)
  if (!email) return { emails: [], files: [] }
  const { text, html } = me.entries(EmailBodies).get(id) ?? {}
  return {
    emails: [{ ...email, text, html }],
    files: (email.fileAttachments ?? []).flatMap(file => fileOf(me, 'email_attachments', file) ?? []).map(fileLine),
  }
}

export function markRead(me: Me, ids: string[]): true {
  for (const id of ids) {
    const email = emailOf(me, IncomingEmails, id)
    if (email && !email.read) me.backend.store.database.put(me.entries(IncomingEmails), { ...email, read: true })
  }
  return true
}

/** With its files, unless other mails have them too. */
export function removeEmail<Doc extends Email>(me: Me, kind: EntryKind<Doc>, email: Doc) {
  const { _id, userId, fileAttachments = [] } = email
  const { database } = me.backend.store
  database.remove(me.entries(kind), _id)
  database.remove(me.entries(EmailBodies), _id)
  const isLeft = (file: string) =>
    me.entries(kind).count({ key: [userId, me.tenantId].map(owner => fileKey(owner, file)) }) === 0
  dropFiles(me, 'email_attachments', fileAttachments.filter(isLeft))
}

/** It came or left on its day, whatever becomes of it. */
const countedPart = <Doc extends Email>({ _id, createdAt, userId, ...email }: Doc) => {
  const { sent, receiverType } = email as Partial<SentEmailRecord>
  const nobody = { from: [], to: [], emailTo: [] }
  return { _id, createdAt, userId, sent, receiverType, ...nobody, isRemoved: true } as unknown as Doc
}

/** Colleagues read of mails that the company has lost; private ones are their owner's affair. */
export const tellRemoved = (me: Me, count: number) => happened(me, { type: 'email', action: 'del', count })

/** Gives back how many have gone. */
function remove<Doc extends Email>(me: Me, kind: EntryKind<Doc>, ids: string[], mayGo = (_: Doc) => true): number {
  const owners = ids.flatMap(id => {
    const email = emailOf(me, kind, id)
    if (!email || !mayGo(email)) return []
    removeEmail(me, kind, email)
    me.backend.store.database.put(me.entries(kind), countedPart(email))
    return ownerOf(email)
  })
  const count = owners.filter(owner => owner === me.tenantId).length
  if (count > 0) tellRemoved(me, count)
  return owners.length
}

export const removeReceived = (me: Me, ids: string[]) => remove(me, IncomingEmails, ids)

/** One that waits does not leave any more. One that is just leaving stays: it has yet to say how it ended. */
export const removeSent = (me: Me, ids: string[]) =>
  remove(me, SentEmails, ids, ({ _id, sent }) => sent !== EmailSentStatus.Sending || takeBack(me, _id))
