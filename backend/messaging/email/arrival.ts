import { keepFiles } from 'backend/files/files'
import { Files } from 'backend/files/kinds'
import { leaveSpace } from 'backend/files/uploadStore'
import { storeArrived } from 'backend/files/uploads'
import { EmailBodies, IncomingEmails, putEmail } from 'backend/platform/correspondence'
import { putSaid } from 'backend/platform/customers'
import { isToldToOther } from 'backend/platform/email'
import { accountsOpenedBy } from 'backend/platform/logins'
import type { Me } from 'backend/platform/me'
import { isSame } from 'live/merge'
import type { AddressObject } from 'mailparser'
import { extensionOf, uploadRefusal } from 'model/files/files'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { fold } from 'model/platform/letters'
import { clean } from 'model/platform/schema'
import { type Contents, type EmailFile, parsed } from './contents'
import { contentsAside } from './contentsThread'

/** Whoever writes keeps to no rule of ours: what is more than anybody reads is left out. */
const most = { addresses: 200, name: 300, subject: 1_000, text: 500_000, html: 5_000_000, files: 300, references: 100 }

const everybodyIn = (field: AddressObject | AddressObject[] | undefined) =>
  [field ?? []]
    .flat()
    .flatMap(({ value }) => value.flatMap(entry => entry.group ?? entry))
    .filter(({ name, address = '' }) => (name || address) && address.length <= most.name)
    .slice(0, most.addresses)
    .map(({ name, address = '' }) => ({ address, name: name.slice(0, most.name) || undefined }))

const peopleIn: typeof everybodyIn = field => everybodyIn(field).filter(({ address }) => address)

type Known = Pick<ReceivedEmailRecord, '_id' | 'userId' | 'syncedAddress' | 'createdAt'> & Partial<ReceivedEmailRecord>

interface ArrivedEmail {
  source: Buffer
  /** Of all its files, where the end of the source is missing. */
  fileNames?: string[]
  /** Gives those of these mails that no longer lie where they did. */
  movedOf?(emails: StoredEmail[]): Promise<StoredEmail[]>
}

export type StoredEmail = Omit<ReceivedEmailRecord, 'text' | 'html'>

/**
 * Takes in a mail as a mail server has it, and with it whatever `more` changes. One that another program has moved away and
 * back is here already.
 */
export async function receive(
  me: Me,
  known: Known,
  { source, fileNames, movedOf }: ArrivedEmail,
  more: (isMoved?: boolean) => void,
) {
  await leaveSpace(me.backend.folder)
  const contents = await contentsAside(known.userId, source, !fileNames)
  // The bell of the one whom it tells has it.
  if (isToldToOther(me.backend, known.userId, Buffer.concat(contents.heads).toString('latin1')))
    return me.transaction(more)
  const [head = Buffer.alloc(0)] = contents.heads
  const {
    from,
    replyTo,
    to,
    cc,
    subject = '',
    date,
    messageId = known._id,
    inReplyTo,
    references = [],
  } = await parsed(head)
  const opensAccount = await opensOtherAccount(me, known.userId, contents)
  const { text, html, attached, isCut } = opensAccount ? nothing : shownOf(contents)
  const files = attached.filter(isTaken).slice(0, most.files)
  const arrived = attached.map(({ name }) => name)
  const email = clean(ReceivedEmailRecord, {
    messageId: messageId.slice(0, most.name),
    inReplyTo: inReplyTo && [inReplyTo.slice(0, most.name)],
    references: [references]
      .flat()
      .slice(-most.references)
      .filter(name => name.length <= most.name),
    from: everybodyIn(from),
    replyTo: replyTo && peopleIn(replyTo),
    to: [...peopleIn(to), ...peopleIn(cc)],
    subject: subject.slice(0, most.subject),
    text,
    html,
    date: date && !Number.isNaN(date.getTime()) ? date : undefined,
    receivedDate: known.createdAt,
    fileAttachments: [],
    errorLogs: [
      ...attached.filter(file => !files.includes(file)).map(({ name }) => name),
      ...(opensAccount ? [] : (fileNames ?? [])).filter(name => !arrived.includes(name)),
    ],
    lacks: opensAccount ? 'account' : isCut ? 'end' : undefined,
    ...known,
  })
  const away = await movedOf?.(besideThis(me, email))
  const moved = away?.find(other => saysThis(me, other, email, files))
  if (moved)
    return me.transaction(() => {
      const emails = me.entries(IncomingEmails)
      // Somebody may have deleted it meanwhile.
      const here = emails.get(moved._id)
      if (here) me.backend.store.database.put(emails, { ...here, uid: known.uid, place: known._id })
      more(true)
    })
  const fileAttachments: string[] = []
  for (const { name, content } of files)
    fileAttachments.push(await storeArrived(me, 'email_attachments', name, content))
  me.transaction(() => {
    keepArrived(me, { ...email, fileAttachments })
    more()
  })
}

