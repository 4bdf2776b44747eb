import { mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { emailWithLink, openMailer } from './email'

test('only its owner reads the outbox, whose links set passwords', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'tolvan-mail-'))
  await openMailer({ mailFrom: 'us@tolvan.example', dataDir }).send({ to: 'ann@tolvan.example', subject: '', text: '' })
  expect(statSync(join(dataDir, 'outbox')).mode & 0o777).toBe(0o700)
  rmSync(dataDir, { recursive: true })
})

test('the link of a mail is a button in HTML; names stay text', () => {
  const link = 'https://crm.example/verify-email/abc'
  const { text, html } = emailWithLink(`<b>Ann</b>, please confirm:\n\n${link}\n\n Thank you.`, link, 'Confirm')
  expect(text).toContain(`\n${link}\n`)
  expect(html).toContain('<p>&lt;b&gt;Ann&lt;/b&gt;, please confirm:</p>')
  expect(html).toMatch(/<a href="https:\/\/crm\.example\/verify-email\/abc" [^>]*>Confirm<\/a>/)
})
