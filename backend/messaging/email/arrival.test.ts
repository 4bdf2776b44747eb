/*
 * Hands raw mails to receive and checks what is stored of them: broken and oversized ones,
 * pictures and files, links that open accounts, and mails that have only been moved. Most tests go
 * through take, which joins the lines to a source, has it received and reads the record and its
 * words back as one object. All share one demo backend, so every mail needs an id of its own. Some
 * tests check no more than that a hostile mail is dealt with in time.
 */
import { Files } from 'backend/files/kinds'
import { EmailBodies, IncomingEmails } from 'backend/platform/correspondence'
import { personalMark } from 'backend/platform/email'
import { openDemo } from 'backend/testing'
import { expect, test, vi } from 'vitest'
import { receive, type StoredEmail } from './arrival'

const { backend, personOf, callAs } = await openDemo()
const me = personOf('demo')
/**
 * Stands in for a missing or unreadable date. That all mails of take have the same second does no
 * harm: without movedOf, receive does not look for mails beside them.
 */
const createdAt = new Date(2026, 5, 1)

/**
 * Gives an empty object where nothing was stored, since spreading undefined adds no fields. With
 * fileNames, the source counts as cut off.
 */
async function take(_id: string, lines: string[], userId = me.id, fileNames?: string[]) {
  const known = { _id, userId, syncedAddress: 'demo@tolvan.example', createdAt }
  await receive(me, known, { source: Buffer.from(lines.join('\r\n')), fileNames }, () => {})
  return { ...me.entries(IncomingEmails).get(_id), ...me.entries(EmailBodies).get(_id) }
}

// The description is also the id of the mail, which is why the empty mail has it as its messageId.
// The large cases end at the limits of receive: of 40,000 receivers 200 stay, of 100,000 letters
// of a subject 1,000.
test.each<[what: string, lines: string[], kept: object]>([
  ['nothing at all', [''], { from: [], to: [], messageId: 'nothing at all', read: false }],
  ['a date that is none', ['Date: tomorrow', 'From: ann@tea.example', '', 'Salam'], { text: 'Salam', createdAt }],
  [
    'a group of receivers',
    ['To: Friends: ann@tea.example, Bob <bob@tea.example>;', '', ''],
    { to: [{ address: 'ann@tea.example' }, { name: 'Bob', address: 'bob@tea.example' }] },
  ],
  [
    'an address for answers',
    ['From: noreply@shop.example', 'Reply-To: ann@tea.example', '', ''],
    { from: [{ address: 'noreply@shop.example' }], replyTo: [{ address: 'ann@tea.example' }] },
  ],
  ['Russian letters of old', ['Subject: =?koi8-r?B?8NLJ18XU?=', '', ''], { subject: 'Привет' }],
  [
    'more receivers than anybody reads',
    [`To: ${'ann@tea.example, '.repeat(40_000)}`, 'Subject: Tea', '', 'Salam'],
    { to: Array(200).fill({ address: 'ann@tea.example' }), subject: 'Tea', text: 'Salam' },
  ],
  ['a subject without end', [`Subject: ${'a'.repeat(100_000)}`, '', ''], { subject: 'a'.repeat(1_000) }],
])('a mail with %s comes in all the same', async (what, lines, kept) => {
  expect(await take(what, lines)).toMatchObject(kept)
})

const png = 'iVBORw0KGgo='
/**
 * One part of a multipart mail, with the boundary line that opens it. The text can name it by its
 * cid.
 */
const picture = (cid: string, type = 'image/png', content = png) => [
  '--x',
  `Content-Type: ${type}`,
  `Content-ID: <${cid}>`,
  'Content-Transfer-Encoding: base64',
  '',
  content,
]
/**
 * The last two lines close the mail; a test below cuts them off to get a source without its end.
 */
const page = (html: string, ...parts: string[][]) => [
  'MIME-Version: 1.0',
  'Content-Type: multipart/related; boundary=x',
  '',
  '--x',
  'Content-Type: text/html',
  '',
  html,
  ...parts.flat(),
  '--x--',
  '',
]