/** A mail that came without a name has its own id for one. */
const givenName = ({ _id, messageId }: StoredEmail) => (messageId === _id ? undefined : messageId)

/** Those that arrived there in the same second under the same name. Programs give one to several mails. */
function besideThis(me: Me, email: ReceivedEmailRecord): StoredEmail[] {
  const { userId, syncedAddress, subject, createdAt } = email
  return me
    .entries(IncomingEmails)
    .newest({ key: userId, period: { start: createdAt, end: createdAt } }, 0, 100)
    .filter(
      other =>
        fold(other.syncedAddress) === fold(syncedAddress) &&
        other.subject === subject &&
        givenName(other) === givenName(email),
    )
}

/** Whether it has the same words and files. Words may be long, and everybody waits while they are read. */
function saysThis(me: Me, { _id, fileAttachments }: StoredEmail, email: ReceivedEmailRecord, files: EmailFile[]) {
  const sizes = files.map(({ content }) => content.length)
  const otherSizes = fileAttachments?.map(file => me.get(Files, file)?.size) ?? []
  if (!isSame(otherSizes, sizes)) return false
  const { text, html } = me.entries(EmailBodies).get(_id) ?? {}
  return text === email.text && html === email.html
}

const nothing = { text: undefined, html: undefined, attached: [], isCut: false }

/** Pictures stand in the text where it names them, as long as there is place; all other files are attached. */
function shownOf({ text, html, files, isCut }: Contents) {
  if (html === undefined)
    return { text: text.slice(0, most.text), html, attached: files, isCut: isCut || text.length > most.text }
  const named = new Map(files.map(file => [file.cid, file]))
  const placed = new Set<EmailFile>()
  const words = html.slice(0, most.html)
  let left = most.html - words.length
  const page = words.replace(/\bcid:([^'"\s<>)]{1,300})/gi, (name, cid: string) => {
    const file = named.get(cid) ?? named.get(plain(cid))
    const type = file && pictureTypes[extensionOf(file.name)]
    // Four letters for three bytes.
    if (!type || file.content.length * 1.4 > left) return name
    const picture = `data:${type};base64,${file.content.toString('base64')}`
    left -= picture.length
    placed.add(file)
    return picture
  })
  return {
    text: text.slice(0, most.text),
    html: page,
    attached: files.filter(file => !placed.has(file)),
    isCut: isCut || html.length > most.html,
  }
}

/** Those that every browser shows. */
const pictureTypes: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
}

/** The id as it was before it was written into an address. */
function plain(cid: string) {
  try {
    return decodeURIComponent(cid)
  } catch {
    return cid
  }
}

/** Of the mails that one brings along, and of those in them: no program wraps a link of ours in more. */
const mostEmbedded = 10

/** Whether it brings a link that opens the account of somebody else, which whoever reads this mailbox could use. */
async function opensOtherAccount(me: Me, owner: string, contents: Contents): Promise<boolean> {
  const emails = [contents]
  for (const { heads, text, html = '', files } of emails) {
    const written = files.filter(({ name, type }) => /^(text|message)\//.test(type) || /\.(eml|html?|txt)$/i.test(name))
    const texts = [
      text,
      html,
      ...[...heads, ...written.map(({ content }) => content)].map(one => one.toString('latin1')),
    ]
    if (texts.some(one => accountsOpenedBy(me.backend, one).some(account => account !== owner))) return true
    for (const { name, type, content } of written)
      if (emails.length <= mostEmbedded && (type === 'message/rfc822' || extensionOf(name) === 'eml'))
        emails.push(await contentsAside(owner, content))
  }
  return false
}

/** Stores it with its files, in a transaction of the caller. */
export function keepArrived(me: Me, email: ReceivedEmailRecord) {
  keepFiles(me, 'email_attachments', email.fileAttachments ?? [])
  putEmail(email, putSaid(me))
}

/** Programs are left out, as with what we send. */
const isTaken = ({ name, content }: EmailFile) =>
  !uploadRefusal('email_attachments', { name, size: content.length }, true)
