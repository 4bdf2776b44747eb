/*
 * Runs the connection to a managed exchange against a small server on this machine that speaks the
 * manager protocol. The server records what it is asked in `asked`, refuses what is in `denied`,
 * and lets a test send events or cut the line through `line`. The tests run in order and share the
 * company, the server and the connection, so many of them start from the state that the one before
 * has left. Results arrive over a socket, which is why they are awaited with `eventually`.
 */
import { type AddressInfo, createServer, type Socket } from 'node:net'
import { Notifications } from 'backend/activity/kinds'
import { Calls } from 'backend/platform/correspondence'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { eventually, openDemo } from 'backend/testing'
import type { OwnCall } from 'model/telephony/phoneMethods'
import { afterAll, expect, test, vi } from 'vitest'
import { startExchange } from './exchanges'
import { AmiConnections, CallQueues } from './kinds'
import { tellCall } from './runningCalls'

const { backend, callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')

/** An exchange with a manager interface: what it was asked, and a way to tell what happens. */
const asked: Record<string, string>[] = []
/** What its user may not do. */
const denied = new Set<string>()
/**
 * The socket of the latest connection. Each reconnection replaces it, so a test that needs one
 * certain socket has to keep it itself.
 */
let line: Socket
const exchange = createServer(socket => {
  line = socket
  // Without a listener, an error on a socket that is cut would be thrown and end the test run.
  socket.on('error', () => {})
  socket.write('Asterisk Call Manager/2.10.4\r\n')
  socket.on('data', data => {
    // A blank line ends a message, and one chunk may hold several. A message is expected to arrive
    // whole, since nothing is kept from one chunk to the next.
    for (const message of `${data}`.split('\r\n\r\n').filter(Boolean)) {
      const fields = Object.fromEntries(message.split('\r\n').map(each => each.split(': ') as [string, string]))
      asked.push(fields)
      // A login is judged by its password, anything else by whether `denied` names it.
      const isRight = fields.Action === 'Login' ? fields.Secret === 'right' : !denied.has(fields.Action!)
      // The `ActionID` is sent back so that the answer can be matched to its question.
      send({ Response: isRight ? 'Success' : 'Error', ActionID: fields.ActionID!, Message: 'Said' })
      if (fields.Action === 'QueueStatus') {
        send({ Event: 'QueueMember', Queue: '6400', Location: 'SIP/101', Membership: 'dynamic', Status: '1' })
        send({ Event: 'QueueEntry', Queue: '6400', Uniqueid: 'w', CallerIDNum: '0501112299' })
        send({ Event: 'QueueStatusComplete' })
      }
      // No channel is listed before the end, so this exchange reports that no calls are going on.
      if (fields.Action === 'CoreShowChannels' && isRight) send({ Event: 'CoreShowChannelsComplete' })
    }
  })
})
/**
 * Writes one "Name: value" line for each field and a blank line to end the message.
 */
const send = (fields: object) =>
  line.write(
    `${Object.entries(fields)
      .map(field => field.join(': '))
      .join('\r\n')}\r\n\r\n`,
  )
// Port 0 lets the system pick a free one, so the port can be read only once the server listens.
await new Promise<void>(resolve => exchange.listen(0, '127.0.0.1', resolve))
const port = `${(exchange.address() as AddressInfo).port}`
// The server finishes closing only when its connections are gone, so the line is destroyed as
// well.
afterAll(() => {
  backend.store.close()
  line.destroy()
  exchange.close()
})

/**
 * Writes the settings straight to the tenant and not through the form, so no kept secret is filled
 * in and no running call is ended on the way. Without `heardUntil`, `startExchange` takes the
 * present moment.
 */
function connect(apisecret: string, heardUntil?: Date) {
  const { identities } = root.tenant.sipSettings!
  const sipRegistrar = { host: '127.0.0.1', port, apiusername: 'crm', apisecret }
  root.transaction(() => {
    const sipSettings = { provider: 'sip3' as const, server: '127.0.0.1', sipRegistrar, identities }
    root.change(Tenants, root.tenantId, { sipSettings })
    startExchange(root, heardUntil)
  })
}
const connection = () => root.find(AmiConnections)[0]?.connectionResult
const calls = () => publishTo('demo', 'ownCalls').ownCalls as unknown as OwnCall[]
/**
 * "callStatusRinging" becomes "Ringing"; without a call it is `undefined`.
 */
const state = () => calls()[0]?.state.replace('callStatus', '')
const lastAsked = (action: string) => asked.findLast(({ Action }) => Action === action)

// Has to be first: it needs the real check of addresses, which refuses this machine's own. The
// line at its end lifts that check for all the tests after it.
test('an address that is not allowed is told from an exchange that is silent', async () => {
  connect('right')
  await eventually(() => expect(connection()).toEqual({ success: false, errorMessage: 'notAllowed' }))
  backend.isPublicAddress = () => true
})

test('a wrong password is told to all who want to call', async () => {
  connect('wrong')
  await eventually(() => expect(connection()).toEqual({ success: false, errorMessage: 'refused' }))
})

test('a real exchange is told whom to call, and tells how it goes', async () => {
  connect('right')
  await eventually(() => expect(connection()?.success).toBe(true))
  await eventually(() => expect(root.get(CallQueues, '6400')?.callers).toMatchObject([{ number: '0501112299' }]))

  await callAs('demo', 'phone.dial', '050 111 22 33')
  // The call's id is chosen on our side and sent along. The exchange then uses it as `Uniqueid` in
  // its events, and the finished call is found under it below.
  const { ChannelId: own = '', ...dialled } = lastAsked('Originate')!
  expect(dialled).toMatchObject({ Channel: 'SIP/101', Exten: '0501112233' })
  // No event has come yet, so this state follows from dialling alone.
  expect(state()).toBe('Connecting')
  const ends = { Uniqueid: own, DestUniqueid: 'his', Channel: 'SIP/101-1', DestChannel: 'SIP/trunk-2' }
  send({ Event: 'DialBegin', CallerIDNum: '101', DestCallerIDNum: '0501112233', ...ends })
  await eventually(() => expect(state()).toBe('Ringing'))
  // It is the other end that enters the bridge, and by `DestUniqueid` it is known to belong to our
  // call.
  send({ Event: 'BridgeEnter', Uniqueid: 'his' })
  await eventually(() => expect(state()).toBe('InCall'))
  await callAs('demo', 'phone.hangUp', calls()[0]!._id)
  // The exchange is asked to hang up the channel that `DialBegin` named for our end, not the id of
  // the call.
  expect(lastAsked('Hangup')).toMatchObject({ Channel: 'SIP/101-1' })
  expect(root.entries(Calls).get(own)).toMatchObject({ number: '501112233', disposition: 'answered' })

  await callAs('demo', 'phone.dial', '0501112233')
  // This call never rang, so only the `ActionID` of the question tells which one has failed.
  send({ Event: 'OriginateResponse', Response: 'Failure', ActionID: lastAsked('Originate')!.ActionID })
  await eventually(() => expect(calls()).toEqual([]))
})

test('an exchange that allows little is connected all the same, and what it refuses is said to be refused', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  // The first two are asked on connecting and give the two warnings awaited below. The other two
  // are asked only when somebody dials or joins a queue, and reach that person as an error.
  for (const action of ['CoreShowChannels', 'QueueStatus', 'Originate', 'QueueAdd']) denied.add(action)
  connect('right')
  await eventually(() => expect(warn).toHaveBeenCalledTimes(2))
  expect(connection()).toEqual({ success: true })
  await expect(callAs('demo', 'phone.dial', '0501112233')).rejects.toThrow('telephony.refused')
  await expect(callAs('demo', 'phone.queue', '6400', true)).rejects.toThrow('telephony.refused')
  expect(connection()).toEqual({ success: true })
  // The later tests use the same server and need these actions again.
  denied.clear()
  warn.mockRestore()
})

