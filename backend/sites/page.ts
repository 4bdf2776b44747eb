import { createHash } from 'node:crypto'
import type { FastifyReply } from 'fastify'
import type { LanguageCode } from 'model/platform/reference'
import { html, Markup } from './html'
import { style } from './style'

interface SitePage {
  status?: number
  language: LanguageCode
  title: string
  body: Markup
  /** The page has to work without it. */
  script?: string
  /** Other sites may show it within a page of theirs. */
  isEmbeddable?: boolean
}

const hashOf = (code: string) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`
const styleHash = hashOf(style)

/**
 * A page for people who have no account: plain markup that needs no script, with headers of its own. It can load nothing,
 * reach us alone, and tells nobody where one came from.
 */
export function sendPage(
  reply: FastifyReply,
  { status = 200, language, title, body, script, isEmbeddable = false }: SitePage,
) {
  const rules = [
    "default-src 'none'",
    `style-src ${styleHash}`,
    "form-action 'self'",
    "base-uri 'none'",
    ...(script ? [`script-src ${hashOf(script)}`, "connect-src 'self'"] : []),
    ...(isEmbeddable ? [] : ["frame-ancestors 'none'"]),
  ]
  const page = html`<!doctype html>
<html lang="${language}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>${new Markup(style)}</style>
<main>${body}</main>
${script && new Markup(`<script>${script}</script>`)}
`
  return reply
    .code(status)
    .headers({
      'content-security-policy': rules.join('; '),
      'referrer-policy': 'no-referrer',
      'x-content-type-options': 'nosniff',
      'cache-control': 'no-store',
    })
    .type('text/html; charset=utf-8')
    .send(page.text)
}
