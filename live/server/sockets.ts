import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { longestMessage } from '../messages'
import type { LiveServer, Session } from './LiveServer'

/** So many bytes, unpacked, are enough to sign in with. */
const longestOfVisitor = 8_000
/** A browser cuts its longest message into fewer parts. Empty ones cost the sender nothing, and everybody else time. */
const mostParts = 200
/** So many milliseconds a stranger has to finish what he began to send. */
export const visitorTimeout = 10_000
/**
 * So often each browser is asked whether it is still there. One that died without a word would go on counting for its
 * owner.
 */
export const pingInterval = 30_000

/** Takes web sockets for a live server. Until somebody has signed in, they may cost next to nothing. */
export function takeSockets<Person>(live: LiveServer<Person>) {
  const server = new WebSocketServer({
    noServer: true,
    // Between two messages of one connection, everybody else is served: a machine sends them without end.
    allowSynchronousEvents: false,
    maxFragments: mostParts,
    // Small changes go out at once: the threshold holds only where no connection keeps what it compressed before.
    perMessageDeflate: { threshold: 4_000, serverNoContextTakeover: true },
  })
  let hasEnded = false
  const heart = new Heart(server)
  return {
    take(request: IncomingMessage, socket: Duplex, head: Buffer, address: string) {
      // A connection that was open before may still ask for a socket.
      if (hasEnded) return void socket.destroy()
      server.handleUpgrade(request, socket, head, client => {
        heart.watch(client)
        const session = live.connect(client, address)
        limitMessages(client, session)
        cutOffUnfinished(client, socket, session)
      })
    },
    end() {
      hasEnded = true
      heart.stop()
      for (const client of server.clients) client.terminate()
    },
  }
}

/** Asks all clients again and again, and cuts off those that say nothing. */
export class Heart {
  readonly #silent = new Set<WebSocket>()
  readonly #timer: NodeJS.Timeout

  constructor(server: WebSocketServer) {
    this.#timer = setInterval(() => {
      for (const client of server.clients) {
        if (this.#silent.has(client)) client.terminate()
        this.#silent.add(client)
        client.ping()
      }
    }, pingInterval).unref()
  }

  watch(client: WebSocket) {
    for (const sign of ['pong', 'message', 'close']) client.on(sign, () => this.#silent.delete(client))
  }

  stop() {
    clearInterval(this.#timer)
  }
}

interface Limited {
  _maxPayload: number
}
interface Innards {
  _receiver: Limited
  _extensions: { 'permessage-deflate'?: Limited }
}

/** The library knows one limit for the whole life of a connection; this one follows who is signed in. */
function limitMessages(client: WebSocket, session: Session<unknown>) {
  const { _receiver, _extensions } = client as unknown as Innards
  const get = () => (session.person ? longestMessage : longestOfVisitor)
  for (const part of [_receiver, _extensions['permessage-deflate']])
    if (part) Object.defineProperty(part, '_maxPayload', { get })
}

function cutOffUnfinished(client: WebSocket, socket: Duplex, session: Session<unknown>) {
  let begun: NodeJS.Timeout | undefined
  const finished = () => {
    clearTimeout(begun)
    begun = undefined
  }
  socket.prependListener('data', () => {
    if (!session.person) begun ??= setTimeout(() => session.person ?? client.terminate(), visitorTimeout)
  })
  client.on('message', finished)
  client.on('close', finished)
}
