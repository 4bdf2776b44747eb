import { isUtf8 } from 'node:buffer'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { MimeNode } from '@zone-eu/mailsplit'
import type { ParsedMail } from 'mailparser'
import { extensionOf } from 'model/files/files'
import { escapeHtml } from 'model/platform/mergeCodes'

export interface EmailFile {
  name: string
  type: string
  /** What the text names it by, to show it there. */
  cid?: string
  content: Buffer
}

/** What a mail says, as plain text and, where any of its words has it, as HTML. */
interface Words {
  text: string
  html?: string
}

interface Part {
  node: MimeNode
  parts: Part[]
  body: Buffer[]
  /** Its end is missing. */
  isBroken?: boolean
}

export interface Contents extends Words {
  /** The heads of the mail and of all its parts. */
  heads: Buffer[]
  files: EmailFile[]
  /** Its end could not be read. */
  isCut: boolean
}

const mostParts = 1_000
const longestHead = 50_000
const longestName = 200
const pieceSize = 500_000
/** In bytes. All others wait while it is read, and nobody reads as much. */
const longestText = 6_000_000

/** A mail that nobody could read would stand before all that come after it. */
export async function parsed(head: Buffer, body?: Buffer, defaultTextCharset?: string): Promise<Partial<ParsedMail>> {
  const { simpleParser } = await import('mailparser')
  const options = { skipTextToHtml: true, skipHtmlToText: true, keepCidLinks: true, defaultTextCharset }
  return simpleParser(Buffer.concat([shortened(head), body ?? Buffer.alloc(0)]), options).catch(() => ({}))
}

/** All others wait while the addresses of a mail are read, and a list may bring a hundred thousand. */
function shortened(head: Buffer): Buffer {
  if (head.length <= longestHead) return head
  const fields = head.toString('latin1').split(/\r?\n(?![ \t])/)
  return Buffer.from(fields.map(cutAtAddress).join('\r\n'), 'latin1')
}

function cutAtAddress(field: string) {
  if (field.length <= longestHead) return field
  const end = field.lastIndexOf(',', longestHead)
  return field.slice(0, end > 0 ? end : longestHead)
}

/** All words of a mail in their order, however its program has mixed plain text and HTML, and all its files. */
export async function contentsOf(source: Buffer, isWhole = true): Promise<Contents> {
  const parts: Part[] = []
  const isRead = (await readParts(source, parts)) && isWhole
  const files: EmailFile[] = []
  const root = parts[0]
  if (!root) return { heads: [], text: source.toString(), files, isCut: !isRead }
  if (!isRead) parts.at(-1)!.isBroken = true
  const charset = parts.map(({ node }) => node.charset).find(Boolean)
  const heads = parts.map(({ node }) => inUnicode(node.getHeaders(), charset))
  const words = await wordsOf(root, files)
  return { heads, ...words, files, isCut: parts.some(({ isBroken }) => isBroken) }
}

/** In these, old programs write that name no letters, or others than they use. */
const oldLetters = 'windows-1251'
/** So much of a text tells what letters it is written in. */
const sampleSize = 100_000

/** Whether most letters but the plain Latin ones are lost: a single one may be broken in any text. */
function isGarbled(text = ''): boolean {
  const [, ...others] = text.slice(0, sampleSize).split(/[^\0-\x7f\ufffd]/)
  const lost = text.slice(0, sampleSize).split('\ufffd').length - 1
  return lost > others.length
}

/** Old programs write names and subjects as they are, in the letters of their text. */
function inUnicode(head: Buffer, charset?: string | false): Buffer {
  if (isUtf8(head)) return head
  const text = decoderOf(charset).decode(head)
  return Buffer.from(isGarbled(text) ? new TextDecoder(oldLetters).decode(head) : text)
}

