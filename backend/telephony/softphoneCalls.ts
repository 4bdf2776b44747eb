import type { Backend } from 'backend/platform/backend'
import { worksHere } from 'backend/platform/caretakers'
import { Users } from 'backend/platform/kinds'
import { CompanyMe, Me } from 'backend/platform/me'
import { fullName } from 'model/accounts/userHelpers'
import { newId } from 'model/platform/ids'
import { dialledNumbers } from 'model/platform/phones'
import type { CallState } from 'model/telephony/followCalls'
import type { CallDisposition } from 'model/telephony/telephony'
import { z } from 'zod'
import { tellCall } from './runningCalls'
import { customersOf, later, mark } from './simulated'

type Params = Record<string, unknown>

const word = z.string().max(200).default('')
/** What a page may say with its questions. */
const Asked = z.object({
  sdp: z.string().default(''),
  dialogParams: z.object({ callID: word, destination_number: word }).optional(),
  action: word,
  destination: word,
  msg: z.object({ body: z.string() }).optional(),
})

/** One window has no more at one time. */
const mostCalls = 20
const conferences = /^3\d{3}$/

/** All pages that are signed in. */
const linesOf = new WeakMap<Backend, Set<Line>>()

/** Whoever has left calls nobody; a line may also be nobody's. */
export const isLineOpen = (me: Me, ownerId: string | undefined) => !ownerId || worksHere(me, ownerId)

/** A softphone that is signed in. Its owner may have several, in several windows. */
export class Line {
  readonly legs = new Map<string, Leg>()
  /** Who has signed in with it. */
  readonly ownerId: string | undefined
  readonly #all: Set<Line>

  constructor(
    readonly backend: Backend,
    readonly company: string,
    readonly extension: string,
    readonly send: (method: string, params: Params) => void,
  ) {
    this.ownerId = this.#identity?.userId
    this.#all = linesOf.get(backend) ?? new Set()
    linesOf.set(backend, this.#all.add(this))
  }

  close() {
    this.#all.delete(this)
    for (const leg of this.legs.values()) leg.isGone()
  }

  phonesOf = (extension: string) =>
    [...this.#all].filter(line => line.company === this.company && line.extension === extension && line.isOpen)

  /** As long as the company has such phones, and the extension is his who signed in and works there. */
  get isOpen(): boolean {
    const identity = this.#identity
    if (!identity || identity.userId !== this.ownerId) return false
    return isLineOpen(new CompanyMe(this.backend, this.company), identity.userId)
  }

  get #identity() {
    const { sipSettings } = new CompanyMe(this.backend, this.company).tenant
    if (sipSettings?.provider !== 'sip2') return undefined
    return sipSettings.identities.find(({ username }) => username === this.extension)
  }

  get owner(): string {
    const user = this.backend.store.table(Users, '').get(this.ownerId ?? '')
    return user ? fullName(user) : ''
  }

  /** What the page asks for; no answer where there is no such call. */
  ask(question: string, asked: z.input<typeof Asked>): Params | undefined {
    const { success, data } = Asked.safeParse(asked)
    if (!success) return undefined
    const { sdp, dialogParams, action, destination, msg } = data
    const { callID: id = '', destination_number: number = '' } = dialogParams ?? {}
    const leg = this.legs.get(id)
    if (question === 'verto.invite' && id && !leg && this.legs.size < mostCalls) {
      const call = new Leg(this, id, number, false)
      call.tell('callStatusRinging')
      // The page has to know first that there is a call.
      later(this.backend, 0, () => call.dial(sdp))
    } else if (!leg) return undefined
    else if (question === 'verto.answer') leg.answer(sdp)
    else if (question === 'verto.bye') leg.end(leg.isRinging ? 'busy' : undefined)
    else if (question === 'verto.info' && msg) leg.room?.say(leg, msg.body)
    else if (question === 'verto.modify' && action === 'toggleHold') return { callID: id, ...leg.toggleHold() }
    else if (question === 'verto.modify' && action === 'transfer' && !leg.transfer(destination)) return undefined
    return { callID: id }
  }
}

/**
 * What one page has of a call. The sound goes from page to page: only what they offer and answer for it passes through
 * here. Customers are made up, so there is no leg for them.
 */
class Leg {
  partner?: Leg
  room?: Room
  isAnswered = false
  /** The phones that ring for a call, each of which knows the others. */
  #phones: Leg[] = []
  #offer = ''
  /** Whose line the page is being asked to take. */
  #asker?: Leg
  #isHeld = false
  #hasEnded = false

