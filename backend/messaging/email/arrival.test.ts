import { EmailBodies, IncomingEmails } from 'backend/platform/correspondence'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { receive } from './arrival'

const { personOf } = await openDemo()
const me = personOf('demo')
const createdAt = new Date(2026, 5, 1)

async function take(_id: string, ...lines: string[]) {
  const known = { _id, userId: me.id, syncedAddress: 'demo@tolvan.example', createdAt }
  await receive(me, known, Buffer.from(lines.join('\r\n')), () => {})
  return { ...me.entries(IncomingEmails).get(_id), ...me.entries(EmailBodies).get(_id) }
}

test.each<[what: string, lines: string[], kept: object]>([
  ['nothing at all', [''], { from: [], to: [], messageId: 'nothing at all', read: false }],
  ['a date that is none', ['Date: tomorrow', 'From: ann@tea.example', '', 'Salam'], { text: 'Salam', createdAt }],
  [
    'a group of receivers',
    ['To: Friends: ann@tea.example, Bob <bob@tea.example>;', '', ''],
    { to: [{ address: 'ann@tea.example' }, { name: 'Bob', address: 'bob@tea.example' }] },
  ],
  ['Russian letters of old', ['Subject: =?koi8-r?B?8NLJ18XU?=', '', ''], { subject: 'Привет' }],
  ['a subject without end', [`Subject: ${'a'.repeat(100_000)}`, '', ''], { subject: 'a'.repeat(1_000) }],
])('a letter with %s comes in all the same', async (what, lines, kept) => {
  expect(await take(what, ...lines)).toMatchObject(kept)
})

test('a picture in the text stands there, and is no attachment', async () => {
  const { html, fileAttachments } = await take(
    'picture',
    ...['MIME-Version: 1.0', 'Content-Type: multipart/related; boundary=x', '', '--x', 'Content-Type: text/html', ''],
    ...['<img src="cid:logo">', '--x', 'Content-Type: image/png', 'Content-ID: <logo>'],
    ...['Content-Transfer-Encoding: base64', '', 'iVBORw0KGgo=', '--x--', ''],
  )
  expect(html).toContain('<img src="data:image/png;base64,iVBORw0KGgo=">')
  expect(fileAttachments).toEqual([])
})
