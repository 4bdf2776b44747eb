import type { WebSocket } from 'ws'
import { CallError } from '../CallError'
import { isSame } from '../merge'
import { type ClientMessage, type ErrorMessage, type ListChanges, mostValues, type ServerMessage } from '../messages'
import type { Document } from '../selector'
import { countValues, decode, encode } from '../wire'
import { FairQueue } from './FairQueue'
import { Owners } from './Owners'
import { type Change, noteReads, Reads } from './reads'
import { Asked } from './steps'

export type Lists = Record<string, readonly Document[]>

/** What stands behind the socket. `Person` is what the back-end remembers of the one at the other end. */
interface Host<Person> {
  call(session: Session<Person>, name: string, args: unknown[], isEarlier?: boolean): unknown
  /** Synchronous, so that all it reads can be noted. */
  publish(session: Session<Person>, name: string, args: unknown[]): Lists
  /** For errors that are nobody's refusal but a fault of ours. */
  unexpected(error: unknown): void
  /** What people are told about such a fault, where there is more to say than that it happened. */
  explain?(error: unknown): CallError | undefined
  /** All windows of one person have the same. */
  idOf(person: Person): string
}

// What one person may have open in all his windows together, or what all visitors of one address may.

/** When there are more, the oldest ends that asks for nothing, else the oldest that waits for no answer. */
const mostConnections = 100
/** So many milliseconds somebody has who has just come, before he counts as one who asks for nothing. */
const timeToAsk = 2_000
/** Who leaves more bytes unread is cut off; his client reconnects and starts afresh. */
const longestBacklog = 32_000_000
/** A page has some dozens open, with short arguments. All are kept and worked out for as long as it is connected. */
const mostSubscriptions = 1_000
const longestSubscription = 50_000

/** One frame has no more. */
const mostMessages = 100
/** In bytes, the calls of a window that wait for their turn. */
const longestLine = 100_000

export class LiveServer<Person> {
  readonly sessions = new Set<Session<Person>>()
  readonly #owners = new Owners<Session<Person>>()
  readonly #queue = new FairQueue()

  constructor(readonly host: Host<Person>) {}

  connect(socket: WebSocket, address: string): Session<Person> {
    const session = new Session<Person>(this.host, socket, address, this.#owners, this.#queue)
    this.sessions.add(session)
    socket.on('message', data => session.receive(data as Buffer))
    socket.on('close', () => {
      this.sessions.delete(session)
      session.close()
    })
    socket.on('error', () => socket.terminate())
    return session
  }

  /** Brings every open subscription up to date that had read what changed. */
  changed(changes: Change[]) {
    for (const session of this.sessions) session.mark(changes)
  }

  /** Brings up to date what has grown old by itself; to be called again and again. */
  tick() {
    const now = Date.now()
    for (const session of this.sessions) session.markOld(now)
  }
}

interface LiveQuery {
  name: string
  args: unknown[]
  reads: Reads
  sent: Map<string, { order: string[]; documents: Map<string, Document> }>
  /** While it is being worked out. */
  asked?: Asked<Lists>
}

export class Session<Person> {
  #person?: Person
  readonly #queries = new Map<number, LiveQuery>()
  /** What has to be worked out again. */
  readonly #due = new Set<number>()
  /** The part of it whose news go out next, in one frame: no screen is half new, and what changes meanwhile comes after. */
  #round: number[] = []
  /** Each list tells what is new since its last news, so all go out in the order in which they were worked out. */
  #news: ServerMessage[] = []
  #isWorking = false
  #sending = 0
  /** In bytes, the calls that are not carried out yet. */
  #unread = 0
  #unanswered = 0
  readonly #begun = Date.now()
  /** What the call that runs right now has changed for its caller. */
  #touched?: Set<number>

  constructor(
    private readonly host: Host<Person>,
    private readonly socket: WebSocket,
    readonly address: string,
    private readonly owners = new Owners<Session<Person>>(),
    private readonly queue = new FairQueue(),
  ) {
    this.#join()
  }

  /** No longer counts for its owner. */
  #leave() {
    this.owners.remove(this.#owner, this)
  }

  /** Calls that have come are still carried out. */
  close() {
    this.#leave()
    this.#queries.clear()
  }

  #end() {
    this.#leave()
    this.socket.terminate()
  }

  get person() {
    return this.#person
  }