  constructor(
    readonly line: Line,
    private readonly id: string,
    private readonly number: string,
    private readonly isIncoming: boolean,
    /** All windows of one person share it. */
    private readonly name = mark + newId(),
  ) {
    line.legs.set(id, this)
  }

  get isRinging() {
    return this.isIncoming && !this.isAnswered
  }

  send(method: string, params: Params = {}) {
    this.line.send(method, { callID: this.id, ...params })
  }

  tell(state?: CallState, outcome?: CallDisposition) {
    const { number, isIncoming, name } = this
    const { backend, company, extension } = this.line
    const about = state && { about: { isIncoming, ...(number && { number }) } }
    tellCall(new CompanyMe(backend, company), extension, { name, state, outcome, ...about })
  }

  dial(offer: string) {
    const { line, number } = this
    this.#offer = offer
    if (conferences.test(number)) return Room.at(line, number).join(this, offer)
    if (number === line.extension) {
      this.end()
      return letCustomersCall(line)
    }
    const phones = line.phonesOf(number)
    this.send('verto.ringing')
    if (phones.length > 0) return ring(phones, line, this)
    const failures: Record<string, CallDisposition> = { 6: 'busy', 7: 'noAnswer', 8: 'failed' }
    const failure = failures[number.at(-1) ?? '']
    later(line.backend, 3, () => (failure ? this.end(failure) : this.take(withoutSound(offer))))
  }

  /** Rings, with what the caller offers; without an offer the page makes one when it answers. */
  ring(phones: Leg[], from: { number: string; name: string }, caller?: Leg) {
    this.partner = caller
    this.#phones = phones
    const sdp = caller && !caller.isAnswered ? caller.#offer : undefined
    this.send('verto.invite', { caller_id_number: from.number, caller_id_name: from.name, sdp })
  }

  awaits(phones: Leg[]) {
    this.#phones = phones
  }

