import { connect, isIPv6, type Socket } from 'node:net'
import { withinTime } from 'backend/platform/mayReach'
import { onItsOwn } from 'backend/platform/onItsOwn'
import type { ManagerEvent } from 'model/telephony/exchangeNews'

/** An exchange that never ends what it says is none. */
const longestMessage = 1_000_000
/** Nor is one that says so much in a short time: all others wait while it is listened to. */
const longestTalk = 5_000_000
const shortTime = 10_000

type Fields = Record<string, string | undefined>

interface Question {
  answer(fields: Fields): void
  refuse(error: Error): void
}

export class Refused extends Error {}

/** Lines of "Name: value" to and from the manager interface of an exchange; an empty one ends each message. */
export class ManagerLine {
  readonly #waiting = new Map<string, Question>()
  #text = ''
  #heard = { since: 0, letters: 0 }
  #lastId = 0

  private constructor(
    private readonly socket: Socket,
    private readonly hear: (event: ManagerEvent) => void,
    onClose: () => void,
  ) {
    socket.setEncoding('utf8').setKeepAlive(true, 30_000).setNoDelay().unref()
    socket.on('data', (text: string) => this.#read(text))
    socket.on('error', () => socket.destroy())
    socket.on('close', () => {
      for (const { refuse } of this.#waiting.values()) refuse(new Error('The line was cut'))
      onClose()
    })
  }

  static async open(
    { address, port }: { address: string; port: number },
    hear: (event: ManagerEvent) => void,
    onClose: () => void,
  ): Promise<ManagerLine> {
    const socket = connect({ host: address, port, family: isIPv6(address) ? 6 : 4 })
    try {
      await withinTime(
        new Promise<void>((open, refuse) => {
          socket.once('connect', open)
          socket.once('error', refuse)
        }),
      )
    } catch (error) {
      socket.destroy()
      throw error
    }
    return new ManagerLine(socket, hear, onClose)
  }

  /** Waits for the exchange, which may say no. */
  async ask(action: string, fields: Fields = {}) {
    const id = fields.ActionID ?? `${++this.#lastId}`
    const asked = new Promise<Fields>((answer, refuse) => this.#waiting.set(id, { answer, refuse }))
    const lines = Object.entries({ Action: action, ActionID: id, ...fields })
      .filter(([, value]) => value !== undefined)
      // Nobody slips in a second action behind a value.
      .map(([name, value]) => `${name}: ${value!.replace(/[\r\n]+/g, ' ')}`)
    this.socket.write(`${lines.join('\r\n')}\r\n\r\n`)
    const { response, message } = await withinTime(asked)
    if (response === 'Error') throw new Refused(message)
  }

  close() {
    this.socket.destroy()
  }

  #read(text: string) {
    if (Date.now() - this.#heard.since > shortTime) this.#heard = { since: Date.now(), letters: 0 }
    this.#heard.letters += text.length
    if (this.#heard.letters > longestTalk) return this.close()
    this.#text += text
    const messages = this.#text.split('\r\n\r\n')
    this.#text = messages.pop()!
    if (this.#text.length > longestMessage) this.socket.destroy()
    for (const message of messages) this.#take(fieldsOf(message))
  }

  #take(fields: Fields) {
    if (fields.event) return onItsOwn(() => this.hear(fields))
    this.#waiting.get(fields.actionid ?? '')?.answer(fields)
    this.#waiting.delete(fields.actionid ?? '')
  }
}

const fieldsOf = (message: string): Fields =>
  Object.fromEntries(
    message
      .split('\r\n')
      .map(line => /^([^:]+): ?(.*)$/.exec(line))
      .flatMap(found => (found ? [[found[1]!.toLowerCase(), found[2]!]] : [])),
  )
