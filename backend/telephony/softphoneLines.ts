import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { addressOf } from 'backend/platform/addressOf'
import { Attempts } from 'backend/platform/attempts'
import type { Backend } from 'backend/platform/backend'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { isSameSecret } from 'backend/platform/secrets'
import { Heart } from 'live/server/sockets'
import { countValues } from 'live/wire'
import { type WebSocket, WebSocketServer } from 'ws'
import { z } from 'zod'
import { isSimulated } from './exchanges'
import { isLineOpen, Line } from './softphoneCalls'

/** The company's id stands at its end. */
export const softphonePath = '/verto/socket?company='
/** What two pages tell each other about their lines takes fewer bytes. */
const longestMessage = 100_000
/** They hold long texts, but few of them. */
const mostValues = 1_000
/** In bytes: a page that does not read what it is told is gone. */
const longestBacklog = 1_000_000
const strangerTimeout = 10_000

const guesses = new Attempts(30)

const Message = z.object({
  id: z.number(),
  method: z.string(),
  params: z.record(z.string(), z.unknown()).default({}),
})

/** Stands in for the telephony server of softphones, and speaks to them as such a server does. */
export function takeSoftphones(backend: Backend) {
  // Between two messages of one phone, everybody else is served.
  const server = new WebSocketServer({ noServer: true, maxPayload: longestMessage, allowSynchronousEvents: false })
  // A phone that is gone without a word would go on ringing for nobody.
  const heart = new Heart(server)
  return {
    take(request: IncomingMessage, socket: Duplex, head: Buffer) {
      const company = new URL(request.url ?? '', 'http://any').searchParams.get('company') ?? ''
      server.handleUpgrade(request, socket, head, client => {
        heart.watch(client)
        serve(backend, client, company, addressOf(request))
      })
    },
    end() {
      heart.stop()
      for (const client of server.clients) client.terminate()
    },
  }
}

function serve(backend: Backend, client: WebSocket, company: string, address: string) {
  let line: Line | undefined
  const send = (message: object) => {
    if (client.bufferedAmount > longestBacklog) client.terminate()
    else client.send(JSON.stringify({ jsonrpc: '2.0', ...message }))
  }
  const stranger = setTimeout(() => line ?? client.terminate(), strangerTimeout)
  client.on('error', () => client.terminate())
  client.on('close', () => {
    clearTimeout(stranger)
    if (!backend.store.isClosed) onItsOwn(() => line?.close())
  })
  client.on('message', data => {
    const message = readMessage(data as Buffer)
    // Its answers to our own messages need nothing more.
    if (message) onItsOwn(() => take(message))
  })

  function take({ id, method, params }: z.infer<typeof Message>) {
    const refuse = (text: string) => send({ id, error: { code: -32_000, message: text } })
    if (method === 'login') {
      const extension = guesses.exceeded(address) ? undefined : extensionOf(backend, company, params)
      if (!extension) {
        guesses.add(address)
        return refuse('Authentication Failure')
      }
      line?.close()
      line = new Line(backend, company, extension, (method, params) => send({ id: 0, method, params }))
      return send({ id, result: { message: 'logged in' } })
    }
    if (!line) return refuse('Authentication Required')
    if (!line.isOpen) return client.terminate()
    const result = line.ask(method, params)
    if (result) send({ id, result })
    else refuse('Invalid Call')
  }
}

function readMessage(data: Buffer) {
  if (countValues(data) > mostValues) return undefined
  try {
    return Message.safeParse(JSON.parse(String(data))).data
  } catch {
    return undefined
  }
}

function extensionOf(backend: Backend, company: string, { login, passwd }: Record<string, unknown>) {
  if (typeof login !== 'string' || typeof passwd !== 'string') return undefined
  const settings = backend.store.table(Tenants, '').get(company)?.sipSettings
  if (settings?.provider !== 'sip2' || !isSimulated(settings)) return undefined
  const [username] = login.split('@')
  const identity = settings.identities.find(one => one.username === username)
  if (!identity?.secret || !isSameSecret(identity.secret, passwd)) return undefined
  return isLineOpen(new CompanyMe(backend, company), identity.userId) ? username : undefined
}
