/*
 * Keeps one JSON-RPC socket to the server and turns what comes over it into changes of calls.
 * Opening it logs in; request numbers each question and parks its promise until the answer with
 * that number arrives. A message with a method is acknowledged first and then handed to the call
 * that its callID names. When the socket is lost, all open requests fail and a new one is opened
 * after a growing pause, until close() is called.
 */
import { newId } from 'model/platform/ids'
import { VertoCall } from './VertoCall'

/** How a call stands; "ringing" is one that comes in. */
export type VertoState = 'ringing' | 'trying' | 'early' | 'active' | 'held' | 'hangup' | 'destroy'

export interface VertoLogin {
  socketUrl: string
  login: string
  passwd: string
  /** What others see of who calls. */
  callerNumber: string
}

/** What the server tells of a call besides its state. */
export type VertoMessage =
  { kind: 'pvtEvent'; data?: ConferenceEvent } | { kind: 'info'; data: ChatMessage } | { kind: 'display' }

export interface ConferenceEvent {
  action: string
  chatID?: string
  members?: ConferenceMember[]
}
export interface ConferenceMember {
  name: string
  number: string
}
export interface ChatMessage {
  body: string
  from?: string
  from_msg_name?: string
}

/**
 * A socket lost during login is told through onClose alone; onLogin(false) comes only while the
 * connection still stands.
 */
interface VertoHandlers {
  onLogin(isRight: boolean): void
  onClose(): void
  onState(call: VertoCall): void
  onMessage(call: VertoCall, message: VertoMessage): void
}

type Params = Record<string, unknown>

interface Waiting {
  resolve(result: Params): void
  reject(error: unknown): void
}

/**
 * Both in milliseconds. Failed attempts in a row wait 1, 2, 4, 8, 16 and then 30 seconds each
 * time.
 */
const shortestPause = 1_000
const longestPause = 30_000

/** Speaks with a telephony server: JSON-RPC over a socket, which it opens again whenever it is lost. */
export class VertoClient {
  readonly calls = new Map<string, VertoCall>()
  /**
   * Stays the same for the life of the client, so a login after a lost connection carries the same
   * one.
   */
  readonly #sessid = newId()
  readonly #waiting = new Map<number, Waiting>()
  #socket?: WebSocket
  #lastId = 0
  #pause = shortestPause
  #timer?: ReturnType<typeof setTimeout>

  constructor(
    readonly account: VertoLogin,
    readonly on: VertoHandlers,
  ) {
    // Connects at once, but the handlers run only from later socket events, when the caller
    // already has the client in hand.
    this.#open()
  }

  #open() {
    // The handlers below keep their own reference, to tell whether they still belong to the
    // current socket.
    const socket = new WebSocket(this.account.socketUrl)
    this.#socket = socket
    socket.onopen = async () => {
      const { login, passwd } = this.account
      try {
        await this.request('login', { login, passwd })
        this.#pause = shortestPause
        this.on.onLogin(true)
      } catch {
        // Here the login failed because the socket was lost, which says nothing about the
        // password; onclose deals with it.
        if (socket.readyState !== WebSocket.OPEN) return
        // Several wrong passwords in a short time may lock the account.
        this.#pause = longestPause
        this.on.onLogin(false)
      }
    }
    socket.onmessage = ({ data }) => this.#receive(JSON.parse(data))
    socket.onclose = () => {
      // No answer can come over this socket any more, so whoever still waits must be told, or
      // would wait forever.
      for (const { reject } of this.#waiting.values()) reject(new Error('The connection was lost'))
      this.#waiting.clear()
      // close() has emptied #socket before, so an intended end neither calls onClose nor starts
      // the timer.
      if (this.#socket !== socket) return
      this.on.onClose()
      this.#timer = setTimeout(() => this.#open(), this.#pause)
      this.#pause = Math.min(2 * this.#pause, longestPause)
    }
  }

  /** Ends all calls, and does not connect again. */
  close() {
    const socket = this.#socket
    this.#socket = undefined
    // A new attempt may be pending while there is no connection; it would open a socket after the
    // end.
    clearTimeout(this.#timer)
    for (const call of this.calls.values()) void call.hangUp()
    socket?.close()
  }

  /**
   * Nothing is queued: without an open socket the promise is rejected at once, and the caller has
   * to try again himself.
   */
  request(method: string, params: Params): Promise<Params> {
    const id = ++this.#lastId
    return new Promise((resolve, reject) => {
      if (this.#socket?.readyState !== WebSocket.OPEN) return reject(new Error('Not connected'))
      this.#waiting.set(id, { resolve, reject })
      this.#send({ id, method, params: { ...params, sessid: this.#sessid } })
    })
  }

  #send(message: Params) {
    this.#socket?.send(JSON.stringify({ jsonrpc: '2.0', ...message }))
  }

  /**
   * Without a method it is an answer to one of our requests; an id that nobody waits for is
   * ignored.
   */
  #receive({ id, method, params = {}, result, error }: Params) {
    if (typeof method !== 'string') {
      const waiting = this.#waiting.get(Number(id))
      this.#waiting.delete(Number(id))
      if (error) waiting?.reject(error)
      else waiting?.resolve((result ?? {}) as Params)
      return
    }
    // The server wants to know that each of its messages has come.
    this.#send({ id, result: { method } })
    this.#hear(method, params as Params)
  }

  /**
   * An invite for an unknown callID creates a call, one for a known callID renegotiates it.
   * Anything else about an unknown call is dropped.
   */
  #hear(method: string, params: Params) {
    const callID = String(params.callID ?? '')
    const call = this.calls.get(callID)
    const sdp = typeof params.sdp === 'string' ? params.sdp : undefined
    if (method === 'verto.invite' && !call) {
      const caller = String(params.caller_id_number ?? '')
      return this.#add(new VertoCall(this, { callID, number: caller, name: String(params.caller_id_name ?? ''), sdp }))
    }
    if (!call) return
    if (method === 'verto.invite') void call.renegotiate(sdp)
    else if (method === 'verto.ringing') call.stands('early')
    else if (method === 'verto.media') void call.accept(sdp, 'early')
    else if (method === 'verto.answer') void call.accept(sdp, 'active')
    else if (method === 'verto.bye') call.ended()
    else if (method === 'verto.display') {
      // Without a new number the old one stays.
      call.remote_caller_id_number = String(params.display_number ?? call.remote_caller_id_number)
      this.on.onMessage(call, { kind: 'display' })
    } else if (method === 'verto.info') this.on.onMessage(call, { kind: 'info', data: params.msg as ChatMessage })
    else if (method === 'verto.event')
      this.on.onMessage(call, { kind: 'pvtEvent', data: params.pvtData as ConferenceEvent | undefined })
  }

  #add(call: VertoCall) {
    this.calls.set(call.callID, call)
    this.on.onState(call)
  }

  /** Calls somebody; what becomes of it the handlers hear. */
  newCall(number: string): VertoCall {
    const call = new VertoCall(this, { callID: newId(), number })
    // Entered before dialling, since #hear finds by this key the call that an answer belongs to.
    this.calls.set(call.callID, call)
    void call.dial()
    return call
  }
}
