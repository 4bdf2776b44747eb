import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { createServer, type IncomingMessage } from 'node:http'
import type { Socket } from 'node:net'
import { join } from 'node:path'
import serveFolder from '@fastify/static'
import fastify, { type FastifyInstance, type FastifyServerFactory } from 'fastify'
import { mostValues } from 'live/messages'
import { takeSockets, visitorTimeout } from 'live/server/sockets'
import { countValues } from 'live/wire'
import { newChallenge, newWait } from './accounts/captcha'
import { serveFiles } from './files/downloads'
import { isUpload, takeUploads } from './files/uploads'
import { servePayments } from './payments/standIn'
import { addressOf } from './platform/addressOf'
import { serveAuthoriser } from './platform/authoriserStandIn'
import type { Backend } from './platform/backend'
import { packedTexts } from './platform/texts'
import { takeWebHook } from './platform/webHooks'
import { serveCallbackWidget } from './sites/callbackWidget'
import { serveWebForms } from './sites/webForm'
import { serveRecordings } from './telephony/recordings'
import { softphonePath, takeSoftphones } from './telephony/softphoneLines'
import { webHooks } from './webHooks'

/** In bytes. While it is read, everybody waits, so who takes longer ones asks first who sends them. */
const longestOfStranger = 10_000

/** The addresses of this service: the client's files, the texts, and the sockets, routed by their path. */
export async function startHttp(backend: Backend, port = backend.settings.port): Promise<FastifyInstance> {
  const http = fastify({ trustProxy: false, bodyLimit: longestOfStranger, serverFactory: patientServer })
  const { clientDir, host } = backend.settings

  // Files take their time; whatever else somebody sends is short.
  http.addHook('onRequest', ({ raw, url }, _reply, done) => {
    if (!isUpload(backend, url)) {
      const timer = setTimeout(() => raw.complete || raw.destroy(), visitorTimeout).unref()
      // It would keep all that came meanwhile in memory.
      raw.once('close', () => clearTimeout(timer))
    }
    done()
  })
  const readJson = http.getDefaultJsonParser('error', 'error')
  http.addContentTypeParser('application/json', { parseAs: 'buffer' }, (request, body: Buffer, done) => {
    if (countValues(body) > mostValues) done(Object.assign(new Error('Too many values'), { statusCode: 413 }))
    else readJson(request, body.toString(), done)
  })
  http.get('/tap-i18n/:file', ({ params, headers }, reply) => {
    const packed = packedTexts((params as { file: string }).file.replace(/\.json$/, ''))
    if (!packed) return reply.callNotFound()
    reply.headers({ 'cache-control': 'no-cache', etag: packed.etag })
    if (headers['if-none-match']?.includes(packed.etag)) return reply.code(304).send()
    return reply.header('content-encoding', 'gzip').type('application/json').send(packed.texts)
  })
  http.get('/captcha', ({ raw }) => newChallenge(backend.vault, addressOf(raw)))
  http.get('/captcha/wait', ({ raw }) => newWait(backend.vault, addressOf(raw)))
  await http.register(takeUploads, { backend })
  await http.register(serveFiles, { backend })
  await http.register(servePayments, { backend })
  await http.register(serveAuthoriser, { backend })
  await http.register(serveRecordings, { backend })
  for (const webHook of webHooks) takeWebHook(http, backend, webHook)
  await http.register(serveWebForms, { backend })
  await http.register(serveCallbackWidget, { backend })

  const firstPage = join(clientDir, 'index.html')
  // A build that is still going on has the folder, but not the page.
  if (existsSync(firstPage)) {
    const ofPages = pageHeaders(readFileSync(firstPage, 'utf8'))
    await http.register(serveFolder, {
      root: clientDir,
      cacheControl: false,
      preCompressed: true,
      setHeaders(reply, path) {
        // Built files carry their hash in the name; index.html names the newest ones.
        const forever = path.startsWith(join(clientDir, 'assets'))
        reply.header('cache-control', forever ? 'public, max-age=31536000, immutable' : 'no-cache')
        reply.header('x-content-type-options', 'nosniff')
        if (path.endsWith('.html')) reply.headers(ofPages)
      },
    })
    http.setNotFoundHandler(({ method, headers }, reply) => {
      const wantsPage = method === 'GET' && headers.accept?.includes('text/html')
      return wantsPage ? reply.sendFile('index.html') : reply.code(404).send({ error: 'Not found' })
    })
  }

  const sockets = takeSockets(backend.live)
  const softphones = takeSoftphones(backend)
  http.server.on('upgrade', (request, socket, head) => {
    const path = request.url?.split('?')[0]
    if (!isFromOurPages(backend, request)) socket.destroy()
    else if (path === '/live') sockets.take(request, socket, head, addressOf(request))
    else if (path === softphonePath.split('?')[0]) softphones.take(request, socket, head)
    else socket.destroy()
  })
  http.addHook('preClose', async () => {
    sockets.end()
    softphones.end()
    // A running upload would keep the process for minutes; the client goes on with it later.
    http.server.closeAllConnections()
  })

  await http.listen({ host, port })
  return http
}

/** So many questions may come on one connection before the first is answered. */
const mostUnanswered = 5
const unanswered = new WeakMap<Socket, number>()

/** Browsers and proxies wait for an answer. Whoever asks on and on would be served before everybody else: he is cut off. */
const patientServer: FastifyServerFactory = (answer, { keepAliveTimeout, requestTimeout }) => {
  const server = createServer((request, response) => {
    const { socket } = request
    if (socket.destroyed) return
    const count = (unanswered.get(socket) ?? 0) + 1
    if (count > mostUnanswered) return void socket.destroy()
    unanswered.set(socket, count)
    response.once('finish', () => unanswered.set(socket, unanswered.get(socket)! - 1))
    answer(request, response)
  })
  return Object.assign(server, { keepAliveTimeout, requestTimeout })
}

/** What browsers let our own pages do. */
function pageHeaders(page: string) {
  // The page begins with a script of its own, before any file has arrived.
  const own = [...page.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code!).digest('base64')}'`,
  )
  const rules = [
    `script-src ${["'self'", ...own].join(' ')}`,
    // Libraries start theirs from a text that they bring along.
    "worker-src 'self' blob:",
    // Nobody clicks in here through a page that lies over it.
    "frame-ancestors 'self'",
  ]
  return {
    'content-security-policy': rules.join('; '),
    'permissions-policy': 'microphone=(self)',
    'referrer-policy': 'same-origin',
  }
}

/** No other site talks to us in the name of whoever looks at it. Programs name no origin. */
function isFromOurPages({ publicUrl }: Backend, { headers: { origin, host } }: IncomingMessage): boolean {
  if (origin === undefined) return true
  const sender = hostOf(origin)
  return sender !== '' && [host, hostOf(publicUrl)].includes(sender)
}

const hostOf = (url: string) => (URL.canParse(url) ? new URL(url).host : '')