function decoderOf(charset?: string | false): TextDecoder {
  try {
    // Plain ASCII would stand for the letters of Western Europe.
    return new TextDecoder(charset && !/ascii/i.test(charset) ? charset : undefined)
  } catch {
    return new TextDecoder()
  }
}

/** As it is written, without looking at the rest. */
export function headIn(source: Buffer): Buffer {
  const [head = ''] = source.toString('latin1', 0, longestHead).split(/\r?\n\r?\n/, 1)
  return Buffer.from(head, 'latin1')
}

/** Says whether it came to the end. */
async function readParts(source: Buffer, parts: Part[]): Promise<boolean> {
  const { Splitter } = (await import('@zone-eu/mailsplit')).default
  const splitter = new Splitter({ maxChildNodes: mostParts })
  const known = new Map<MimeNode | false, Part>()
  try {
    splitter.end(source)
    for await (const piece of splitter) {
      // Where a multipart mail turns out to have no parts, what would stand before them is all that it says.
      const isBody = piece.type === 'body' || (piece.type === 'data' && piece.node.multipart)
      if (isBody) known.get(piece.node)?.body.push(piece.value)
      if (piece.type !== 'node') continue
      const part = { node: piece, parts: [], body: [] }
      known.set(piece, part)
      known.get(piece.parentNode)?.parts.push(part)
      parts.push(part)
    }
    return true
  } catch {
    return false
  }
}

async function wordsOf(part: Part, files: EmailFile[]): Promise<Words> {
  const { node, parts, body, isBroken } = part
  const words: Words[] = []
  if (isEmbedded(node)) words.push({ text: await headOf(node) })
  if (parts.length > 0) {
    const found: Words[] = []
    for (const one of parts) if (!isCopy(one.node)) found.push(await wordsOf(one, files))
    words.push(node.multipart === 'alternative' ? richest(found) : joined(found))
  } else if (node.multipart) words.push({ text: Buffer.concat(body).toString() })
  else if (!isFile(node)) words.push(await textOf(part))
  else if (!isBroken) files.push(await fileOf(node, body))
  return joined(words)
}

const isEmbedded = ({ parentNode }: MimeNode) => !!parentNode && parentNode.rfc822
const isOneOf = ({ parentNode }: MimeNode, multipart: string) => !!parentNode && parentNode.multipart === multipart

/** The same words once more, for watches and for programs that would run them. */
const isCopy = (node: MimeNode) =>
  isOneOf(node, 'alternative') && /^text\/(x-amp-html|watch-html|enriched)$/.test(node.contentType || '')

/** Many programs call their files "inline", also those that are text. */
const isFile = (node: MimeNode) =>
  !/^(text(\/(plain|html))?|message\/delivery-status)$/.test(node.contentType || 'text/plain') ||
  !['', 'inline'].includes(node.disposition || '') ||
  (!!node.filename && !isOneOf(node, 'alternative'))

