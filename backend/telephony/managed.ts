import type { Backend } from 'backend/platform/backend'
import { mayReach } from 'backend/platform/mayReach'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { numberSaid, withCountrySign } from 'model/platform/phones'
import type { CallQueueRecord } from 'model/telephony/calls'
import { type ManagerEvent, managerNews } from 'model/telephony/exchangeNews'
import type { SipSettings } from 'model/telephony/sipSettings'
import type { Exchange } from './exchange'
import { AmiConnections, CallQueues } from './kinds'
import { ManagerLine, Refused } from './managerLine'
import { endCalls, leaveCall, tellCall } from './runningCalls'

/** A restart takes some seconds: it is tried again at once, and then less and less often. */
const pauses = { first: 1_000, longest: 60_000 }
/** A line that goes sooner has not come back. */
const stable = 10_000
/** More people and channels than any exchange has. */
const mostNoted = 10_000
/** What calls of extensions go through at the exchange, and where its rules for them stand. */
const phone = (extension: string) => `SIP/${extension}`
const dialPlan = { Context: 'from-internal', Priority: '1' }

/** The lines to the exchanges of all companies. */
const connections = new WeakMap<Backend, Map<string, Connection>>()

const connectionsOf = (backend: Backend) => {
  const known = connections.get(backend) ?? new Map<string, Connection>()
  connections.set(backend, known)
  return known
}

/** A company's own exchange, which is told by its manager interface what to do and tells by it what happens. */
export const managed: Exchange = {
  async dial(me, extension, number, typed) {
    const name = newId()
    const company = new CompanyMe(me.backend, me.tenantId)
    tellCall(company, extension, { name, state: 'callStatusConnecting', about: { isIncoming: false, number: typed } })
    try {
      await askExchange(me, 'Originate', {
        Channel: phone(extension),
        Exten: number,
        ...dialPlan,
        CallerID: extension,
        ChannelId: name,
        ActionID: name,
        Async: 'true',
      })
    } catch (error) {
      tellCall(company, extension, { name, outcome: 'failed' })
      throw error
    }
  },
  async hangUp(me, extension, call) {
    // It may be out of reach.
    if (call.channel) await askExchange(me, 'Hangup', { Channel: call.channel }).catch(console.warn)
    leaveCall(me, extension, call)
  },
  async queue(me, extension, queue, joins) {
    await askExchange(me, joins ? 'QueueAdd' : 'QueueRemove', { Queue: queue, Interface: phone(extension) })
  },
}

async function askExchange(me: Me, ...asked: Parameters<ManagerLine['ask']>) {
  const line = connectionsOf(me.backend).get(me.tenantId)?.line
  if (!line) throw new CallError('telephony.notConnected')
  try {
    await line.ask(...asked)
  } catch (error) {
    throw error instanceof Refused ? new CallError('telephony.refused') : error
  }
}

/** Connects the exchange of a company anew, or gives it up. */
export function connectManaged(me: Me, settings: SipSettings | undefined, heardUntil: Date) {
  const known = connectionsOf(me.backend)
  known.get(me.tenantId)?.close()
  known.delete(me.tenantId)
  if (settings) known.set(me.tenantId, new Connection(new CompanyMe(me.backend, me.tenantId), settings, heardUntil))
}

function problemOf(error: unknown): string {
  if (error instanceof Refused) return 'refused'
  const isForbidden = error instanceof CallError && error.error === TolvanErrorReasons.hostNotAllowed
  return isForbidden ? 'notAllowed' : 'notReached'
}

class Connection {
  line?: ManagerLine
  #isClosed = false
  #timer?: NodeJS.Timeout
  #openedAt = 0
  /** Since there was a stable line. */
  #failures = 0
  #queuesAsked = false
  #noted = 0
  #queues = new Map<string, CallQueueRecord>()
  /** Channels that the exchange has told us of since it was asked for them. */
  #channels = new Set<string>()

  constructor(
    private readonly me: Me,
    private readonly settings: SipSettings,
    /** While there is no line: since when calls have gone on unheard. */
    private heardUntil: Date,
  ) {
    void this.#open()
  }

  close() {
    this.#isClosed = true
    clearTimeout(this.#timer)
    this.line?.close()
  }

  get #isOver() {
    return this.#isClosed || this.me.backend.store.isClosed
  }

