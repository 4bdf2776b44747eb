import type { Backend } from 'backend/platform/backend'
import { certifiedName, hostTimeout, mayReach } from 'backend/platform/mayReach'
import type { FetchMessageObject, FetchQueryObject, ImapFlow, MessageStructureObject } from 'imapflow'
import type { EmailSettings } from 'model/messaging/emailSettings'
import type { Transporter } from 'nodemailer'

/** With attachments of 25 MB, as they are written in a mail. */
const longestEmail = 40_000_000
/** Of all that a server says besides: somebody may mark or delete 20,000 mails at once. */
const longestTalk = 1_000_000
const talkTime = 3_600_000

const loginOf = ({ user, pass, accessToken }: EmailSettings['auth']) =>
  pass ? { user, pass } : { type: 'OAuth2' as const, user, accessToken }

/** What sends mails from this mailbox. Whoever opens it closes it. */
export async function openOutbox(backend: Backend, { host, port, secure, auth }: EmailSettings): Promise<Transporter> {
  const address = await mayReach(backend, host)
  const { createTransport } = await import('nodemailer')
  return createTransport({
    host: address,
    port,
    secure,
    connectionTimeout: hostTimeout,
    greetingTimeout: hostTimeout,
    tls: { servername: certifiedName(host) },
    auth: loginOf(auth),
    // What stands in a mail never names a file of ours or an address to fetch.
    disableFileAccess: true,
    disableUrlAccess: true,
  })
}

/** The mails that lie in this mailbox. Whoever opens it closes it. */
export async function openInbox(backend: Backend, settings: EmailSettings): Promise<ImapFlow> {
  const { imapHost, imapPort, imapSecure, auth } = settings
  const address = await mayReach(backend, imapHost)
  const { ImapFlow } = await import('imapflow')
  const client = new ImapFlow({
    host: address,
    port: imapPort,
    secure: imapSecure,
    servername: certifiedName(imapHost),
    auth: loginOf(auth),
    connectionTimeout: hostTimeout,
    greetingTimeout: hostTimeout,
    logger: false,
    maxLineLength: longestTalk,
    maxLiteralSize: 2 * longestEmail,
    maxResponseSize: 2 * longestEmail + longestTalk,
    // Little of that could become far more here.
    disableCompression: true,
    // A new mail is told while nothing else is asked.
    autoIdleDelay: 1_000,
    // Else the silence would be taken for a broken connection.
    maxIdleTime: 4 * 60_000,
  })
  // It closes by itself then; without a listener the whole back-end would.
  client.on('error', () => undefined)
  endFlood(client)
  try {
    await client.connect()
    await client.mailboxOpen('INBOX', { readOnly: true })
    return client
  } catch (error) {
    client.close()
    throw error
  }
}

const mostRows = 10_000
const fetching = new WeakSet<ImapFlow>()

class SaysTooMuch extends Error {}

/** Whether a server was given up as it never came to an end. */
export const isFlood = (error: unknown) =>
  error instanceof SaysTooMuch || /TooLarge$/.test((error as { code?: string }).code ?? '')

/** Of several new mails a server tells once; so often in a fifth of a second only one that never ends. */
const mostNews = 1_000

/** All others wait while somebody's server is listened to, so one that says far more than it was asked is given up. */
function endFlood(client: ImapFlow) {
  let since = Date.now()
  let news = 0
  function look() {
    const most = fetching.has(client) ? 2 * longestEmail + longestTalk : longestTalk
    if (client.isClosed || (client.stats().received <= most && news <= mostNews)) return
    client.emit('error', new SaysTooMuch('It says too much'))
    client.close()
  }
  // A timer has to wait until all that has come is read.
  client.on('exists', () => {
    news++
    look()
  })
  for (const other of ['expunge', 'flags']) client.on(other, look)
  const timer = setInterval(() => {
    if (client.isClosed) return clearInterval(timer)
    look()
    news = 0
    if (Date.now() - since < talkTime) return
    since = Date.now()
    client.stats(true)
  }, 200).unref()
}

interface FetchedEmail {
  source: Buffer
  arrived: Date
  isRead: boolean
  /** Of all its files, where the end of a far too long mail is missing. */
  fileNames?: string[]
}

export async function emailAt(inbox: ImapFlow, uid: number): Promise<FetchedEmail | undefined> {
  fetching.add(inbox)
  try {
    const wanted = { source: { maxLength: longestEmail }, internalDate: true, flags: true }
    const { source, internalDate, flags } = await rowOf(inbox, uid, wanted)
    if (!source) return undefined
    const isCut = source.length >= longestEmail
    return {
      source,
      arrived: new Date(internalDate ?? Date.now()),
      isRead: flags?.has('\\Seen') ?? false,
      fileNames: isCut ? namesIn((await rowOf(inbox, uid, { bodyStructure: true })).bodyStructure) : undefined,
    }
  } finally {
    inbox.stats(true)
    fetching.delete(inbox)
  }
}

/** A server also tells what others do with their mails meanwhile, but not without end. */
async function rowOf(inbox: ImapFlow, uid: number, wanted: FetchQueryObject) {
  const found: Partial<FetchMessageObject> = {}
  let rows = 0
  for await (const row of inbox.fetch(String(uid), wanted, { uid: true })) {
    if (++rows > mostRows) throw new SaysTooMuch('It tells of too many mails')
    if (row.uid === uid) Object.assign(found, row)
  }
  return found
}

const namesIn = (part?: MessageStructureObject): string[] =>
  part
    ? [
        part.dispositionParameters?.filename ?? part.parameters?.name ?? [],
        (part.childNodes ?? []).flatMap(namesIn),
      ].flat()
    : []
