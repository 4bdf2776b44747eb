import { readdir, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { escapeHtml } from 'model/platform/mergeCodes'
import type { SendMailOptions, Transporter } from 'nodemailer'
import type { Backend } from './backend'
import { hostTimeout, NoAnswer, TryLater } from './mayReach'
import { privateFolder } from './privateFolder'
import type { Settings } from './settings'

interface Email {
  from?: string
  to: string
  subject: string
  text: string
  html?: string
  headers?: Record<string, string>
}

export interface Mailer {
  send(email: Email): Promise<void>
  /** Puts it into the outbox, also where a server would take it. */
  keep(email: Email): Promise<void>
  /** What went into the outbox where no data folder has it, newest last. */
  outbox: Email[]
}

/** In bytes, of the mails that lie in the folder. */
const mostKept = 100_000_000
/** After so many more, the oldest go. */
const mostNew = 10_000_000

/** Mail leaves through the company's server, or lies in the outbox folder for everybody to see. */
export function openMailer({ smtpUrl, mailFrom, dataDir }: Pick<Settings, 'smtpUrl' | 'mailFrom' | 'dataDir'>): Mailer {
  if (smtpUrl && !(/^smtps?:\/\/[^/]/i.test(smtpUrl) && URL.canParse(smtpUrl)))
    throw Object.assign(new Error('SMTP_URL is no address of a mail server'), { code: 'BAD_SMTP_URL' })
  const outbox: Email[] = []
  let newSize = mostNew
  let paper: Transporter | undefined

  async function keep(email: Email) {
    const { createTransport } = await import('nodemailer')
    paper ??= createTransport({ streamTransport: true, buffer: true })
    const { message } = await paper.sendMail({ from: mailFrom, ...email })
    if (!dataDir) {
      outbox.push(email)
      return
    }
    // Its mails hold links that set passwords.
    const folder = privateFolder(join(dataDir, 'outbox'))
    const name = `${new Date().toISOString().replaceAll(':', '-')} ${email.to.replace(/[^\w@.-]/g, '_')}.eml`
    await writeFile(join(folder, name), message)
    newSize += message.length
    if (newSize < mostNew) return
    newSize = 0
    // This one is there, whatever becomes of the old ones.
    await keepLatest(folder).catch(console.error)
  }

  return {
    outbox,
    keep,
    async send(email) {
      if (!smtpUrl) return keep(email)
      const { createTransport } = await import('nodemailer')
      await sendThrough(createTransport({ url: smtpUrl, connectionTimeout: hostTimeout }), { from: mailFrom, ...email })
    },
  }
}

/** The mail server is away, so nobody has the mail. */
export class NotReached extends TryLater {
  constructor(readonly cause: unknown) {
    super('emails.notReached')
  }
}

/** Whether a server that answers so may take the same another time. */
export const isForNow = (responseCode = 0) => responseCode >= 400 && responseCode < 500

/** What a broken connection is called here. */
const brokenConnection = /^(ECONNECTION|EDNS|ESOCKET|ETIMEDOUT|ETLS)$/

/** Sends this one mail. Where the connection breaks, the error says whether it may have arrived. */
export async function sendThrough(server: Transporter, email: SendMailOptions) {
  let isLeaving = false
  server.use('stream', ({ message }, goOn) => {
    // It is called once the server has let us in.
    message.processFunc(written => {
      isLeaving = true
      return written
    })
    goOn()
  })
  try {
    return await server.sendMail(email)
  } catch (error) {
    const { code = '', responseCode, message } = error as { code?: string; responseCode?: number; message: string }
    // A wrong certificate does not get right by itself.
    if (responseCode || !brokenConnection.test(code) || /certificate/i.test(message)) throw error
    throw isLeaving ? new NoAnswer() : new NotReached(error)
  } finally {
    server.close()
  }
}

/** Their names begin with their time. */
async function keepLatest(folder: string) {
  let left = mostKept
  for (const name of (await readdir(folder)).sort().reverse()) {
    const path = join(folder, name)
    // Somebody may tidy up too.
    left -= (await stat(path).catch(() => undefined))?.size ?? 0
    if (left < 0) await rm(path, { force: true })
  }
}

/** Goes with what somebody is told: his address may be that of a mailbox which colleagues read here. */
export const personalMark = ({ vault }: Pick<Backend, 'vault'>, userId: string) => ({
  'X-Told-To': `${userId}.${vault.sign(`told to ${userId}`)}`,
})

/** Whether a mail with these headers tells somebody else. Marks that others have made up count for nothing. */
export const isToldToOther = (backend: Pick<Backend, 'vault'>, userId: string, headers: string) =>
  Array.from(headers.matchAll(/X-Told-To\W{1,9}([\w-]{1,99})\.([\w-]{43})/gi)).some(
    ([, id = '', mark]) => id !== userId && personalMark(backend, id)['X-Told-To'] === `${id}.${mark}`,
  )

const buttonStyle =
  'display:inline-block;padding:10px 20px;border-radius:6px;background:#036589;color:#fff;text-decoration:none'

/** A mail with the link in a paragraph of its own; mail programs that show HTML make a button of it. */
export function emailWithLink(text: string, link: string, button: string): { text: string; html: string } {
  const paragraphs = text.split('\n\n').map(part => {
    const words = part.trim()
    return words === link ? `<a href="${link}" style="${buttonStyle}">${escapeHtml(button)}</a>` : escapeHtml(words)
  })
  return { text, html: paragraphs.map(part => `<p>${part}</p>`).join('\n') }
}
