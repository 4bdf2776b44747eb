/*
 * Runs the mailer without `smtpUrl`, so that `send` hands its mail to `keep` and a temporary data
 * folder shows what is left, and checks the HTML of a link mail without sending it.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { emailWithLink, openMailer } from './email'

test('only its owner reads the outbox, whose links set passwords', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-mail-'))
  await openMailer({ mailFrom: 'us@tolvan.example', dataDir }).send({ to: 'ann@tolvan.example', subject: '', text: '' })
  // The mask drops the bits for the kind of file, so only the permissions are compared.
  expect(statSync(join(dataDir, 'outbox')).mode & 0o777).toBe(0o700)
  rmSync(dataDir, { recursive: true })
})

test('the outbox keeps its latest mails, as many as fit into 100 MB', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-mail-'))
  const outbox = join(dataDir, 'outbox')
  mkdirSync(outbox)
  for (const year of [2023, 2024, 2025]) {
    const path = join(outbox, `${year}-06-01T09-00-00.000Z ann@tolvan.example.eml`)
    writeFileSync(path, '')
    // Only the size that `stat` tells counts, so the files are stretched and not filled.
    truncateSync(path, 49_000_000)
  }
  // A new mailer tidies up at its first mail, as `newSize` starts at `mostNew`. Of 100 MB, the new
  // mail, 2025 and 2024 leave nearly 2 MB; 2023 takes that below zero and goes.
  await openMailer({ mailFrom: 'us@tolvan.example', dataDir }).send({ to: 'ann@tolvan.example', subject: '', text: '' })
  const left = readdirSync(outbox).sort()
  expect([left.length, left[0]?.slice(0, 4)]).toEqual([3, '2024'])
  rmSync(dataDir, { recursive: true })
})

test('the link of a mail is a button in HTML; names stay text', () => {
  const link = 'https://crm.example/verify-email/abc'
  const { text, html } = emailWithLink(`<b>Ann</b>, please confirm:\n\n${link}\n\n Thank you.`, link, 'Confirm')
  expect(text).toContain(`\n${link}\n`)
  expect(html).toContain('<p>&lt;b&gt;Ann&lt;/b&gt;, please confirm:</p>')
  expect(html).toMatch(/<a href="https:\/\/crm\.example\/verify-email\/abc" [^>]*>Confirm<\/a>/)
})
