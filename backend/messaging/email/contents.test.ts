/*
 * Writes small mails as strings, hands their bytes to contentsOf and compares the words, file
 * names, heads and isCut that come back. Single parts come from plain, html and file, and
 * multipart wraps them, so that a row of a table reads like the tree of a mail. The first table is
 * about structure, the second about old letters; a source without its end and a broken byte have
 * tests of their own. No test leaves anything behind for another.
 */
import { expect, test } from 'vitest'
import { contentsOf } from './contents'

const boundaries = 'abcdefgh'

/** A part with others in it, each with a boundary of its own. */
const multipart = (kind: string, ...parts: string[]) => {
  // The first boundary in a part's source is its outermost one, as its head comes first; a part
  // without any gives '-', which indexOf answers with -1. Around plain parts the depth is thus -1
  // and the boundary a; around a part with boundary=a it is 0 and the boundary b. The -1 in front
  // keeps a call without parts from ending at -Infinity.
  const depth = Math.max(-1, ...parts.map(part => boundaries.indexOf(/boundary=(.)/.exec(part)?.[1] ?? '-')))
  const boundary = boundaries[depth + 1]
  return `Content-Type: multipart/${kind}; boundary=${boundary}\n\n${parts.map(part => `--${boundary}\n${part}\n`).join('')}--${boundary}--`
}
const plain = (text: string, more = '') => `Content-Type: text/plain; charset=utf-8${more}\n\n${text}`
const html = (text: string, more = '') => `Content-Type: text/html; charset=utf-8${more}\n\n${text}`
const file = (type: string, more = '') => `Content-Type: ${type}\nContent-Transfer-Encoding: base64${more}\n\nU2FsYW0=`
/**
 * Begins with a line break because it is put right behind a header line as "more", before the
 * empty line that ends the head.
 */
const inline = (name: string) => `\nContent-Disposition: inline; filename="${name}"`

/**
 * Tags turn into spaces, not into nothing, so that the words of neighbouring parts stay apart.
 */
const seen = (page = '') =>
  page
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

// A file without a name gets one from its type: text/calendar becomes invite.ics. A mail that
// comes as a file takes its subject, in which the slash of "Qaimə 5/6" turns into a space.
test.each<[who: string, source: string, words: string, files: string[]]>([
  ['somebody who writes plain text', plain('Salam'), 'Salam', []],
  ['a program that names no type', '\nSalam', 'Salam', []],
  [
    'a phone, with photos between the words',
    multipart(
      'mixed',
      plain('Salam, bax:'),
      file('image/jpeg', inline('IMG_1.jpeg')),
      plain('Sifariş: 5 ədəd'),
      file('image/heic', inline('IMG_2.heic')),
      plain('050 123 45 67'),
    ),
    'Salam, bax: Sifariş: 5 ədəd 050 123 45 67',
    ['IMG_1.jpeg', 'IMG_2.heic'],
  ],
  [
    'Apple Mail, whose file stands in the HTML form alone',
    multipart(
      'alternative',
      plain('Qaimə: ödəyin'),
      multipart('mixed', html('<p>Qaimə:</p>'), file('application/pdf', inline('qaime.pdf')), html('<p>ödəyin</p>')),
    ),
    'Qaimə: ödəyin',
    ['qaime.pdf'],
  ],
  [
    'Outlook, with an invitation to a meeting',
    multipart('alternative', plain('Görüş'), html('<p>Görüş</p>'), file('text/calendar; method=REQUEST')),
    'Görüş',
    ['invite.ics'],
  ],
  [
    'mutt, with a mail in HTML that is passed on',
    multipart(
      'mixed',
      plain('Bu gün təsdiqləyin'),
      `Content-Type: message/rfc822\nContent-Disposition: inline\n\nFrom: leyla@tea.example\nSubject: Sifariş\n${html('<b>5 ədəd</b>')}`,
    ),
    'Bu gün təsdiqləyin From: leyla@tea.example Subject: Sifariş 5 ədəd',
    [],
  ],
  [
    'a firm whose filter puts a warning before and a signature behind',
    multipart(
      'mixed',
      plain('[Kənardan]'),
      multipart('alternative', plain('Salam'), html('<p>Salam</p>')),
      html('<i>MMC</i>'),
    ),
    '[Kənardan] Salam MMC',
    [],
  ],
  [
    "a bank's program, which calls its files inline",
    multipart(
      'mixed',
      html('<p>Çıxarış əlavədədir</p>'),
      plain('1CClientBankExchange', inline('kl_to_1c.txt')),
      html('<table></table>', inline('report.html')),
    ),
    'Çıxarış əlavədədir',
    ['kl_to_1c.txt', 'report.html'],
  ],
  [
    'a mail server that gives a mail back',
    multipart(
      'report',
      plain('Not delivered'),
      'Content-Type: message/delivery-status\n\nStatus: 5.1.1',
      'Content-Type: message/rfc822\n\nSubject: Qaimə 5/6\n\nSalam',
    ),
    'Not delivered Status: 5.1.1',
    ['Qaimə 5 6.eml'],
  ],
  [
    'a newsletter with copies for other programs',
    multipart('alternative', plain('Endirim'), file('text/x-amp-html'), html('<p>Endirim</p>')),
    'Endirim',
    [],
  ],
  [
    'a program whose HTML says nothing',
    multipart('alternative', plain('Salam'), html('<html><style><!-- p{} --></style><p>&nbsp;</p></html>')),
    'Salam',
    [],
  ],
  [
    'a scanner that names no file',
    multipart('mixed', file('image/jpeg'), file('application/pdf')),
    '',
    ['photo.jpg', 'file.pdf'],
  ],
  ['a program that forgets its boundary', 'Content-Type: multipart/mixed\n\nSalam', 'Salam', []],
])('all comes in of a mail by %s', async (_who, source, words, names) => {
  const contents = await contentsOf(Buffer.from(`${source}\n`))
  expect(seen(contents.html ?? contents.text)).toBe(words)
  expect(contents.files.map(({ name }) => name)).toEqual(names)
  // Holds for the mail without a boundary too: a multipart without parts is read as text, not as
  // one cut short.
  expect(contents.isCut).toBe(false)
})

