/*
 * Plays the telephone exchange: messages are posted to the web hooks of a demo company, and the
 * tests compare the calls that people see running with those kept in the history. The settings and
 * the routes are put in place once, before any test. The history is shared, so tests use call ids
 * of their own and compare counts with the count before. Running calls come from a feed for each
 * person, stored ones straight from the table.
 */
import { Notifications } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { takeWebHook } from 'backend/platform/webHooks'
import { openDemo } from 'backend/testing'
import { webHooks } from 'backend/webHooks'
import fastify from 'fastify'
import type { OwnCall } from 'model/telephony/phoneMethods'
import { expect, test } from 'vitest'

const { backend, callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
const token = 'the-token-of-the-company'
// The company must have this provider and token before the first message. Its extensions are kept,
// but 103 alone wants customers put through, which the redirect test relies on.
root.transaction(() => {
  const { identities } = root.tenant.sipSettings!
  const sipSettings = {
    provider: 'sip1' as const,
    apiusername: 'key',
    apisecret: 'secret',
    apiWebhookToken: token,
    identities: identities.map(identity => ({ ...identity, autoTransfer: identity.username === '103' })),
  }
  root.change(Tenants, root.tenantId, { sipSettings })
})
/**
 * Requests are injected into the server, so no port is opened.
 */
const http = fastify()
for (const webHook of webHooks) takeWebHook(http, backend, webHook)

/**
 * The right token is the default; a test for strangers passes another one.
 */
const post = (path: string, payload: object, shown = token) =>
  http.inject({ method: 'POST', url: `/azerizone/call/${path}?token=${shown}`, payload })

/** As the service sends it, with all that it says. */
const message = (changes: object) => ({
  callDate: `${Date.now()}`,
  callerId: '"Aysel" <0501112233>',
  callId: '0123456789abcdef0123456789abcdef',
  source: '994501112233',
  destination: '124045566',
  answeredNumber: null,
  internalNumber: null,
  duration: 0,
  talkTime: 0,
  direction: 'INBOUND',
  disposition: 'RING',
  recordConversation: null,
  apiKey: '',
  state: 'UPDATE',
  ...changes,
})
/**
 * The prefix is cut off for short tables: 'callStatusRingRing' becomes 'RingRing'.
 */
const states = (username: string) =>
  (publishTo(username, 'ownCalls').ownCalls as unknown as OwnCall[]).map(({ state }) => state.replace('callStatus', ''))
/**
 * The history is keyed by the id that the exchange gives a call, so repeated messages can find the
 * same entry.
 */
const stored = (id: string) => root.entries(Calls).get(id)

test('a customer calls, is put through to a colleague, and is in the history once', async () => {
  const recording = 'https://files.azerizone.example/one.mp3'
  // A step holds the changed fields, then what demo at 101 and the seller at 103 should see after
  // it. The first names no extension, so no phone rings yet. The third moves the call from 101 to
  // 103. The last two repeat the end and bring a late answer, and neither may revive the call.
  const steps: [object, string[], string[]][] = [
    [{ state: 'NEW' }, [], []],
    [{ internalNumber: '101' }, ['RingRing'], []],
    [{ internalNumber: '103' }, [], ['RingRing']],
    [{ internalNumber: '103', disposition: 'ANSWERED', recordConversation: recording }, [], ['InCall']],
    [{ state: 'HANGUP', internalNumber: '103', disposition: 'ANSWERED', talkTime: 75 }, [], []],
    [{ state: 'HANGUP', internalNumber: '103', disposition: 'ANSWERED', talkTime: 75 }, [], []],
    [{ internalNumber: '103', disposition: 'ANSWERED' }, [], []],
  ]
  const before = root.entries(Calls).count({})
  for (const [changes, ours, theirs] of steps) {
    expect((await post('event', message(changes))).statusCode).toBe(200)
    // Both people are checked after each message, so a call left ringing at the old extension
    // would show at once.
    expect([states('demo'), states('seller')]).toEqual([ours, theirs])
  }
  // Two messages about the end still make one entry.
  expect(root.entries(Calls).count({})).toBe(before + 1)
  // The number has lost its country code, 994. The recording was named when the call was answered
  // and not at the end, so it must outlast the later message without one.
  expect(stored(message({}).callId)).toMatchObject({
    number: '501112233',
    userId: 'demoUserseller',
    disposition: 'answered',
    callDuration: 75,
    recordingUrl: recording,
  })
})

test('whoever is through with a call here stays free, and the history says how long it went on', async () => {
  const outgoing = { callId: 'went-on', direction: 'OUTBOUND', internalNumber: '103' }
  await post('event', message({ ...outgoing, state: 'NEW' }))
  // Hanging up here takes the call off the person's screen while the talk may go on by phone. For
  // now the history has it as canceled, with no duration.
  await callAs('seller', 'phone.hangUp', 'went-on')
  expect(stored('went-on')).toMatchObject({ disposition: 'canceled', callDuration: 0 })
  // The exchange later tells how it really ended, twice. That corrects the entry to 75 seconds
  // without showing the call again. For an outgoing call the number kept is the destination.
  for (let told = 0; told < 2; told++)
    await post('event', message({ ...outgoing, state: 'HANGUP', disposition: 'ANSWERED', talkTime: 75 }))
  expect(states('seller')).toEqual([])
  expect(stored('went-on')).toMatchObject({ number: '124045566', disposition: 'answered', callDuration: 75 })
})

test('nobody is dialled, and nothing in the history is made up', async () => {
  const before = root.entries(Calls).count({})
  // With this provider people dial on their phones, so the call is refused with a reason before
  // anything is recorded.
  await expect(callAs('demo', 'phone.dial', '0501112233')).rejects.toMatchObject({ error: 'telephony.dialOnPhone' })
  expect([states('demo'), root.entries(Calls).count({})]).toEqual([[], before])
})

test('who gave up before a phone rang is a missed call; strangers and nonsense are refused', async () => {
  // No extension is named and the call is already over, so it belongs to nobody but still has to
  // be kept as missed.
  const gaveUp = message({ callId: 'gave-up', state: 'HANGUP' })
  // A wrong token gets 404 and must leave no trace, which the next line checks before the same
  // message is sent properly.
  expect((await post('event', gaveUp, 'guessed')).statusCode).toBe(404)
  expect(stored('gave-up')).toBeUndefined()
  expect((await post('event', gaveUp)).statusCode).toBe(200)
  expect(stored('gave-up')).toMatchObject({ disposition: 'noAnswer', readMissed: false })
  // The token is right here, but the message lacks its other fields and fails to parse, hence 400.
  expect((await post('event', { state: 'HANGUP' })).statusCode).toBe(400)
})

test('a customer is put through to whoever looks after him and wants it so', async () => {
  // A customer needs a phone number to be recognised by, so contacts without one are passed over.
  const customerOf = (person: string) =>
    root.find(Contacts).find(({ responsibleUser, phones }) => responsibleUser === person && phones.length > 0)!
  const redirect = async (person: string) =>
    (await post('redirect', message({ source: customerOf(person).phones[0]!.number }))).json().internalNumber
  // The seller has extension 103, which wants transfers. The other colleague's customer is
  // answered with null, as no other extension does.
  expect([await redirect('demoUserseller'), await redirect('demoUsermurad')]).toEqual(['103', null])
})

// Words, a lone zero, an internet address, null and even a plain number in place of text: none of
// them may make the message fail or leave a call ringing for good.
test.each([['anonymous'], ['Unknown'], ['<unknown>'], ['0'], ['sip:ali@10.0.0.1'], [null], [42]])(
  'a call whose number is "%s" ends, and is in the history with none',
  async source => {
    // The source is part of the id, so that the cases do not meet in one entry.
    const callId = `from ${source}`
    await post('event', message({ callId, source, state: 'NEW', internalNumber: '103' }))
    const [call] = publishTo('seller', 'ownCalls').ownCalls as unknown as OwnCall[]
    // While it runs the call has no number at all; the history below keeps an empty text instead.
    expect(call).toMatchObject({ state: 'callStatusRingRing', number: undefined })
    expect((await post('event', message({ callId, source, state: 'HANGUP', internalNumber: '103' }))).statusCode).toBe(
      200,
    )
    expect(states('seller')).toEqual([])
    expect(stored(callId)).toMatchObject({ number: '', userId: 'demoUserseller', disposition: 'noAnswer' })
    // The notification is found by the id of the call and has a wording of its own for a withheld
    // number.
    const [bell] = root.lookUp(Notifications, 'main_link', callId)
    expect(bell).toMatchObject({ lng_key: 'actions.call.missed_call_withheld' })
  },
)

test('an exchange that tells of ever more calls fills neither the phone nor the statistics', async () => {
  // The messages go out together, with ids counted from 0, so of 101 calls the last is 'flood
  // 100'.
  const tell = (count: number, changes: object) =>
    Promise.all(
      Array.from({ length: count }, (_, index) =>
        post('event', message({ callId: `flood ${index}`, internalNumber: '103', ...changes })),
      ),
    )
  await tell(101, { state: 'NEW' })
  // One person's list holds at most 100 running calls, so one of the 101 is not shown.
  expect(states('seller')).toHaveLength(100)
  // The length is a valid number but an absurd one. It is stored as 0, since a single such value
  // would swamp any sum of durations.
  await tell(101, { state: 'HANGUP', disposition: 'ANSWERED', talkTime: 1e300 })
  expect(states('seller')).toEqual([])
  // Even the last of the calls reaches the history: the limit holds for what is shown as running,
  // not for what is kept.
  expect(stored('flood 100')).toMatchObject({ disposition: 'answered', callDuration: 0 })
})
