import { setImmediate as nextTurn } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import { CallError } from '../CallError'
import { isSame } from '../merge'
import type { ClientMessage, ErrorMessage, ListChanges, ServerMessage } from '../messages'
import type { Document } from '../selector'
import { countValues, decode, encode } from '../wire'
import { Owners } from './Owners'
import { type Change, noteReads, Reads } from './reads'

export type Lists = Record<string, readonly Document[]>

/** What stands behind the socket. `Person` is what the back-end remembers of the one at the other end. */
export interface Host<Person> {
  call(session: Session<Person>, name: string, args: unknown[]): unknown
  /** Synchronous, so that all it reads can be noted. */
  publish(session: Session<Person>, name: string, args: unknown[]): Lists
  /** For errors that are nobody's refusal but a fault of ours. */
  unexpected(error: unknown): void
  /** What people are told about such a fault, where there is more to say than that it happened. */
  explain?(error: unknown): CallError | undefined
  /** The same for all windows of one person. */
  idOf(person: Person): string
}

// What one person may have open in all his windows together, or what all visitors of one address may.

/** When there are more, the oldest ends. */
const mostConnections = 100
/** In bytes. Who reads slower is cut off; his client reconnects and starts afresh. */
const longestBacklog = 32_000_000
/** A page has some dozens open, with short arguments. All are kept and worked out for as long as it is connected. */
const mostSubscriptions = 1_000
const longestSubscription = 50_000

/** The largest forms have some thousands. */
const mostValues = 50_000
/** So many milliseconds go into news for others before the next calls are answered. */
const workSlice = 8

export class LiveServer<Person> {
  readonly sessions = new Set<Session<Person>>()
  readonly #owners = new Owners<Session<Person>>()
  /** Who has news to get, the longest waiting first: while changes keep coming, nobody is left out. */
  readonly #waiting = new Set<Session<Person>>()
  #scheduled = false

  constructor(readonly host: Host<Person>) {}

  connect(socket: WebSocket, address: string): Session<Person> {
    const session = new Session<Person>(this.host, socket, address, this.#owners, () => this.#schedule())
    this.sessions.add(session)
    socket.on('message', data => session.receive(data as Buffer))
    socket.on('close', () => {
      this.sessions.delete(session)
      this.#waiting.delete(session)
      session.leave()
    })
    socket.on('error', () => socket.terminate())
    return session
  }

  /** Brings every open subscription up to date that had read what changed. */
  changed(changes: Change[]) {
    for (const session of this.sessions) if (session.mark(changes)) this.#waiting.add(session)
    this.#schedule()
  }

  /** Brings up to date what has grown old by itself; to be called again and again. */
  tick() {
    const now = Date.now()
    for (const session of this.sessions) if (session.markOld(now)) this.#waiting.add(session)
    this.#schedule()
  }

  #schedule() {
    if (this.#scheduled) return
    this.#scheduled = true
    setImmediate(() => {
      this.#scheduled = false
      const stop = performance.now() + workSlice
      for (const session of this.#waiting) {
        // Until it has taken the last news, the next ones gather.
        if (session.isSending) continue
        this.#waiting.delete(session)
        if (!session.flush(stop)) this.#waiting.add(session)
        if (performance.now() > stop) return this.#schedule()
      }
    })
  }
}

interface LiveQuery {
  name: string
  args: unknown[]
  reads: Reads
  sent: Map<string, { order: string[]; documents: Map<string, Document> }>
}

export class Session<Person> {
  #person?: Person
  readonly #queries = new Map<number, LiveQuery>()
  readonly #due = new Set<number>()
  #news: ServerMessage[] = []
  #sending = 0

  constructor(
    private readonly host: Host<Person>,
    private readonly socket: WebSocket,
    readonly address: string,
    private readonly owners = new Owners<Session<Person>>(),
    private readonly onSent = () => {},
  ) {
    this.#join()
  }

  /** No longer counts for its owner. */
  leave() {
    this.owners.remove(this.#owner, this)
  }

  #end() {
    this.leave()
    this.socket.terminate()
  }

  get person() {
    return this.#person
  }

  get #owner() {
    return this.#person ? `person ${this.host.idOf(this.#person)}` : `address ${this.address}`
  }

  /** Something is still on its way out. */
  get isSending() {
    return this.#sending > 0
  }

