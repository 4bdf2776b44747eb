/*
 * Plays calls from end to end against one demo backend: a test dials through the phone methods or
 * tells news of a call itself, moves a fake clock, and then reads running calls from the
 * publications and finished ones from the stored entries. The backend is opened once for all
 * tests, so running calls, queues, rights and settings pass from one test to the next. A test that
 * leaves a phone in a call would make the next dial from it fail with telephony.inCall. The
 * simulated exchange goes through its states on the fake clock.
 */
import { Notifications } from 'backend/activity/kinds'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import { fullName } from 'model/accounts/userHelpers'
import { cleanNumber } from 'model/platform/phones'
import type { CallQueueRow, OwnCall } from 'model/telephony/phoneMethods'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startExchanges } from './exchanges'
import { endHangingCalls, tellCall } from './runningCalls'
import { endSimulated } from './simulated'

const { backend, callAs, personOf, publishTo, refuse } = await openDemo()
const seller = personOf('demo')
const calls = (username = 'demo') => publishTo(username, 'ownCalls').ownCalls as unknown as OwnCall[]
const states = () => calls().map(({ state }) => state.replace('callStatus', ''))
const newestCall = () => seller.entries(Calls).newest({}, 0, 1)[0]!
/**
 * Gives the error code of a refused dial. A dial that is accepted gives the method's own result
 * instead, so a comparison with a code fails then.
 */
async function refusal(username: string, number: string) {
  try {
    return await callAs(username, 'phone.dial', number)
  } catch (error) {
    return (error as CallError).error
  }
}

let start = Date.now()
// Each test starts ten minutes later on the clock than the one before, so the calls it begins are
// dated after those begun earlier.
beforeEach(() => {
  start += 600_000
  vi.useFakeTimers({ now: start })
})
afterEach(() => void vi.useRealTimers())

/** Ends in one of the digits that the simulated exchange tells apart. */
const customerWith = (digits: string) =>
  seller
    .find(Contacts)
    .flatMap(({ contactname, phones }) => phones.map(({ number }) => ({ contactname, number: cleanNumber(number) })))
    .find(({ number }) => number.length === 9 && digits.includes(number.at(-1)!))!

test('whoever clicks a number sees who it is, talks, hangs up, and finds the call with its recording', async () => {
  const { contactname, number } = customerWith('012345')
  await callAs('demo', 'phone.dial', `+994${number}`)
  expect(calls()[0]?.caller?.contacts.map(contact => contact.contactname)).toContain(contactname)
  expect(await refusal('demo', '0501234560')).toBe('telephony.inCall')
  // The first state is read before the clock moves, the others 5 and 8 seconds after dialling. By
  // second 8 the call is answered, so the 65 seconds that follow are its whole callDuration.
  const seen = [states()[0]]
  for (const seconds of [5, 3]) {
    vi.advanceTimersByTime(seconds * 1000)
    seen.push(states()[0])
  }
  expect(seen).toEqual(['Connecting', 'Ringing', 'InCall'])

  vi.advanceTimersByTime(65_000)
  await callAs('demo', 'phone.hangUp', calls()[0]!._id)
  expect(calls()).toEqual([])
  expect(newestCall()).toMatchObject({
    number,
    userId: 'demoUserdemo',
    userNumber: '101',
    callStatus: 'outgoing',
    disposition: 'answered',
    callDuration: 65,
    recordingUrl: expect.stringMatching(/\.wav$/),
  })
})

test('a number of the own town is dialled without its code, and known by it', async () => {
  const { companyname, phones } = seller
    .find(ClientCompanies)
    .find(({ phones }) => /^012/.test(phones[0]?.number ?? ''))!
  await callAs('demo', 'phone.dial', phones[0]!.number)
  expect(calls()[0]!.caller!.companies.map(company => company.companyname)).toContain(companyname)
  await callAs('demo', 'phone.hangUp', calls()[0]!._id)
  // The entry is kept under the cleaned number, whatever shorter form went to the exchange.
  expect(newestCall().number).toBe(cleanNumber(phones[0]!.number))
})