test('a picture stands where the text names it, if there is place; every other file is attached', async () => {
  // Too large to stand in the text: 4,500,000 bytes times 1.4 are 6,300,000 letters, and a page
  // has place for 5,000,000.
  const large = Buffer.alloc(4_500_000).toString('base64')
  const { html, fileAttachments, lacks } = await take(
    'pictures',
    page(
      '<img src="cid:logo%40x">Salam<img src="cid:large">5 pieces<img src="cid:phone">',
      picture('logo@x'),
      picture('large', 'image/png', large),
      picture('phone', 'image/heic'),
      picture('invoice', 'application/pdf'),
    ),
  )
  // Only the logo is put in, found although its @ is written as %40. The large one lacks place and
  // HEIC is not among the types shown, so both names stay as they were.
  const shown = `<img src="data:image/png;base64,${png}">Salam<img src="cid:large">5 pieces<img src="cid:phone">`
  expect([html?.trim(), lacks]).toEqual([shown, undefined])
  // The logo is missing here because it stands in the text. That a picture found no place there
  // does not count as something lacking.
  const files = fileAttachments!.map(id => me.get(Files, id)?.name)
  expect(files).toEqual(['photo.png', 'photo.heic', 'file.pdf'])
})

test('what does not come in is told of', async () => {
  // The mail has parts for two files but three names are told, so prices.zip is known by its name
  // alone.
  const files = [picture('1', 'image/png'), picture('2', 'application/zip')]
  const names = ['photo.png', 'plans.zip', 'prices.zip']
  const { fileAttachments, ...email } = await take('cut', page('Salam', ...files).slice(0, -2), me.id, names)
  expect([fileAttachments?.length, email]).toMatchObject([1, { errorLogs: ['plans.zip', 'prices.zip'], lacks: 'end' }])
  // The text is cut from 600,000 letters to 500,000, and that too is told as a missing end.
  expect(await take('long', ['', 'a'.repeat(600_000)])).toMatchObject({ text: 'a'.repeat(500_000), lacks: 'end' })
})

test('a link that opens an account is read by its owner alone, however it comes into a mailbox', async () => {
  const { address } = me.user.emails[0]!
  // Makes the backend write a real mail with a link that works, since a made-up one would open no
  // account and hide nothing.
  await callAs('demo', 'forgotPassword', { email: address })
  const { text, headers } = backend.mailer.outbox.at(-1)!
  const mark = Object.entries(headers!).map(([name, value]) => `${name}: ${value}`)
  const link = text.trim().split('\n').at(-1)!
  const base64 = (lines: string[]) => Buffer.from(lines.join('\r\n')).toString('base64')
  // The mail comes back as a base64 attachment, so the link cannot be read in the source as it
  // stands and is found only once the part is decoded.
  const returned = ['--x', 'Content-Type: message/rfc822', 'Content-Transfer-Encoding: base64', '', base64(['', link])]
  // In the second way the link itself is gone and the headers alone give it away; in the last,
  // those headers have become part of the text.
  const ways = {
    'as we send it': ['', link],
    'with other links, as a filter puts them': [...mark, '', 'https://filter.example/1'],
    'behind a filter': ['', `https://filter.example/?url=${encodeURIComponent(link)}`],
    'given back': page('Not delivered', returned),
    'given back as plain text': ['', 'Not delivered', ...mark],
  }
  for (const [way, lines] of Object.entries(ways)) {
    // The mail is still stored with its subject, so that the reader sees that something came and
    // why it is empty.
    const hidden = { subject: 'Password', text: undefined, html: undefined, fileAttachments: [], lacks: 'account' }
    // Neither the mailbox of the company nor that of a colleague may show it; the owner's own,
    // checked after these, shows it whole.
    for (const owner of [me.tenantId, personOf('newcomer').id])
      expect(await take(`${way} ${owner}`, ['Subject: Password', ...lines], owner), way).toMatchObject(hidden)
    expect((await take(way, lines)).lacks, way).toBeUndefined()
  }
})

test('nobody hides a mail with a mark that he has made up', async () => {
  // Mark and link have the right form but belong to no account, so the mail stays readable.
  const mark = `X-Account-Link: ${'a'.repeat(43)}`
  const link = `https://tolvan.example/reset-password/${'b'.repeat(43)}`
  expect(await take('made up', [mark, '', link], me.tenantId)).toMatchObject({ text: expect.stringContaining(link) })
})