  /** Somebody talks to it from now on. */
  take(sdp?: string) {
    if (this.#hasEnded) return
    this.isAnswered = true
    this.#phones = []
    this.tell('callStatusInCall')
    if (sdp) this.send('verto.answer', { sdp })
  }

  answer(sdp: string) {
    if (this.#asker) {
      this.#asker.send('verto.answer', { sdp })
      this.#asker = undefined
      return
    }
    if (this.isAnswered) return
    for (const other of this.#phones) if (other !== this) other.#finish()
    this.take()
    const caller = this.partner
    if (!caller) return this.send('verto.answer', { sdp: withoutSound(sdp) })
    caller.partner = this
    if (!caller.isAnswered) return caller.take(sdp)
    caller.send('verto.display', { display_number: this.line.extension })
    caller.offer(sdp, this)
  }

  /** The call goes on with somebody else's line. */
  offer(sdp: string, asker: Leg) {
    this.#asker = asker
    this.send('verto.invite', { sdp })
  }

  toggleHold() {
    this.#isHeld = !this.#isHeld
    this.tell(this.#isHeld ? 'callStatusOnHold' : 'callStatusInCall')
    return { holdState: this.#isHeld ? 'held' : 'active' }
  }

  /** The other side goes on with a colleague, and this one is through. Nobody else can be reached from here. */
  transfer(destination: string): boolean {
    const { partner, line, number } = this
    const phones = line.phonesOf(destination)
    if (phones.length === 0) return false
    this.partner = undefined
    if (partner) ring(phones, partner.line, partner)
    else ring(phones, { extension: number, owner: '' })
    this.end()
    return true
  }

  end(outcome?: CallDisposition) {
    const others = [this.partner, ...this.#phones]
    for (const leg of [this, ...others])
      if (leg && !leg.#hasEnded) {
        leg.tell(undefined, outcome)
        leg.#finish()
      }
  }

  /** Its window was closed. It may ring on in another one. */
  isGone() {
    const ringsElsewhere = this.isRinging && this.#phones.some(other => other !== this && !other.#hasEnded)
    if (ringsElsewhere) this.#finish()
    else this.end()
  }

  #finish() {
    this.#hasEnded = true
    this.line.legs.delete(this.id)
    this.room?.leave(this)
    this.send('verto.bye', { cause: 'NORMAL_CLEARING' })
  }
}

/** Rings at all windows of somebody. */
function ring(phones: Line[], from: Pick<Line, 'extension' | 'owner'>, caller?: Leg) {
  const name = mark + newId()
  const legs = phones.map(phone => new Leg(phone, newId(), from.extension, true, name))
  caller?.awaits(legs)
  legs[0]!.tell('callStatusRingRing')
  for (const leg of legs) leg.ring(legs, { number: from.extension, name: from.owner }, caller)
  // A customer gives up after a while.
  if (!caller) later(phones[0]!.backend, 60, () => legs.every(leg => leg.isRinging) && legs[0]!.end())
}

/** Somebody dials himself: one customer calls, and another while he may be talking to the first. */
function letCustomersCall({ backend, extension, ownerId, phonesOf }: Line) {
  // Nobody's customers know a line that nobody has.
  if (!ownerId) return
  for (const [index, number] of customersOf(new Me(backend, ownerId)).slice(0, 2).entries())
    later(backend, 3 + 12 * index, () => {
      const phones = phonesOf(extension)
      if (phones.length > 0) ring(phones, { extension: dialledNumbers(number)[0] ?? '', owner: '' })
    })
}

const roomsOf = new WeakMap<Backend, Map<string, Room>>()

/** Two who are in it hear each other. For more, a real server would have to mix what they say. */
class Room {
  readonly #members = new Set<Leg>()
  readonly #names = new Map<Leg, { name: string; number: string }>()
  /** Who has nobody to talk to yet. */
  #alone?: Leg

  constructor(private readonly number: string) {}

  static at({ backend, company }: Line, number: string): Room {
    const rooms = roomsOf.get(backend) ?? new Map<string, Room>()
    roomsOf.set(backend, rooms)
    const place = `${company} ${number}`
    const room = rooms.get(place) ?? new Room(number)
    rooms.set(place, room)
    return room
  }

  join(leg: Leg, offer: string) {
    const { owner, extension } = leg.line
    this.#members.add(leg)
    this.#names.set(leg, { name: owner, number: extension })
    leg.room = this
    leg.take(this.#alone ? undefined : withoutSound(offer))
    if (this.#alone) this.#alone.offer(offer, leg)
    this.#alone = this.#alone ? undefined : leg
    this.#tell('conference-liveArray-join', [leg])
    this.#tell('conference-liveArray-members', this.#members)
  }

  leave(leg: Leg) {
    this.#members.delete(leg)
    this.#names.delete(leg)
    if (this.#members.size < 2) this.#alone = [...this.#members][0]
    this.#tell('conference-liveArray-members', this.#members)
  }

  say(leg: Leg, body: string) {
    const { name, number } = this.#names.get(leg)!
    for (const member of this.#members) member.send('verto.info', { msg: { body, from: number, from_msg_name: name } })
  }

  #tell(action: string, members: Iterable<Leg>) {
    const pvtData = { action, chatID: `conf+${this.number}`, members: [...this.#names.values()] }
    for (const member of members) member.send('verto.event', { pvtData })
  }
}

/** An answer to the offer that takes no sound. */
const withoutSound = (offer: string) =>
  offer
    .split(/\r?\n/)
    .filter(line => !/^a=(candidate|group|ssrc|msid|end-of-candidates)/.test(line))
    .map(line => line.replace(/^m=audio \d+/, 'm=audio 0').replace(/^a=sendrecv$/, 'a=inactive'))
    .map(line => line.replace(/^a=setup:actpass$/, 'a=setup:active'))
    .join('\r\n')
