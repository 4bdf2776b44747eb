import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { CallError, lostConnection } from '../CallError'
import {
  type ClientMessage,
  type ErrorMessage,
  type ListChanges,
  longestMessage,
  type ServerMessage,
} from '../messages'
import type { Document } from '../selector'
import { decode, encode } from '../wire'
import type { Collection } from './Collection'

type Status = 'connecting' | 'connected' | 'waiting' | 'offline'

interface ConnectionOptions {
  url: string
  /** Opened before, for the first attempt: it saves the way there. */
  socket?: WebSocket
  collection(name: string): Collection
  /** Signs in again after the socket opened. It sends before it returns: what is asked next is heard after it. */
  resume?(connection: Connection): Promise<void>
  /** The back-end ended the login. */
  signedOut?(reason: string): void
  /** Asked before rows come, go or move in a list that keeps its places. */
  mayMove?(): boolean
}

interface WaitingCall {
  answer(result: unknown): void
  fail(error: CallError): void
}

/** Between two attempts to connect. Times are in milliseconds. */
const longestWait = 30_000
/** Proxies cut off a connection on which nothing was said for a minute. */
const longestSilence = 25_000
/** So many characters at most: before the login is accepted the back-end listens to short messages only. */
const longestAhead = 2_000
const mostTogether = 50
/** So long a ping may take. Networks of phones often die without closing the socket. */
const pingTimeout = 15_000

/** One socket to the back-end: calls, subscriptions, and its own care for staying open. */
export class Connection {
  status: Status = 'connecting'
  retryCount = 0
  /** The back-end has a newer version than this page. */
  isEarlier = false
  /** When the next attempt starts, while the status is "waiting". */
  retryTime?: number

  #socket?: WebSocket
  /** The login has gone out there: lists may follow. */
  #isHeard = false
  /** Since when a ping has waited for any word from the back-end. */
  #pinged?: number
  #lastNumber = 0
  #timer?: ReturnType<typeof setTimeout>
  #ready = newGate()
  readonly #calls = new Map<number, WaitingCall>()
  readonly #subscriptions = observable.map<number, Subscription>([], { deep: false })
  /** Those of which the back-end knows. */
  readonly #asked = new Set<number>()
  /** What is said in one moment shares a frame, and so do the answers: the screen is drawn once for all of them. */
  #outbox: string[] = []

  constructor(readonly options: ConnectionOptions) {
    makeObservable(this, { status: observable, retryCount: observable, retryTime: observable })
    this.#open(options.socket)
    globalThis.window?.addEventListener('online', this.reconnect)
  }

  get connected() {
    return this.status === 'connected'
  }

  /** The back-end is known to be gone. */
  get isLost() {
    return this.retryCount > 0 && !this.connected
  }

