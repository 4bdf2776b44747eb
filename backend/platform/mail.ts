import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { escapeHtml } from 'model/platform/mergeCodes'
import type { Transporter } from 'nodemailer'
import { privateFolder } from './privateFolder'
import type { Settings } from './settings'

export interface Mail {
  to: string
  subject: string
  text: string
  html?: string
}

export interface Mailer {
  send(mail: Mail): Promise<void>
  /** What went into the outbox since the start, newest last; for tests and for people without a mail server. */
  outbox: Mail[]
}

/** Mail leaves through the company's server, or lies in the outbox folder for everybody to see. */
export function openMailer({ smtpUrl, mailFrom, dataDir }: Pick<Settings, 'smtpUrl' | 'mailFrom' | 'dataDir'>): Mailer {
  if (smtpUrl && !(/^smtps?:\/\/[^/]/i.test(smtpUrl) && URL.canParse(smtpUrl)))
    throw Object.assign(new Error('SMTP_URL is no address of a mail server'), { code: 'BAD_SMTP_URL' })
  const outbox: Mail[] = []
  let transport: Transporter | undefined
  async function open() {
    const { createTransport } = await import('nodemailer')
    return smtpUrl ? createTransport(smtpUrl) : createTransport({ streamTransport: true, buffer: true })
  }
  return {
    outbox,
    async send(mail) {
      transport ??= await open()
      const sent = await transport.sendMail({ from: mailFrom, ...mail })
      if (smtpUrl) return
      outbox.push(mail)
      if (!dataDir) return
      // Its mails hold links that set passwords.
      const folder = privateFolder(join(dataDir, 'outbox'))
      const name = `${new Date().toISOString().replaceAll(':', '-')} ${mail.to.replace(/[^\w@.-]/g, '_')}.eml`
      writeFileSync(join(folder, name), sent.message)
    },
  }
}

const buttonStyle =
  'display:inline-block;padding:10px 20px;border-radius:6px;background:#036589;color:#fff;text-decoration:none'

/** A letter with the link in a paragraph of its own; mail programs that show HTML make a button of it. */
export function letter(text: string, link: string, button: string): Pick<Mail, 'text' | 'html'> {
  const paragraphs = text.split('\n\n').map(part => {
    const words = part.trim()
    return words === link ? `<a href="${link}" style="${buttonStyle}">${escapeHtml(button)}</a>` : escapeHtml(words)
  })
  return { text, html: paragraphs.map(part => `<p>${part}</p>`).join('\n') }
}
