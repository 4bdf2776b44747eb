import { Notifications } from 'backend/activity/kinds'
import type { Backend } from 'backend/platform/backend'
import { personalMark } from 'backend/platform/email'
import { Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import { takeRung, told } from 'backend/record/bell'
import type { NotificationRecord } from 'model/activity/notifications'
import { escapeHtml } from 'model/platform/mergeCodes'
import { emailGatewayOf } from './gateway'

/** What happened before stands under the bell. */
const mostNamed = 30

/**
 * Writes to everybody who wants it what his bell has told him since the last time, in one mail. Whoever has Tolvan open or
 * has read it there needs none.
 */
export async function mailNotifications(backend: Backend) {
  const open = new Set([...backend.live.sessions].map(({ person }) => person?.userId))
  const sent = [...takeRung(backend)].map(([userId, rung]) =>
    open.has(userId) ? undefined : write(backend, userId, rung),
  )
  for (const { reason } of (await Promise.allSettled(sent)) as PromiseRejectedResult[])
    if (reason) console.error(reason)
}

async function write(backend: Backend, userId: string, rung: NotificationRecord[]) {
  const me = new Me(backend, userId)
  const unread = rung.filter(({ _id }) => me.get(Notifications, _id)?.read === false)
  const { profile, settings, emails } = me.user
  const to = emails.find(({ verified }) => verified)?.address
  if (unread.length === 0 || !to || !profile.isActive || !settings.notifications.email) return

  const lines = await Promise.all(unread.slice(-mostNamed).map(notification => told(profile.language, notification)))
  const subject = lines.length === 1 ? lines[0]!.text : textIn(profile.language)('notifications.notifications_header')
  // Whoever has to sign in first does so in his language, and is led on.
  const addressOf = (link: string) =>
    `${backend.publicUrl}${link}${link.includes('?') ? '&' : '?'}language=${profile.language ?? 'az'}`
  const html = lines
    .map(({ text, link }) => {
      const line = escapeHtml(text)
      return `<p>${link ? `<a href="${escapeHtml(addressOf(link))}">${line}</a>` : line}</p>`
    })
    .join('\n')
  const headers = personalMark(backend, userId)
  const { email_settings: mailbox } = me.tenant
  if (!mailbox)
    return backend.mailer.send({ to, subject, headers, html, text: lines.map(({ text }) => text).join('\n') })
  const mail = { from: mailbox.auth.user, to: [to], subject, headers, html, attachments: [] }
  await emailGatewayOf(mailbox).send(mail, mailbox, me)
}