  /** Whether some open subscription of this name has brought what there is, be it nothing. */
  hasArrived(name: string) {
    return [...this.#subscriptions.values()].some(subscription => subscription.name === name && subscription.ready)
  }

  /** Tries again at once, without waiting for the countdown; a connection that seems to stand is asked whether it does. */
  reconnect = () => {
    if (this.connected) this.#ping()
    else if (this.#socket?.readyState !== 1) this.#open()
  }

  close() {
    globalThis.window?.removeEventListener('online', this.reconnect)
    clearTimeout(this.#timer)
    runInAction(() => {
      this.status = 'offline'
    })
    this.#socket?.close()
  }

  /** Asks the back-end. Waits while the page is still connecting; fails at once when it is lost. */
  async call(name: string, args: unknown[]): Promise<unknown> {
    if (this.isLost) throw new CallError(lostConnection)
    await this.#ready.opened
    return this.callAhead(name, args)
  }

  /** Only for `resume`: a call that goes out before the connection is ready for others. */
  callAhead(name: string, args: unknown[]): Promise<unknown> {
    const number = ++this.#lastNumber
    const message = { call: number, name, args, ...(this.isEarlier && { isEarlier: true }) }
    // The back-end would cut the connection off.
    if (new Blob([encode(message)]).size > longestMessage) return Promise.reject(new CallError('messageTooLong'))
    return new Promise((answer, fail) => {
      this.#calls.set(number, { answer, fail })
      if (!this.#send(message)) this.#failCalls()
    })
  }

  /** Whoever asks for what is open already shares it. Each has to stop it. */
  subscribe(name: string, args: unknown[]): Subscription {
    const asks = asked(name, args)
    const known = [...this.#subscriptions.values()].find(subscription => subscription.asks === asks)
    if (known) return known.share()
    const number = ++this.#lastNumber
    const subscription = new Subscription(name, args, this.options, () => {
      runInAction(() => this.#subscriptions.delete(number))
      if (this.#asked.delete(number)) this.#send({ unsubscribe: number })
    })
    runInAction(() => this.#subscriptions.set(number, subscription))
    this.#ask()
    return subscription
  }

  /** What the person has just changed of a document, for lists that it has left and where it still stands. */
  correct(id: string, changes: object) {
    runInAction(() => {
      for (const subscription of this.#subscriptions.values()) subscription.correct(id, changes)
    })
  }

  /** Tells the back-end of each subscription that it does not know yet, as soon as it listens. */
  #ask() {
    if (!this.#isHeard) return
    for (const [number, { name, args, asks }] of this.#subscriptions) {
      if (this.#asked.has(number) || (!this.connected && asks.length > longestAhead)) continue
      if (this.#send({ subscribe: number, name, args })) this.#asked.add(number)
    }
  }

  #open(opened?: WebSocket) {
    clearTimeout(this.#timer)
    runInAction(() => {
      this.status = 'connecting'
    })
    // An attempt that hangs makes way for the next one.
    this.#socket?.close()
    const socket = opened && opened.readyState <= opened.OPEN ? opened : new WebSocket(this.options.url)
    this.#socket = socket
    this.#isHeard = false
    this.#asked.clear()
    this.#outbox = []
    this.#pinged = undefined
    let heard = Date.now()
    const pulse = setInterval(() => {
      const now = Date.now()
      const asked = this.#pinged ?? (socket.readyState === socket.CONNECTING ? heard : now)
      if (now - asked >= pingTimeout) ended()
      else if (this.#calls.size > 0 || now - heard > longestSilence) this.#ping()
    }, 5_000)
    const ended = () => {
      clearInterval(pulse)
      // A dead one would wait a minute for the other side's good-bye.
      socket.close()
      if (socket === this.#socket) this.#closed()
    }

    const begin = async () => {
      try {
        const resumed = this.options.resume?.(this)
        this.#isHeard = true
        this.#ask()
        await resumed
      } catch {
        socket.close()
      }
      if (socket.readyState !== socket.OPEN || socket !== this.#socket) return
      runInAction(() => {
        this.status = 'connected'
        this.retryCount = 0
        this.retryTime = undefined
      })
      this.#ask()
      this.#ready.open()
    }
    if (socket.readyState === socket.OPEN) queueMicrotask(begin)
    else socket.onopen = begin
    socket.onmessage = ({ data }) => {
      if (socket !== this.#socket) return
      heard = Date.now()
      this.#pinged = undefined
      this.#receive([decode(String(data)) as ServerMessage | ServerMessage[]].flat())
    }
    socket.onclose = ended
  }

  #closed() {
    this.#socket = undefined
    this.#isHeard = false
    this.#failCalls()
    if (this.status === 'offline') return
    if (this.connected) this.#ready = newGate()
    const wait = Math.min(longestWait, 500 * 2 ** this.retryCount) * (0.8 + Math.random() / 5)
    runInAction(() => {
      this.status = 'waiting'
      this.retryCount++
      this.retryTime = Date.now() + wait
    })
    this.#timer = setTimeout(() => this.#open(), wait)
  }

  #failCalls() {
    const lost = [...this.#calls.values()]
    this.#calls.clear()
    for (const { fail } of lost) fail(new CallError(lostConnection))
  }

  #ping() {
    this.#pinged ??= Date.now()
    this.#send({ ping: this.#pinged })
  }

  #send(message: ClientMessage): boolean {
    if (this.#socket?.readyState !== 1) return false
    if (this.#outbox.length === 0) queueMicrotask(() => this.#post())
    this.#outbox.push(encode(message))
    return true
  }

  #post() {
    while (this.#outbox.length > 0) {
      let [size, count] = [0, 0]
      for (const text of this.#outbox) {
        size += text.length
        if (count > 0 && (size > longestAhead || count === mostTogether)) break
        count++
      }
      const together = this.#outbox.splice(0, count)
      this.#socket?.send(count === 1 ? together[0]! : `[${together}]`)
    }
  }

  #receive = action((messages: ServerMessage[]) => {
    for (const message of messages) this.#take(message)
  })

  #take(message: ServerMessage) {
    if ('answer' in message) {
      const waiting = this.#calls.get(message.answer)
      this.#calls.delete(message.answer)
      if (message.failed) waiting?.fail(toError(message.failed))
      else waiting?.answer(message.result)
    } else if ('lists' in message) this.#subscriptions.get(message.lists)?.receive(message.changes)
    else if ('refused' in message) this.#subscriptions.get(message.refused)?.refuse(toError(message.failed))
    else if ('signedOut' in message) this.options.signedOut?.(message.signedOut)
    else if ('failed' in message) console.error(toError(message.failed))
  }
}

const asked = (name: string, args: unknown[]) => encode([name, args])

/**
 * What stays as it is while somebody works in a list: the places of its rows, or all, where their places hang on what they
 * say.
 */
export type Kept = 'places' | 'all' | false

/** What a list does not show yet: documents that are new or have changed, and how all stand now. */
interface News {
  order: string[]
  documents: Map<string, Document>
}

const untilNextLook = 100

/** What one subscription brought, in its order. */
export class Subscription {
  ready = false
  error?: CallError
  /** How often documents have come, gone or moved since it was ready. */
  moves = 0
  /** The ids of each collection's documents, the main collection first. */
  orders = observable.map<string, string[]>([], { deep: false })
  readonly asks: string
  #holders = 1
  /** What each screen that shows it wants to be kept. */
  readonly #kept = new Map<unknown, Kept>()
  readonly #news = new Map<string, News>()
  #timer?: ReturnType<typeof setTimeout>

  constructor(
    readonly name: string,
    readonly args: unknown[],
    private readonly options: Pick<ConnectionOptions, 'collection' | 'mayMove'>,
    private readonly ended: () => void,
  ) {
    this.asks = asked(name, args)
    makeObservable(this, { ready: observable, error: observableRef, moves: observable })
  }

  get main(): string | undefined {
    return this.orders.keys().next().value
  }

  documents(name = this.main): Document[] {
    if (name === undefined) return []
    const collection = this.options.collection(name)
    return (this.orders.get(name) ?? []).flatMap(id => collection.get(id) ?? [])
  }

  receive(changes: ListChanges[]) {
    const keepsAll = [...this.#kept.values()].includes('all')
    for (const { collection: name, documents, order } of changes) {
      const collection = this.options.collection(name)
      const shown = this.orders.get(name) ?? []
      const isShown = new Set(keepsAll ? [] : shown)
      const news = this.#news.get(name) ?? { order: shown, documents: new Map<string, Document>() }
      if (order) news.order = order
      for (const document of documents) {
        news.documents.delete(document._id)
        if (isShown.has(document._id)) collection.bring(this, document)
        else news.documents.set(document._id, document)
      }
      if (order || news.documents.size > 0) this.#news.set(name, news)
    }
    this.#showNews()
    this.error = undefined
    this.ready = true
  }

  /** Later, while somebody works among the rows that are kept. */
  #showNews() {
    clearTimeout(this.#timer)
    if (this.#news.size === 0) return
    if (this.ready && this.#kept.size > 0 && this.options.mayMove?.() === false) {
      this.#timer = setTimeout(() => runInAction(() => this.#showNews()), untilNextLook)
      return
    }
    for (const [name, { order, documents }] of this.#news) {
      const collection = this.options.collection(name)
      const shown = this.orders.get(name)
      const stays = new Set(order)
      for (const [id, document] of documents) if (stays.has(id)) collection.bring(this, document)
      if (order === shown) continue
      for (const id of shown ?? []) if (!stays.has(id)) collection.drop(this, id)
      this.orders.set(name, order)
      if (this.ready) this.moves++
    }
    this.#news.clear()
  }

  keep(screen: unknown, kept: Kept) {
    if (kept) this.#kept.set(screen, kept)
    else if (this.#kept.delete(screen)) runInAction(() => this.#showNews())
  }

  /** The back-end tells no more of a document that has left the list: whoever changes it while it stands there does. */
  correct(id: string, changes: object) {
    for (const [name, { order }] of this.#news) {
      const collection = this.options.collection(name)
      const document = this.orders.get(name)?.includes(id) && !order.includes(id) && collection.get(id)
      if (document) collection.bring(this, { ...document, ...changes })
    }
  }

  refuse(error: CallError) {
    this.#empty()
    this.error = error
    this.ready = true
  }

  share() {
    this.#holders++
    return this
  }

  /** It ends with the last who holds it, but not before whoever comes next in the same moment could take it over. */
  stop() {
    this.#holders--
    queueMicrotask(() => {
      if (this.#holders > 0) return
      runInAction(() => this.#empty())
      this.ended()
    })
  }

  #empty() {
    clearTimeout(this.#timer)
    this.#news.clear()
    for (const [name, order] of this.orders) {
      const collection = this.options.collection(name)
      for (const id of order) collection.drop(this, id)
    }
    this.orders.clear()
  }
}

function toError({ error, reason }: ErrorMessage) {
  return new CallError(error, reason)
}

function newGate() {
  let open = () => {}
  const opened = new Promise<void>(resolve => {
    open = resolve
  })
  return { opened, open }
}