async function textOf(part: Part): Promise<Words> {
  const written = Buffer.concat(part.body)
  const body = written.subarray(0, longestText)
  if (body.length < written.length) part.isBroken = true
  // As a mail of its own, it comes back in the right letters, with its lines put together.
  const head = part.node.getHeaders()
  let { text, html } = await parsed(head, body)
  // Where the head does not name its letters, the page may do it, as for browsers.
  const start = !part.node.charset && html ? html.slice(0, 1_000) : ''
  const [, charset] = /<meta[^>]+charset=["']?([\w-]+)/i.exec(start) ?? []
  if (charset) ({ text, html } = await parsed(head, body, charset))
  if (isGarbled(html || text)) ({ text, html } = await parsed(withoutCharset(head), body, oldLetters))
  return { text: text ?? (html ? '' : body.toString()), html: html || undefined }
}

const withoutCharset = (head: Buffer) =>
  Buffer.from(head.toString('latin1').replace(/;\s*charset\s*=\s*("[^"]*"|[^\s;]*)/gi, ''), 'latin1')

/** What stands above a mail that another one brings along, with a line between them. */
async function headOf(node: MimeNode) {
  const { from, to, date, subject } = await parsed(inUnicode(node.getHeaders(), node.charset))
  const receivers = [to ?? []].flat().map(({ text }) => text)
  const lines = { From: from?.text, To: receivers.join(', '), Date: date?.toUTCString(), Subject: subject }
  const written = Object.entries(lines).flatMap(([name, value]) => (value ? `${name}: ${value}\n` : []))
  return `\n${written.join('')}`
}

/** Between two of them, everybody else is served. */
async function* inPieces(written: Buffer) {
  for (let from = 0; from < written.length; from += pieceSize) {
    yield written.subarray(from, from + pieceSize)
    await nextTurn()
  }
}

async function fileOf(node: MimeNode, body: Buffer[]): Promise<EmailFile> {
  const written = Buffer.concat(body)
  const content = await buffer(Readable.from(inPieces(written)).pipe(node.getDecoder())).catch(() => written)
  const [cid] = node.headers ? node.headers.getDecoded('content-id') : []
  return {
    name: await nameOf(node, content),
    type: node.contentType || '',
    cid: cid?.value.trim().replace(/^<|>$/g, ''),
    content,
  }
}

const extensions: Record<string, string> = {
  plain: 'txt',
  calendar: 'ics',
  rfc822: 'eml',
  jpeg: 'jpg',
  vcard: 'vcf',
  'pgp-signature': 'asc',
}

/** One that its device can open. */
async function nameOf(node: MimeNode, content: Buffer): Promise<string> {
  const { contentType } = node
  const isRaw = !isUtf8(node.getHeaders()) && /^[\0-\xff]*$/.test(node.filename || '')
  const filename = isRaw ? inUnicode(Buffer.from(node.filename || '', 'latin1')).toString() : node.filename
  if (filename && extensionOf(filename)) return filename.slice(-longestName)
  const [kind = '', form = ''] = (contentType || '').split('/')
  const other = ['text', 'message'].includes(kind) ? 'txt' : undefined
  const extension = extensions[form] ?? (/^\w{2,4}$/.test(form) ? form : other)
  const name = filename ? filename.slice(0, longestName) : await usualName(kind, form, content)
  return extension ? `${name}.${extension}` : name
}

async function usualName(kind: string, form: string, content: Buffer) {
  if (form === 'calendar') return 'invite'
  if (form !== 'rfc822') return kind === 'image' ? 'photo' : 'file'
  const { subject } = await parsed(inUnicode(headIn(content)))
  return subject?.replace(/[\\/:*?"<>|\s]+/g, ' ').slice(0, longestName) || 'email'
}

function joined(words: Words[]): Words {
  const text = words.flatMap(one => one.text || []).join('\n')
  if (!words.some(({ html }) => html)) return { text }
  return { text, html: words.flatMap(one => one.html ?? (one.text.trim() ? pageOf(one.text) : [])).join('\n') }
}

const pageOf = (text: string) => `<div style="white-space:pre-wrap">${escapeHtml(text)}</div>`

/** Of several forms of the same words, those with HTML, unless only the others say anything. */
function richest(forms: Words[]): Words {
  const { text } = joined(forms.filter(({ html }) => !html))
  const { html = '' } = joined(forms.filter(({ html }) => html))
  return text.trim() && !isSeen(html) ? { text } : { text, html }
}

/** Whether a page has anything but empty lines and styles. */
function isSeen(html: string): boolean {
  let closing = ''
  return html.split('<').some((piece, index) => {
    const tag = /^\/?\w*/.exec(piece)![0].toLowerCase()
    if (closing && tag !== closing) return false
    closing = ['style', 'title'].includes(tag) ? `/${tag}` : ''
    const words = index === 0 ? piece : piece.slice(piece.indexOf('>') + 1)
    return tag === 'img' || (!closing && /\S/.test(words.replaceAll('&nbsp;', '')))
  })
}
