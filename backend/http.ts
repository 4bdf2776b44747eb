import { existsSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { join } from 'node:path'
import serveFolder from '@fastify/static'
import fastify, { type FastifyInstance } from 'fastify'
import { WebSocketServer } from 'ws'
import { newChallenge, newWait } from './accounts/captcha'
import { serveFiles } from './files/downloads'
import { takeUploads } from './files/uploads'
import type { Backend } from './platform/backend'
import { textTable } from './platform/texts'

/** Longer frames are cut off by the socket itself; shorter ones that are still too long get an answer. */
const longestFrame = 16_000_000

/** The addresses of this service: the client's files, the texts, and the sockets, routed by their path. */
export async function startHttp(backend: Backend, port = backend.settings.port): Promise<FastifyInstance> {
  const http = fastify({ trustProxy: false })
  const { clientDir, host } = backend.settings

  http.get('/tap-i18n/:file', ({ params }, reply) => {
    const table = textTable((params as { file: string }).file.replace(/\.json$/, ''))
    return table ? reply.header('cache-control', 'no-cache').send(table) : reply.callNotFound()
  })
  http.get('/captcha', () => newChallenge(backend.vault))
  http.get('/captcha/wait', ({ raw }) => newWait(backend.vault, addressOf(raw)))
  await http.register(takeUploads, { backend })
  await http.register(serveFiles, { backend })

  if (existsSync(clientDir)) {
    await http.register(serveFolder, {
      root: clientDir,
      cacheControl: false,
      preCompressed: true,
      setHeaders(reply, path) {
        // Built files carry their hash in the name; index.html names the newest ones.
        const forever = path.startsWith(join(clientDir, 'assets'))
        reply.header('cache-control', forever ? 'public, max-age=31536000, immutable' : 'no-cache')
        // Nobody clicks in here through a page that lies over it.
        reply.header('content-security-policy', "frame-ancestors 'self'")
      },
    })
    http.setNotFoundHandler(({ method, headers }, reply) => {
      const wantsPage = method === 'GET' && headers.accept?.includes('text/html')
      return wantsPage ? reply.sendFile('index.html') : reply.code(404).send({ error: 'Not found' })
    })
  }

  const live = new WebSocketServer({
    noServer: true,
    maxPayload: longestFrame,
    // One message a turn: thousands from one browser keep nobody else waiting.
    allowSynchronousEvents: false,
    // Small changes go out at once: the threshold holds only where no connection keeps what it compressed before.
    perMessageDeflate: { threshold: 4_000, serverNoContextTakeover: true },
  })
  http.server.on('upgrade', (request, socket, head) => {
    if (request.url?.split('?')[0] !== '/live') return socket.destroy()
    live.handleUpgrade(request, socket, head, client => backend.live.connect(client, addressOf(request)))
  })
  http.addHook('preClose', async () => {
    for (const client of live.clients) client.terminate()
    // A running upload would keep the process for minutes; the client goes on with it later.
    http.server.closeAllConnections()
  })

  await http.listen({ host, port })
  return http
}

/**
 * Against whom wrong passwords count. Through a proxy on this machine, as https needs one, everybody would have the same
 * address; it names the real one last.
 */
function addressOf({ socket: { remoteAddress = '' }, headers }: IncomingMessage): string {
  const isLocal = /^(::ffff:)?127\.|^::1$/.test(remoteAddress)
  const behind =
    isLocal &&
    String(headers['x-forwarded-for'] ?? '')
      .split(',')
      .at(-1)!
      .trim()
  return behind || remoteAddress
}