// Each row holds the last digit, the states 5 and 7 seconds after dialling, and the stored
// disposition. Once no call is running, join gives an empty string. A number that ends in 7 still
// rings at second 7 and is given up within the 20 seconds that follow.
test.each([
  ['6', ['Ringing', ''], 'busy'],
  ['7', ['Ringing', 'Ringing'], 'noAnswer'],
  ['8', ['Ringing', ''], 'failed'],
])('the simulated exchange: a number that ends in %s', async (digit, expected, disposition) => {
  await callAs('demo', 'phone.dial', `050123456${digit}`)
  const seen = [5, 2].map(seconds => {
    vi.advanceTimersByTime(seconds * 1000)
    return states().join()
  })
  expect(seen).toEqual(expected)
  vi.advanceTimersByTime(20_000)
  expect(newestCall()).toMatchObject({ disposition, callDuration: 0 })
  expect(newestCall().recordingUrl).toBeUndefined()
})

test('somebody dials himself: a customer with open deals calls, and another one is missed', async () => {
  await callAs('demo', 'phone.dial', '101')
  vi.advanceTimersByTime(3000)
  const [first] = calls()
  expect(first).toMatchObject({ state: 'callStatusRingRing', isIncoming: true })
  expect(first!.caller!.leads).not.toEqual([])
  // At second 3 the first customer was ringing. At second 15 that call is being talked on and a
  // second customer waits in the queue; by second 35 the second one has gone and left a missed
  // call. The first call is still running then, hence the hanging up at the end.
  vi.advanceTimersByTime(12_000)
  expect(states()).toEqual(['InCall'])
  const waiting = () => (publishTo('demo', 'callQueues').callQueues as unknown as CallQueueRow[])[0]!.callers
  expect(waiting()).toHaveLength(1)
  vi.advanceTimersByTime(20_000)
  expect(waiting()).toHaveLength(0)
  expect(newestCall()).toMatchObject({ disposition: 'noAnswer', readMissed: false, userId: 'demoUserdemo' })
  const bells = seller.lookUp(Notifications, 'main_link', newestCall()._id)
  expect(bells.map(({ userId, lng_key }) => [userId, lng_key])).toEqual([['demoUserdemo', 'actions.call.missed_call']])
  await callAs('demo', 'phone.hangUp', first!._id)
})

test('a call that went on when the back-end stopped is over at the next start', async () => {
  await callAs('demo', 'phone.dial', '0501234560')
  vi.advanceTimersByTime(10_000)
  // The last write marks when the back-end stopped. Setting the clock forward fires no timers, so
  // the simulated call cannot go on in between. Its end is counted from the last write: answered
  // at second 8, written last at second 10, which makes a duration of 2 and not of nearly five
  // minutes.
  backend.store.storage.lastWrite = new Date()
  vi.setSystemTime(start + 300_000)
  endSimulated(backend)
  expect(calls()).toEqual([])
  expect(newestCall()).toMatchObject({ number: '501234560', disposition: 'answered', callDuration: 2 })
})

test('whoever misses a colleague reads who it was, and the call is counted once', () => {
  const exchange = new CompanyMe(backend, seller.tenantId)
  const counted = () => exchange.entries(Calls).days('internal', { start: new Date(start), end: new Date() })[0]?.count
  const before = counted() ?? 0
  // Both phones tell of the same talk, each under its own name, and that name is the id under
  // which the entry is found below. News with neither a state nor an outcome ends the call.
  for (const [extension, other, isIncoming] of [
    ['101', '102', false],
    ['102', '101', true],
  ] as const) {
    const name = `from ${extension}`
    const state = isIncoming ? 'callStatusRingRing' : 'callStatusRinging'
    tellCall(exchange, extension, { name, state, about: { isIncoming, number: other } })
    tellCall(exchange, extension, { name })
  }
  expect(counted()).toBe(before + 1)
  expect(exchange.entries(Calls).get('from 102')).toMatchObject({ userId: 'demoUsermanager', readMissed: false })
  const [bell] = seller.lookUp(Notifications, 'main_link', 'from 102')
  expect(bell).toMatchObject({ userId: 'demoUsermanager', object: fullName(seller.user) })
})