test('a line that is cut for an instant is back after a second or two, and a wrong password is not tried again so soon', async () => {
  const logins = () => asked.filter(({ Action }) => Action === 'Login').length
  // The second round shows that a line which has already come back once recovers in the same way,
  // again with a single login.
  for (const _ of [1, 2]) {
    const before = logins()
    line.destroy()
    await eventually(() => expect(connection()).toEqual({ success: false, errorMessage: 'lost' }))
    // Given more time than `eventually`, because the connection waits a while before it tries
    // again.
    await vi.waitFor(() => expect(connection()).toEqual({ success: true }), { timeout: 30_000 })
    expect(logins()).toBe(before + 1)
  }
  connect('wrong')
  await eventually(() => expect(connection()?.errorMessage).toBe('refused'))
  const before = logins()
  // Longer than the first wait after a cut line might be, so a login repeated at that pace would
  // be counted here.
  await new Promise(later => setTimeout(later, 1_500))
  expect(logins()).toBe(before)
  connect('right')
  await eventually(() => expect(connection()?.success).toBe(true))
})

// One caller, always with the id "waits", rings several phones. What is kept is one record for
// each phone that missed him, until somebody answers.
test('whoever waits in a queue is missed once by each phone, however often it rings, and by none once he is served', async () => {
  let rang = 0
  function ring(extension: string, cause: string) {
    // Each ring gets an id of its own, even at the same phone, as "rang 1" and "rang 3" for 101.
    const ends = { Uniqueid: 'waits', DestUniqueid: `rang ${++rang}`, DestChannel: `SIP/${extension}` }
    send({ Event: 'DialBegin', CallerIDNum: '0501112277', DestCallerIDNum: extension, ...ends })
    if (cause === 'answered') send({ Event: 'BridgeEnter', Uniqueid: ends.DestUniqueid })
    send({ Event: 'Hangup', Uniqueid: ends.DestUniqueid, Cause: cause })
  }
  const kept = () =>
    root
      .entries(Calls)
      .lookUp('call waits')
      .map(({ userNumber, disposition }) => `${userNumber} ${disposition}`)
  const bells = () => root.find(Notifications, { lng_key: 'actions.call.missed_call' }).length
  const before = bells()
  // Four rings at two phones leave two records and two notifications, not four.
  for (const extension of ['101', '102', '101', '102']) ring(extension, '19')
  await eventually(() => expect(kept()).toEqual(['101 noAnswer', '102 noAnswer']))
  expect(bells()).toBe(before + 2)
  // Once 103 has answered, its record takes the place of both missed ones, and their notifications
  // go too.
  ring('103', 'answered')
  await eventually(() => expect(kept()).toEqual(['103 answered']))
  expect(bells()).toBe(before)
})

