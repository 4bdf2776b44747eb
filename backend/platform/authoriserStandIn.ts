/*
 * Lets the whole authorisation run with no outside service. `pageFor` gives the address of the
 * route that `serveAuthoriser` adds, and that page links back to `returnTo` with either a code or
 * an error. Nothing is remembered in between: the code carries the account and a signature, which
 * `authorisationFor` works out again with the same vault.
 */
import type { FastifyInstance } from 'fastify'
import { escapeHtml } from 'model/platform/mergeCodes'
import type { Authoriser, AuthoriserRequest } from './authoriser'
import type { Backend } from './backend'
import { isSameSecret, newToken } from './secrets'
import { textIn } from './texts'

const path = '/authorise'
const unnamed = 'account@service.example'

/**
 * Both the page and `authorisationFor` sign through this, since a code is accepted only when the
 * two results agree.
 */
const mark = ({ vault }: Backend, account: string) => vault.sign(`authorised ${account}`)

/** Stands in for outside services: a page of ours that asks, and tokens that open nothing. */
export const authoriserStandIn: Authoriser = {
  // The default matters here, since `URLSearchParams` would write a missing account as the word
  // "undefined".
  pageFor: ({ state, returnTo, account = unnamed }, { publicUrl }) =>
    `${publicUrl}${path}?${new URLSearchParams({ state, returnTo, account })}`,
  async authorisationFor(code, _returnTo, backend) {
    // A code is the account, one space and the signature, so an account must not contain a space
    // itself.
    const [account = '', signature] = code.split(' ')
    if (!isSameSecret(signature, mark(backend, account))) throw new Error('No such code was given')
    return { account, accessToken: newToken(), refreshToken: newToken() }
  },
}

export async function serveAuthoriser(http: FastifyInstance, { backend }: { backend: Backend }) {
  http.get(path, ({ query, headers }, reply) => {
    // Sent twice, one of them would be a list.
    const isPlain = Object.values(query as object).every(value => typeof value === 'string')
    const { state = '', returnTo = '', account = unnamed } = query as Partial<AuthoriserRequest>
    // Nobody is led to other sites from here.
    if (!isPlain || !returnTo.startsWith(`${backend.publicUrl}/`)) return reply.callNotFound()
    const back = (answer: Record<string, string>) => {
      const url = new URL(returnTo)
      // `set` keeps what the address already asks for, such as `tab=company`, and `state` comes
      // last so that no answer can replace it.
      for (const [name, value] of Object.entries({ ...answer, state })) url.searchParams.set(name, value)
      return escapeHtml(url.href)
    }
    // Only the beginning of the header counts: "ru-RU,en" gives Russian, "de,ru" gives English.
    const say = textIn(/^(az|ru)/.exec(headers['accept-language'] ?? '')?.[1] ?? 'en')
    // The text is split before it is escaped, and the account is escaped on its own when it is put
    // in between.
    const [before = '', after = ''] = say('authorisation.ask').split('__account__').map(escapeHtml)
    return reply
      .headers({
        'content-security-policy': "default-src 'none'; frame-ancestors 'none'",
        'referrer-policy': 'no-referrer',
      })
      .type('text/html; charset=utf-8')
      .send(
        [
          '<!doctype html><meta name="viewport" content="width=device-width"><title>Tolvan</title>',
          `<h1>${before}${escapeHtml(account)}${after}</h1>`,
          `<p>${escapeHtml(say('authorisation.simulated'))}</p>`,
          `<p><a id="allow" href="${back({ code: `${account} ${mark(backend, account)}` })}">${escapeHtml(say('authorisation.allow'))}</a></p>`,
          `<p><a id="deny" href="${back({ error: 'access_denied' })}">${escapeHtml(say('authorisation.deny'))}</a></p>`,
        ].join('\n'),
      )
  })
}
