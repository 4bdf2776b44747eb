import { Notifications } from 'backend/activity/kinds'
import type { Backend } from 'backend/platform/backend'
import { isForNow, personalMark } from 'backend/platform/email'
import { TryLater } from 'backend/platform/mayReach'
import { Me } from 'backend/platform/me'
import { textIn } from 'backend/platform/texts'
import { putBack, takeRung, told } from 'backend/record/bell'
import type { NotificationRecord } from 'model/activity/notifications'
import { escapeHtml } from 'model/platform/mergeCodes'
import { emailGatewayOf } from './gateway'

/** What happened before stands under the bell. */
const mostNamed = 30
/** What no mail server has taken for longer stands there alone, too. */
const longestWait = 12 * 3_600_000

/**
 * Writes to everybody who wants it what his bell has told him since the last time, in one mail. Whoever has Tolvan open or
 * has read it there needs none.
 */
export async function mailNotifications(backend: Backend) {
  const open = new Set([...backend.live.sessions].map(({ person }) => person?.userId))
  const troubles = new Map<string, unknown>()
  const sent = [...takeRung(backend)].map(async ([userId, rung]) => {
    if (open.has(userId)) return
    try {
      await write(backend, userId, rung)
    } catch (error) {
      const isPutOff = error instanceof TryLater || isForNow((error as { responseCode?: number }).responseCode)
      // Some servers give each refusal a number of its own.
      troubles.set(isPutOff ? 'later' : String(error), error)
      if (!isPutOff) return
      const recent = rung.filter(({ createdAt }) => createdAt.getTime() > Date.now() - longestWait)
      putBack(backend, userId, recent.slice(-mostNamed))
    }
  })
  await Promise.all(sent)
  // The same one may have met everybody.
  for (const trouble of troubles.values()) console.error(trouble)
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