test('a line that is cut is told, too, until another exchange takes its place, and keeps nobody in a call', async () => {
  const ends = { Uniqueid: 'theirs', DestUniqueid: 'ours', DestChannel: 'SIP/101-3' }
  // A caller who hides his number arrives as "<unknown>", and is shown with no number at all.
  send({ Event: 'DialBegin', CallerIDNum: '<unknown>', DestCallerIDNum: '101', ...ends })
  await eventually(() => expect(calls()).toMatchObject([{ state: 'callStatusRingRing', number: undefined }]))
  line.destroy()
  await eventually(() => expect(connection()).toEqual({ success: false, errorMessage: 'lost' }))
  vi.spyOn(console, 'warn').mockReturnValueOnce()
  // The exchange can no longer be asked, yet hanging up must still clear the call from the
  // person's page.
  await callAs('demo', 'phone.hangUp', calls()[0]!._id)
  expect(calls()).toEqual([])

  // Another kind of exchange takes over, and `startExchange` removes the old connection's record
  // with its error.
  await callAs('demo', 'configure.azerizone.settings', { publicKey: 'key', privateKey: 'secret', mapping: [] })
  expect(connection()).toBeUndefined()
})

test('a call that ended while nobody listened is as long as we know it was', async () => {
  const exchange = new CompanyMe(backend, root.tenantId)
  const about = { isIncoming: true, number: '0501112233' }
  // The call begins now and is said to have been heard of until five seconds from now. The
  // exchange lists no channels on connecting, so the call is over, and it counts as 5 seconds
  // long.
  tellCall(exchange, '101', { name: 'unheard', state: 'callStatusInCall', about })
  connect('right', new Date(Date.now() + 5_000))
  await eventually(() => expect(root.entries(Calls).get('unheard')).toMatchObject({ callDuration: 5 }))
})

test('an exchange that never stops talking is given up', async () => {
  connect('right')
  await eventually(() => expect(connection()?.success).toBe(true))
  // Kept apart from `line`, which a new connection would replace while this one is still talking.
  const talking = line
  const talk = () => {
    // Writes until the buffer is full, when `write` gives false, and goes on as soon as it has
    // drained, so there is never a pause.
    while (talking.write('Event: Hold\r\n\r\n'.repeat(10_000)));
    talking.once('drain', talk)
  }
  talk()
  await eventually(() => expect(connection()).toEqual({ success: false, errorMessage: 'lost' }))
})
