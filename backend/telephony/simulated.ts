import { ClientCompanies } from 'backend/companies/kinds'
import { Deals } from 'backend/deals/kinds'
import type { Backend } from 'backend/platform/backend'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { reachOf } from 'backend/staged/reach'
import { newId } from 'model/platform/ids'
import type { CallState } from 'model/telephony/followCalls'
import type { CallDisposition } from 'model/telephony/telephony'
import type { Exchange } from './exchange'
import { CallQueues } from './kinds'
import { callsOf, endCalls, keepCall, leaveCall, tellCall } from './runningCalls'

/** Begins the names of its calls, which end with the back-end. */
export const mark = 'simulated-'
const mainQueue = '6400'
const strangersNumber = '0500149961'

/** What becomes of a call: so many seconds later it stands like this, or ends so. */
type Story = [seconds: number, state: CallState | undefined, end?: CallDisposition][]

const talk: Story = [[3, 'callStatusInCall']]
const stories: Record<string, Story> = {
  6: [[2, undefined, 'busy']],
  7: [[20, undefined, 'noAnswer']],
  8: [[1, undefined, 'failed']],
  9: [...talk, [5, 'callStatusOnHold'], [5, 'callStatusInCall']],
}

/** Stands in for an exchange: nobody is really called. Its settings page says what it does with which number. */
export const simulated: Exchange = {
  dial(me, extension, number, typed) {
    if (number === extension) return letCustomersCall(me, extension)
    const call = new SimulatedCall(me, extension, typed, false)
    call.tell('callStatusConnecting')
    call.play([[5, 'callStatusRinging'], ...(stories[number.at(-1)!] ?? talk)])
  },
  hangUp: leaveCall,
  queue(me, extension, id, joins) {
    const others = me.wants(CallQueues, id).members.filter(member => member.extension !== extension)
    const own = { extension, membership: 'dynamic', status: 1, updatedAt: new Date() }
    me.transaction(() => me.change(CallQueues, id, { members: joins ? [...others, own] : others }))
  },
}

class SimulatedCall {
  readonly name = mark + newId()
  readonly me: Me

  constructor(
    { backend, tenantId }: Me,
    private readonly extension: string,
    private readonly number: string,
    private readonly isIncoming: boolean,
  ) {
    this.me = new CompanyMe(backend, tenantId)
  }

  /** Only the first news make it a call: one that was hung up meanwhile does not begin again. */
  tell(state: CallState) {
    const { number, isIncoming, name } = this
    const recordingUrl = `/recordings/${name}.wav`
    tellCall(this.me, this.extension, { name, state, about: { number, isIncoming, recordingUrl } })
  }

  play([step, ...rest]: Story) {
    if (!step) return
    const [seconds, state, outcome] = step
    later(this.me.backend, seconds, () => {
      tellCall(this.me, this.extension, { name: this.name, state, outcome })
      this.play(rest)
    })
  }

  /** Its owner has a desk phone, which picks up by itself while he talks to nobody else. */
  ring() {
    this.tell('callStatusRingRing')
    later(this.me.backend, 5, () => {
      const isCurrent = callsOf(this.me, this.extension)[0]?._id === this.name
      this.play(isCurrent ? [[0, 'callStatusInCall']] : [[15, undefined, 'noAnswer']])
    })
  }
}

export function later({ store }: Backend, seconds: number, happen: () => void) {
  setTimeout(() => {
    if (!store.isClosed) onItsOwn(happen)
  }, seconds * 1000).unref()
}

/** How many times customers have been asked to call. */
const rounds = new WeakMap<Backend, number>()

/** Somebody dials himself. In turn one with open deals, a company and a stranger call him; the next one waits meanwhile. */
function letCustomersCall(me: Me, extension: string) {
  const { backend } = me
  const round = rounds.get(backend) ?? 0
  rounds.set(backend, round + 1)
  const customers = customersOf(me)
  const [first, second] = [round, round + 1].map(turn => customers[turn % customers.length]!)
  later(backend, 3, () => new SimulatedCall(me, extension, first!, true).ring())
  later(backend, 15, () => waitInQueue(new CompanyMe(backend, me.tenantId), extension, second!))
}

/** Numbers of a customer with open deals, of a company and of a stranger. */
export function customersOf(me: Me): string[] {
  const newest = { sort: { createdAt: -1 } } as const
  const deals = me.page(Deals, newest, 0, 50).filter(({ status, contacts }) => status === null && contacts)
  const companies = me.page(ClientCompanies, newest, 0, 50)
  const numberOf = (kind: 'deal' | 'company', records: { _id: string }[]) =>
    reachOf(
      me,
      kind,
      records.map(({ _id }) => _id),
    ).flatMap(({ phones }) => phones)[0] ?? strangersNumber
  return [numberOf('deal', deals), numberOf('company', companies), strangersNumber]
}

function waitInQueue(me: Me, extension: string, number: string) {
  const name = mark + newId()
  const addedAt = new Date()
  const others = () => (me.get(CallQueues, mainQueue)?.callers ?? []).filter(({ uniqueId }) => uniqueId !== name)
  if (!me.get(CallQueues, mainQueue)) return
  me.transaction(() =>
    me.change(CallQueues, mainQueue, { callers: [...others(), { uniqueId: name, number, addedAt }] }),
  )
  later(me.backend, 20, () => {
    if (!me.get(CallQueues, mainQueue)) return
    me.transaction(() => {
      me.change(CallQueues, mainQueue, { callers: others() })
      keepCall(me, extension, { _id: name, number, isIncoming: true, startedAt: addedAt })
    })
  })
}

/** A company that has connected this exchange gets its queues. */
export function startSimulated(me: Me) {
  const updatedAt = new Date()
  const identities = me.tenant.sipSettings?.identities ?? []
  const members = identities.map(({ username }) => ({
    extension: username,
    membership: 'dynamic',
    status: 1,
    updatedAt,
  }))
  for (const [_id, own] of [
    [mainQueue, members],
    ['6401', []],
  ] as const)
    if (!me.get(CallQueues, _id)) me.insert(CallQueues, { _id, members: [...own], callers: [], createdAt: updatedAt })
}

/** What went on when the back-end stopped has ended with it. */
export function endSimulated(backend: Backend) {
  for (const tenant of backend.tenants) {
    const me = new CompanyMe(backend, tenant)
    me.transaction(() => {
      endCalls(me, (_extension, { _id }) => _id.startsWith(mark), backend.store.storage.lastWrite)
      for (const { _id, callers } of me.find(CallQueues))
        if (callers.length > 0) me.change(CallQueues, _id, { callers: [] })
    })
  }
}