test('a call is one record, however often its end is told, and its late news do not bring it back', () => {
  const exchange = new CompanyMe(backend, seller.tenantId)
  const rings = {
    name: 'twice',
    state: 'callStatusRingRing',
    about: { isIncoming: true, number: '0501112233' },
  } as const
  const before = seller.entries(Calls).count({})
  // A ring, its end, the same end again and a late ring: the first two make the entry, and the
  // other two must change neither the count nor the running calls.
  for (const news of [rings, { name: 'twice' }, { name: 'twice' }, rings]) tellCall(exchange, '101', news)
  expect(seller.entries(Calls).count({}) - before).toBe(1)
  expect(calls()).toEqual([])
})

test('a phone is free again when a call ends, whatever becomes of its entry, and when nobody tells of the end', () => {
  const exchange = new CompanyMe(backend, seller.tenantId)
  const rings = (name: string) =>
    tellCall(exchange, '101', { name, state: 'callStatusRingRing', about: { isIncoming: true, number: '0501112233' } })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // The entry cannot be written, yet the call has to leave the running ones, or extension 101
  // would be refused each further dial as being in a call.
  const put = vi.spyOn(seller.entries(Calls), 'put').mockImplementation(() => {
    throw new Error('No place for it')
  })
  rings('unkept')
  tellCall(exchange, '101', { name: 'unkept' })
  expect(calls()).toEqual([])
  put.mockRestore()
  log.mockRestore()

  const minute = 60_000
  rings('answered')
  tellCall(exchange, '101', { name: 'answered', state: 'callStatusInCall' })
  rings('hanging')
  // The clock is set and not advanced, so no timer fires and endHangingCalls alone can end these
  // calls. A ringing call outlives 5 minutes but not 20; an answered one outlives 20 minutes but
  // not a day.
  vi.setSystemTime(start + 5 * minute)
  endHangingCalls(backend)
  expect(states()).toEqual(['InCall', 'RingRing'])
  vi.setSystemTime(start + 20 * minute)
  endHangingCalls(backend)
  expect(states()).toEqual(['InCall'])
  expect(seller.entries(Calls).get('hanging')).toMatchObject({ disposition: 'noAnswer', readMissed: false })
  vi.setSystemTime(start + 24 * 60 * minute)
  endHangingCalls(backend)
  expect(calls()).toEqual([])
  // How long they talked nobody knows.
  expect(seller.entries(Calls).get('answered')).toMatchObject({ disposition: 'answered', callDuration: 0 })
})

test('on a full disk a call is not stored, and nobody else notices', async () => {
  const { number } = customerWith('012345')
  await callAs('demo', 'phone.dial', number)
  const full = Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  // Until mockRestore each transaction fails. The exchange's news that falls due in the next five
  // seconds meets this inside a timer, and has to end in the log: an error that escaped would be
  // thrown by advanceTimersByTime and fail the test.
  const write = vi.spyOn(backend.store.database, 'transaction').mockImplementation(() => {
    throw full
  })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.advanceTimersByTime(5_000)
  expect(log).toHaveBeenCalledWith(full)
  // Nor does it keep a stopped back-end from starting.
  startExchanges(backend)
  write.mockRestore()
  log.mockRestore()
  // The call is still listed after the failed writes, and can be ended in the usual way once
  // writing works again.
  await callAs('demo', 'phone.hangUp', calls()[0]!._id)
  expect(calls()).toEqual([])
})

test('nobody sees more of a caller than he may, nor calls from a phone that is not his', async () => {
  const { number } = customerWith('012345')
  // Without the right to the phones of contacts, a seller still sees his own call, but not which
  // contact it belongs to.
  refuse('sellers', 'contacts', 'phones')
  await callAs('seller', 'phone.dial', number)
  expect(calls('seller')[0]!.caller!.contacts).toEqual([])
  expect(calls()).toEqual([])
  await callAs('demo', 'phone.hangUp', calls('seller')[0]!._id)
  expect(calls('seller')).toHaveLength(1)
  expect(await refusal('newcomer', number)).toBe('telephony.noExtension')
  expect(await refusal('demo', 'Aysel')).toBe('sms.wrong_number')
  const { sipSettings } = seller.tenant
  // With this server the company depends on a manager line, and none is open, so the dial is
  // refused before anything is sent. Neither this setting nor the right refused above is put back:
  // a test added below would start with both changed.
  seller.transaction(() =>
    seller.change(Tenants, seller.tenantId, { sipSettings: { ...sipSettings!, server: 'pbx.elsewhere.com' } }),
  )
  expect(await refusal('demo', number)).toBe('telephony.notConnected')
})