  get #backlog() {
    return this.socket.bufferedAmount
  }

  #join() {
    // Somebody may be gone before his password was checked.
    if (this.socket.readyState !== this.socket.OPEN) return
    this.owners.add(this.#owner, this)
    const windows = this.owners.of(this.#owner)
    if (windows.length > mostConnections) windows[0]!.#end()
  }

  /** Whoever signs in or out sees other things: every subscription is worked out again. */
  set person(person: Person | undefined) {
    this.#tellNews()
    this.leave()
    this.#person = person
    this.#join()
    for (const number of this.#queries.keys()) this.#due.add(number)
    this.flush()
  }

  signOut(reason: string) {
    this.person = undefined
    this.#send({ signedOut: reason })
  }

  /** Notes what has to be worked out again, and tells whether there is any. */
  mark(changes: Change[]): boolean {
    for (const [number, query] of this.#queries)
      if (!this.#due.has(number) && query.reads.touchedBy(changes)) this.#due.add(number)
    return this.#due.size > 0
  }

  /** The same for what was worked out for a time that is over now. */
  markOld(now: number): boolean {
    for (const [number, { reads }] of this.#queries) if (reads.until <= now) this.#due.add(number)
    return this.#due.size > 0
  }

  /**
   * All that a change means to this session goes out in one frame: fewer writes, and no screen that is half new. `false`
   * when the time was up before: the next call goes on.
   */
  flush(stop = Number.POSITIVE_INFINITY): boolean {
    for (const number of this.#due) {
      this.#due.delete(number)
      this.#news.push(...this.#refresh(number))
      if (this.#due.size > 0 && performance.now() > stop) return false
    }
    this.#tellNews()
    return true
  }

  #tellNews() {
    const news = this.#news.splice(0)
    if (news.length > 0) this.#send(...news)
  }

  receive(data: Buffer) {
    let message: ClientMessage
    try {
      if (countValues(data) > mostValues) throw new Error('too many values')
      message = checked(decode(data.toString()))
    } catch {
      return this.#send({ failed: { error: 'badMessage', reason: 'This is no message that the server knows' } })
    }
    if ('call' in message) this.#call(message)
    else if ('subscribe' in message) {
      const { subscribe: number, name, args } = message
      const open = this.owners.of(this.#owner).reduce((sum, window) => sum + window.#queries.size, 0)
      if (open >= mostSubscriptions || data.length > longestSubscription)
        return this.#send({ refused: number, failed: { error: 'tooMuchOpen', reason: 'Subscriptions are limited' } })
      this.#queries.set(number, { name, args, reads: new Reads(), sent: new Map() })
      this.#due.add(number)
      this.flush()
    } else if ('unsubscribe' in message) this.#queries.delete(message.unsubscribe)
    else this.#send({ pong: message.ping })
  }

  async #call({ call, name, args }: Extract<ClientMessage, { call: number }>) {
    let answer: ServerMessage
    try {
      answer = { answer: call, result: await this.host.call(this, name, args) }
    } catch (error) {
      answer = { answer: call, failed: this.#explain(error) }
    }
    await this.#catchUp()
    this.#send(answer)
  }

  /** What a call changed reaches its caller before the answer does; what others go on changing holds up neither. */
  async #catchUp() {
    let stop = performance.now() + workSlice
    for (const number of [...this.#due]) {
      if (this.#due.delete(number)) this.#news.push(...this.#refresh(number))
      if (performance.now() < stop) continue
      await nextTurn()
      stop = performance.now() + workSlice
    }
    this.#tellNews()
  }

  #refresh(number: number): ServerMessage[] {
    const query = this.#queries.get(number)
    if (!query) return []
    query.reads = new Reads()
    let lists: Lists
    try {
      lists = noteReads(query.reads, () => this.host.publish(this, query.name, query.args))
    } catch (error) {
      query.sent.clear()
      return [{ refused: number, failed: this.#explain(error) }]
    }
    const isFirst = query.sent.size === 0
    const changes = Object.entries(lists).flatMap(([name, documents]) => listChanges(query, name, documents))
    return isFirst || changes.length > 0 ? [{ lists: number, changes }] : []
  }

  #explain(error: unknown): ErrorMessage {
    if (!(error instanceof CallError)) this.host.unexpected(error)
    const refusal = error instanceof CallError ? error : this.host.explain?.(error)
    return refusal ? { error: refusal.error, reason: refusal.reason } : { error: 500, reason: 'Internal server error' }
  }

  #send(...messages: ServerMessage[]) {
    const windows = this.owners.of(this.#owner).sort((one, other) => other.#backlog - one.#backlog)
    if (windows.reduce((sum, window) => sum + window.#backlog, 0) > longestBacklog) windows[0]!.#end()
    if (this.socket.readyState !== this.socket.OPEN) return
    this.#sending++
    try {
      this.socket.send(encode(messages.length === 1 ? messages[0] : messages), () => {
        this.#sending--
        if (this.#sending === 0) this.onSent()
      })
    } catch (error) {
      // Longer than any text can be. Nobody else may lose his connection over it.
      this.host.unexpected(error)
      this.socket.terminate()
    }
  }
}

function listChanges(query: LiveQuery, collection: string, documents: readonly Document[]): ListChanges[] {
  const before = query.sent.get(collection)
  const order = documents.map(document => document._id)
  const news = documents.filter(document => {
    const sent = before?.documents.get(document._id)
    return !sent || !isSame(sent, document)
  })
  query.sent.set(collection, { order, documents: new Map(documents.map(document => [document._id, document])) })
  const reordered =
    !before || order.length !== before.order.length || order.some((id, place) => id !== before.order[place])
  if (!reordered && news.length === 0) return []
  return [{ collection, documents: news, ...(reordered && { order }) }]
}

function checked(message: unknown): ClientMessage {
  const { call, subscribe, unsubscribe, ping, name, args } = message as Record<string, unknown>
  const asks = typeof (call ?? subscribe) === 'number' && typeof name === 'string' && Array.isArray(args)
  if (asks || typeof unsubscribe === 'number' || typeof ping === 'number') return message as ClientMessage
  throw new Error('bad message')
}