test('what somebody is told by mail comes into his own mailbox alone', async () => {
  const told = (who: string) => [`X-Told-To: ${personalMark(backend, who)['X-Told-To']}`, '', 'A deal was won']
  expect(await take('told', told(me.id))).toMatchObject({ text: 'A deal was won' })
  // Not even an empty record is left: receive stops before it stores anything.
  expect(await take('told to another', told(me.id), me.tenantId)).toEqual({})
  // Changes the sign after the first dot, as \w never matches a hyphen. The mark no longer holds,
  // and the mail is taken in like any other.
  const madeUp = told(me.id).map(line => line.replace(/\.\w/, '.-'))
  expect(await take('told by a stranger', madeUp, me.tenantId)).toMatchObject({ text: 'A deal was won' })
})

const times = (count: number, ...lines: string[]) => Array.from({ length: count }, () => lines).flat()
/**
 * A small mail of 900 parts. Put 150 times into another one, it would be costly to open each; the
 * search for links stops after ten embedded mails.
 */
const emailOfMany = btoa(`Content-Type: multipart/mixed; boundary=y\n\n${'--y\n\n-\n'.repeat(900)}`)

test.each<[what: string, lines: string[]]>([
  [
    'that names its pictures again and again',
    page('<img src="cid:none">'.repeat(200_000), times(900, ...picture('a'))),
  ],
  ['with hundreds of mails in it', page('Salam', times(150, ...picture('a', 'message/rfc822', emailOfMany)))],
])('a mail %s keeps nobody waiting', async (what, lines) => {
  // No time is measured here: a mail that takes too long runs into the time limit of the test.
  expect(await take(what, lines)).toMatchObject({ _id: what })
})

test('a mail that repeats one sign wherever it can keeps nobody waiting', async () => {
  // So many that whatever reads on from each of them would take minutes.
  for (const sign of [' ', '.', '-', '<', '(', '"', '=', '\t', 'a']) {
    // The b that follows each run keeps a pattern from ending there, so one that tries again from
    // every sign would need a million times a million steps.
    const long = sign.repeat(1_000_000)
    const heads = ['Subject', 'To', 'X-Told-To', 'X-Account-Link'].map(name => `${name}: ${long}b`)
    const file = ['--x', `Content-Type: image/png; name="a${long}b"`, `Content-ID: <a${long}b>`, '', png]
    await take(`full of ${sign}`, [...heads, ...page(`<a style="a${long}b">`, file)])
  }
})

test('of a hundred long mails in one second, nobody waits until all are compared', async () => {
  // Name, subject and second are the same for all four mails below, so each finds the earlier ones
  // as possible copies of itself.
  const source = Buffer.from('Message-ID: <one@tea.example>\r\nSubject: Tea\r\n\r\nSalam')
  const entries = vi.spyOn(me, 'entries')
  // Counts how often words were read for a comparison. Storing a mail asks for EmailBodies once by
  // itself, which is taken off again.
  const wordsRead = async (_id: string, away: string[]) => {
    entries.mockClear()
    const known = { _id, userId: me.id, syncedAddress: 'long@tolvan.example', createdAt: new Date(2026, 6, 1) }
    const movedOf = async (emails: StoredEmail[]) => emails.filter(email => away.includes(email._id))
    await receive(me, known, { source, movedOf }, () => {})
    const isStored = me.entries(IncomingEmails).get(_id) !== undefined
    return entries.mock.calls.filter(([kind]) => (kind as object) === EmailBodies).length - Number(isStored)
  }
  // No earlier mail has left its place, so none can be the same one moved, and no words are read.
  for (const _id of ['long1', 'long2', 'long3']) expect(await wordsRead(_id, [])).toBe(0)
  // Of three mails beside it only long2 is away, so one comparison is enough. It has the same
  // words, so its record takes the new place and long4 gets none.
  expect(await wordsRead('long4', ['long2'])).toBe(1)
  expect(me.entries(IncomingEmails).get('long4')).toBeUndefined()
  entries.mockRestore()
})