  async #open() {
    const { server = '', sipRegistrar } = this.settings
    let line: ManagerLine | undefined
    try {
      const address = await mayReach(this.me.backend, server)
      line = await ManagerLine.open(
        { address, port: Number(sipRegistrar?.port) },
        event => this.#isOver || this.#hear(event),
        () => this.#lost(line),
      )
      await line.ask('Login', {
        Username: sipRegistrar?.apiusername,
        Secret: sipRegistrar?.apisecret,
        EventMask: 'call,agent',
      })
      if (this.#isOver) return line.close()
      this.line = line
      this.#openedAt = Date.now()
      this.#tell()
      this.#channels.clear()
      // Calls are followed all the same where it does not say which ones go on.
      line.ask('CoreShowChannels').catch(console.warn)
      this.#askForQueues()
    } catch (error) {
      line?.close()
      if (this.#isOver) return
      const problem = problemOf(error)
      this.#tell(problem)
      this.#tryAgain(problem)
    }
  }

  #lost(line?: ManagerLine) {
    if (this.#isOver || !line || this.line !== line) return
    this.line = undefined
    this.heardUntil = new Date()
    if (Date.now() - this.#openedAt > stable) this.#failures = 0
    this.#tell('lost')
    this.#tryAgain('lost')
  }

  #tryAgain(problem: string) {
    const pause = Math.min(pauses.longest, pauses.first * 2 ** this.#failures++)
    clearTimeout(this.#timer)
    // Several wrong passwords in a short time may lock the account.
    this.#timer = setTimeout(() => void this.#open(), problem === 'refused' ? pauses.longest : pause).unref()
  }

  /** Everybody's phone panel says why nobody can be called. */
  #tell(errorMessage?: string) {
    const document = { _id: 'exchange', connectionResult: { success: !errorMessage, errorMessage } }
    const { database } = this.me.backend.store
    onItsOwn(() => this.me.transaction(() => database.put(this.me.table(AmiConnections), document)))
  }

  #hear(event: ManagerEvent) {
    const { me } = this
    // The phone of somebody who wanted to call could not be reached: there never was a channel.
    const isFailed = event.event === 'OriginateResponse' && event.response === 'Failure'
    for (const { username } of me.tenant.sipSettings?.identities ?? []) {
      const news = isFailed ? { name: event.actionid ?? '', outcome: 'failed' as const } : managerNews(event, username)
      if (news) tellCall(me, username, news)
    }
    if (event.event === 'CoreShowChannel') {
      if (this.#channels.size < mostNoted) this.#channels.add(event.uniqueid ?? '')
    } else if (event.event === 'CoreShowChannelsComplete') this.#endForgotten()
    else if (event.event === 'QueueStatusComplete') this.#storeQueues()
    else if (/^Queue(Params|Member|Entry)$/.test(event.event ?? '')) this.#noteQueue(event)
    else if (/^Queue(Caller|Member)/.test(event.event ?? '')) this.#askForQueues()
  }

  /** Calls whose end was told while the line was cut. */
  #endForgotten() {
    endCalls(this.me, (_extension, { names }) => !names.some(name => this.#channels.has(name)), this.heardUntil)
  }

  /** Asks once for many changes. */
  #askForQueues() {
    if (this.#queuesAsked) return
    this.#queuesAsked = true
    setTimeout(() => {
      this.#queuesAsked = false
      this.#queues.clear()
      this.#noted = 0
      this.line?.ask('QueueStatus').catch(console.warn)
    }, 200).unref()
  }

  #noteQueue(event: ManagerEvent) {
    const { queue = '', uniqueid = '', calleridnum, location = '', membership } = event
    if (!queue.trim()) return
    const now = new Date()
    if (++this.#noted > mostNoted) return
    const noted = this.#queues.get(queue) ?? { _id: queue, members: [], callers: [], createdAt: now }
    this.#queues.set(queue, noted)
    const extension = /\/(\w+)/.exec(location)?.[1]
    if (event.event === 'QueueMember' && extension)
      noted.members.push({ extension, membership, status: Number(event.status ?? 0), updatedAt: now })
    if (event.event === 'QueueEntry')
      noted.callers.push({ uniqueId: uniqueid, number: numberSaid(withCountrySign(calleridnum)), addedAt: now })
  }

  #storeQueues() {
    const { me } = this
    const { database } = me.backend.store
    const shown = ({ members, callers }: CallQueueRecord) => [
      members.map(({ extension, membership }) => [extension, membership]),
      callers.map(({ uniqueId }) => uniqueId),
    ]
    me.transaction(() => {
      for (const old of me.find(CallQueues)) if (!this.#queues.has(old._id)) me.remove(CallQueues, old._id)
      for (const queue of this.#queues.values()) {
        const old = me.get(CallQueues, queue._id)
        if (!old || !isSame(shown(old), shown(queue))) database.put(me.table(CallQueues), queue)
      }
    })
  }
}