test('where the end is missing, so is the file that it belongs to, and no other', async () => {
  const source = multipart(
    'mixed',
    plain('Salam'),
    file('application/zip', inline('1.zip')),
    file('application/zip', inline('2.zip')),
  )
  // Twelve characters are the closing --a--, the line break before it and six of the eight
  // characters of the last body. Passing false marks the last part as broken, and wordsOf then
  // leaves its file out.
  const { files, isCut } = await contentsOf(Buffer.from(source.slice(0, -12)), false)
  expect([files.map(({ name, content }) => [name, String(content)]), isCut]).toEqual([[['1.zip', 'Salam']], true])
})

// Written as latin1, each letter is one byte: Ï is 0xCF, which windows-1251 reads as П. Where no
// usable name is given, decoding as UTF-8 loses these letters, and isGarbled then leads to
// windows-1251.
test.each([
  ['its head', 'Subject: Ïðèâåò\nContent-Type: text/html; charset=windows-1251\n\n<p>Ïðèâåò</p>'],
  ['its page', 'Content-Type: text/html\n\n<meta charset="windows-1251"><p>Ïðèâåò</p>'],
  ['nothing', 'Subject: Ïðèâåò\n\nÏðèâåò'],
  ['nothing', `Content-Type: text/html\nContent-Transfer-Encoding: base64\n\n${btoa('<p>Ïðèâåò</p>')}`],
  ['nothing', 'Content-Type: message/rfc822\n\nSubject: Ïðèâåò\n\nSalam'],
  [
    'nothing',
    multipart('mixed', 'Content-Type: message/rfc822\nContent-Disposition: inline\n\nSubject: Ïðèâåò\n\nSalam'),
  ],
  ['nothing', file('application/pdf', inline('Ïðèâåò.pdf'))],
  ['a wrong name', 'Subject: Ïðèâåò\nContent-Type: text/plain; charset=us-ascii\n\nÏðèâåò'],
  ['a wrong name', 'Subject: Ïðèâåò\nContent-Type: text/plain; charset="utf-8"\n\nÏðèâåò'],
  ['a name that nobody knows', 'Subject: Ïðèâåò\nContent-Type: text/plain; charset=unknown-8bit\n\nÏðèâåò'],
])('a mail whose letters are named by %s can be read', async (_place, source) => {
  // These bytes mean other letters there.
  const { heads, html, text, files } = await contentsOf(Buffer.from(source, 'latin1'))
  // One place left in the wrong letters adds a second member to the set and fails the test. Where
  // nothing is found, match gives null and the set stays empty, which fails as well.
  const found = `${heads} ${html ?? text} ${files.map(({ name }) => name)}`.match(/Привет|Ïðèâåò|\ufffd/g)
  expect([...new Set(found)]).toEqual(['Привет'])
})

test('a broken letter takes no other one with it', async () => {
  const words = 'Hörmətli müştəri'
  // In UTF-8 this last letter is the bytes C3 89; without the 89, the C3 cannot be decoded.
  const source = Buffer.from(`Subject: ${words}\u00c9\n\n${words}\u00c9`)
  // Half of the last letter of each.
  const broken = Buffer.from(source.toString('latin1').replaceAll('\u00c3\u0089', '\u00c3'), 'latin1')
  // One letter is lost against five whole ones outside ASCII (ö, ə, ü, ş, ə), so isGarbled says no
  // and the text stays UTF-8.
  const { heads, text } = await contentsOf(broken)
  expect([String(heads[0]).trim(), text]).toEqual([`Subject: ${words}\ufffd`, `${words}\ufffd`])
})