  get #owner() {
    return this.#person ? `person ${this.host.idOf(this.#person)}` : `address ${this.address}`
  }

  get #backlog() {
    return this.socket.bufferedAmount
  }

  #join() {
    // Somebody may be gone before his password was checked.
    if (this.socket.readyState !== this.socket.OPEN) return
    this.owners.add(this.#owner, this)
    const windows = this.owners.of(this.#owner)
    if (windows.length <= mostConnections) return
    // Whoever signs in may have a neighbour who opens them without end.
    const others = windows.filter(window => window !== this)
    const idle = others.find(window => window.#isIdle) ?? others.find(window => window.#unanswered === 0)
    ;(idle ?? windows[0]!).#end()
  }

  get #isIdle() {
    return this.#unanswered + this.#queries.size === 0 && Date.now() - this.#begun >= timeToAsk
  }

  /** Whoever signs in or out sees other things: every subscription is worked out again. */
  set person(person: Person | undefined) {
    this.#tellNews()
    this.#leave()
    this.#person = person
    this.#join()
    for (const number of this.#queries.keys()) this.#markDue(number)
    this.#bringNews()
  }

  signOut(reason: string) {
    this.person = undefined
    this.flush()
    this.#send({ signedOut: reason })
  }

  mark(changes: Change[]) {
    for (const [number, { reads }] of this.#queries)
      if ((this.#touched || !this.#due.has(number)) && reads.touchedBy(changes)) this.#markDue(number)
    this.#bringNews()
  }

  /** The same for what was worked out for a time that is over now. */
  markOld(now: number) {
    for (const [number, { reads }] of this.#queries) if (reads.until <= now) this.#markDue(number)
    this.#bringNews()
  }

  #markDue(number: number) {
    this.#due.add(number)
    this.#touched?.add(number)
  }

  /** Until the last news are out, the next ones gather. */
  #bringNews() {
    if (this.#isWorking || this.#due.size === 0 || this.#sending > 0) return
    this.#isWorking = true
    this.queue.add(this.#owner, stop => {
      if (!this.flush(stop)) return false
      this.#isWorking = false
      this.#bringNews()
      return true
    })
  }

  /** Works out all that is due and sends it; `false` when the time was up before: the next call goes on. */
  flush(stop = Number.POSITIVE_INFINITY): boolean {
    if (this.#round.length === 0) this.#round = [...this.#due]
    return this.#workOff(this.#round, stop)
  }

  #workOff(round: number[], stop: number): boolean {
    while (round.length > 0) {
      if (this.#due.has(round[0]!) && !this.#refresh(round[0]!, stop)) return false
      round.shift()
      if (round.length > 0 && performance.now() >= stop) return false
    }
    this.#tellNews()
    return true
  }

  #tellNews() {
    if (this.#news.length > 0) this.#send(...this.#news.splice(0))
  }

  receive(data: Buffer) {
    let messages: ClientMessage[]
    try {
      if (countValues(data) > mostValues) throw new Error('too many values')
      messages = [decode(data.toString())].flat().map(checked)
      if (messages.length > mostMessages) throw new Error('too many messages')
    } catch {
      return this.#send({ failed: { error: 'badMessage', reason: 'This is no message that the server knows' } })
    }
    for (const message of messages) this.#take(message, data.length / messages.length)
  }

  #take(message: ClientMessage, size: number) {
    if ('call' in message) this.#call(message, size)
    else if ('subscribe' in message) {
      const { subscribe: number, name, args } = message
      const open = this.owners.of(this.#owner).reduce((sum, window) => sum + window.#queries.size, 0)
      if (open >= mostSubscriptions || size > longestSubscription)
        return this.#send({ refused: number, failed: { error: 'tooMuchOpen', reason: 'Subscriptions are limited' } })
      this.#queries.set(number, { name, args, reads: new Reads(), sent: new Map() })
      this.#due.add(number)
      this.#bringNews()
    } else if ('unsubscribe' in message) this.#queries.delete(message.unsubscribe)
    else this.#send({ pong: message.ping })
  }

  #call({ call, name, args, isEarlier }: Extract<ClientMessage, { call: number }>, size: number) {
    const asked = new Asked(() => this.host.call(this, name, args, isEarlier))
    const succeeded = (result: unknown): ServerMessage => ({ answer: call, result })
    const failed = (error: unknown): ServerMessage => ({ answer: call, failed: this.#explain(error) })
    this.#noteUnread(size)
    this.#unanswered++
    this.queue.add(this.#owner, stop => {
      const touched = new Set<number>()
      this.#touched = touched
      try {
        const ended = asked.goOn(stop)
        if (!ended) return false
        const { result } = ended
        if (result instanceof Promise) result.then(succeeded, failed).then(answer => this.#answer(answer, this.#due))
        else this.#answer(succeeded(result), touched)
      } catch (error) {
        this.#answer(failed(error), touched)
      } finally {
        this.#touched = undefined
      }
      this.#noteUnread(-size)
      return true
    })
  }

  /** Whoever sends more than is carried out has to wait. */
  #noteUnread(size: number) {
    const wasBehind = this.#unread > longestLine
    this.#unread += size
    const isBehind = this.#unread > longestLine
    if (isBehind && !wasBehind) this.socket.pause()
    if (wasBehind && !isBehind) this.socket.resume()
  }

  /** What a call has changed reaches its caller before the answer does; what others go on changing holds up neither. */
  #answer(answer: ServerMessage, changed: Iterable<number>) {
    const round = [...changed]
    this.queue.add(this.#owner, stop => {
      if (!this.#workOff(round, stop)) return false
      this.#send(answer)
      this.#unanswered--
      return true
    })
  }

  /** `false` when the time was up before it was worked out. */
  #refresh(number: number, stop: number): boolean {
    const query = this.#queries.get(number)
    if (query) {
      query.asked ??= new Asked(() => {
        query.reads = new Reads()
        return noteReads(query.reads, () => this.host.publish(this, query.name, query.args))
      })
      try {
        const ended = query.asked.goOn(stop)
        if (!ended) return false
        const isFirst = query.sent.size === 0
        const changes = Object.entries(ended.result).flatMap(([name, documents]) => listChanges(query, name, documents))
        if (isFirst || changes.length > 0) this.#news.push({ lists: number, changes })
      } catch (error) {
        query.sent.clear()
        this.#news.push({ refused: number, failed: this.#explain(error) })
      }
      query.asked = undefined
    }
    this.#due.delete(number)
    return true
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
        if (this.#sending === 0) this.#bringNews()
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
    !before || order.length !== before.order.length || order.some((id, index) => id !== before.order[index])
  if (!reordered && news.length === 0) return []
  return [{ collection, documents: news, ...(reordered && { order }) }]
}

function checked(message: unknown): ClientMessage {
  const { call, subscribe, unsubscribe, ping, name, args } = message as Record<string, unknown>
  const asks = typeof (call ?? subscribe) === 'number' && typeof name === 'string' && Array.isArray(args)
  if (asks || typeof unsubscribe === 'number' || typeof ping === 'number') return message as ClientMessage
  throw new Error('bad message')
}
