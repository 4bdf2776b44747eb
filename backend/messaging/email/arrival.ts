import { keepFiles } from 'backend/files/files'
import { storeArrived } from 'backend/files/uploads'
import { IncomingEmails, ownersNow, putEmail, withCustomers } from 'backend/platform/correspondence'
import type { Me } from 'backend/platform/me'
import type { AddressObject, Attachment, ParsedMail } from 'mailparser'
import { uploadRefusal } from 'model/files/files'
import { ReceivedEmailRecord } from 'model/messaging/messages'
import { clean } from 'model/platform/schema'

/** Whoever writes keeps to no rule of ours: what is more than anybody reads is left out. */
const most = { addresses: 200, name: 300, subject: 1_000, text: 500_000, html: 5_000_000, files: 50 }

const peopleIn = (field: AddressObject | AddressObject[] | undefined) =>
  [field ?? []]
    .flat()
    .flatMap(({ value }) => value.flatMap(entry => entry.group ?? entry))
    .filter(({ address }) => address && address.length <= most.name)
    .slice(0, most.addresses)
    .map(({ name, address }) => ({ address: address!, name: name.slice(0, most.name) || undefined }))

type Known = Pick<ReceivedEmailRecord, '_id' | 'userId' | 'syncedAddress' | 'createdAt'> & Partial<ReceivedEmailRecord>

/** Takes in a letter as a mail server has it, once, and with it whatever `more` changes. */
export async function receive(me: Me, known: Known, source: Buffer, more: () => void) {
  if (me.entries(IncomingEmails).get(known._id)) return me.transaction(more)
  const { simpleParser } = await import('mailparser')
  const letter = await simpleParser(source, { skipTextToHtml: true, skipHtmlToText: true }).catch(
    // Else it would stand before all that come after it.
    (): Partial<ParsedMail> => ({ text: source.toString('utf8', 0, most.text) }),
  )
  const { text, subject = '', date, messageId = known._id, inReplyTo } = letter
  // Pictures in the text stand there already.
  const attached = (letter.attachments ?? []).filter(({ related }) => !related || !letter.html).slice(0, most.files)
  const [files, refused] = [attached.filter(isTaken), attached.filter(file => !isTaken(file))]
  const fileAttachments: string[] = []
  for (const file of files)
    fileAttachments.push(await storeArrived(me, 'email_attachments', nameOf(file), file.content))
  const email = clean(ReceivedEmailRecord, {
    ...{ messageId: messageId.slice(0, most.name), inReplyTo: inReplyTo && [inReplyTo.slice(0, most.name)] },
    ...{ from: peopleIn(letter.from), to: [...peopleIn(letter.to), ...peopleIn(letter.cc)] },
    ...{ subject: subject.slice(0, most.subject), text: text?.slice(0, most.text) },
    html: letter.html ? letter.html.slice(0, most.html) : undefined,
    date: date && !Number.isNaN(date.getTime()) ? date : undefined,
    receivedDate: known.createdAt,
    fileAttachments,
    errorLogs: refused.map(nameOf),
    ...known,
  })
  me.transaction(() => {
    keepArrived(me, email)
    more()
  })
}

/** Stores it with its files, in a transaction of the caller. */
export function keepArrived(me: Me, email: ReceivedEmailRecord) {
  keepFiles(me, 'email_attachments', email.fileAttachments ?? [])
  putEmail(withCustomers(IncomingEmails, email, ownersNow(me)), (kind, entry) =>
    me.backend.store.database.put(me.entries(kind), entry),
  )
}

const nameOf = ({ filename }: Attachment) => (filename || 'file').slice(0, 255)

/** Programs are left out, as with what we send. */
const isTaken = (file: Attachment) =>
  !uploadRefusal('email_attachments', { name: nameOf(file), size: file.content.length }, true)
