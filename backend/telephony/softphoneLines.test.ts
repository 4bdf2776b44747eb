/*
 * Talks to the softphone socket from outside, through a real HTTP server and WebSocket clients,
 * with a demo company whose sipSettings hold two extensions. The first test sends values that
 * cannot become text and expects an error answer each time. The second logs in, changes the
 * company or the person, and expects the next message to close the socket. Backend, server and
 * company are shared by all tests, so what one case changes is there for the next.
 */
import type { AddressInfo } from 'node:net'
import { startHttp } from 'backend/http'
import { Tenants, Users } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { afterAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { softphonePath } from './softphoneLines'

const { backend, personOf } = await openDemo()
const root = personOf('demo')
/**
 * Only the first extension belongs to a person; the second has no userId, and both must be able to
 * log in.
 */
const identities = [
  { _id: 'own', username: '101', secret: 'own secret', userId: root.id },
  { _id: 'free', username: '109', secret: 'free secret' },
]
root.transaction(() => {
  const sipSettings = { provider: 'sip2' as const, server: 'wss://phone.example', identities }
  root.change(Tenants, root.tenantId, { sipSettings })
})
const http = await startHttp(backend)
afterAll(() => http.close())

async function openSocket() {
  const { port } = http.server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}${softphonePath}${root.tenantId}`)
  await new Promise(open => socket.once('open', open))
  const ask = (method: string, params: object) =>
    new Promise<{ error?: { message: string } }>(answer => {
      // This listener stays after its answer. Each question has the id 1, so on one socket the
      // next may be asked only when the last is answered. What the line sends by itself has the id
      // 0 and is passed over.
      socket.on('message', data => {
        const message = JSON.parse(String(data))
        if (message.id === 1) answer(message)
      })
      socket.send(JSON.stringify({ id: 1, method, params }))
    })
  return { socket, ask }
}

/** Turning it into a text fails. */
const noText = { toString: 1, valueOf: 1 }

test('whatever strangers and softphones say, the back-end goes on', async () => {
  const stranger = await openSocket()
  // Login and password must both be strings before anything is looked up, so these objects end
  // like a wrong password.
  const { error } = await stranger.ask('login', { login: noText, passwd: noText })
  expect(error?.message).toBe('Authentication Failure')

  for (const { username, secret } of identities) {
    const { socket, ask } = await openSocket()
    expect((await ask('login', { login: username, passwd: secret })).error).toBeUndefined()
    const hostile = await ask('verto.invite', { dialogParams: { callID: 'odd', destination_number: noText } })
    expect(hostile.error?.message).toBe('Invalid Call')
    // Nobody's line has no customers who could call.
    const itself = await ask('verto.invite', { dialogParams: { callID: 'self', destination_number: username } })
    expect(itself.error).toBeUndefined()
    // Keeps the socket open for 20 ms more, so that anything the accepted call sets off later
    // still meets a connected phone.
    await new Promise(resolve => setTimeout(resolve, 20))
    socket.close()
  }
  stranger.socket.close()
})

/**
 * Taken before a case changes it, and put back at the start of each. Only the settings come back:
 * the case that makes the person inactive must stay last, or the first login of the next one would
 * be refused.
 */
const { sipSettings } = root.tenant
test.each([
  ['whose extension is gone', () => root.change(Tenants, root.tenantId, { sipSettings: undefined })],
  [
    'whose extension is somebody else’s',
    () => {
      // Extension 101 stays but gets another owner and another secret, so the old password no
      // longer opens it.
      const [own, free] = identities
      const passedOn = [{ ...own!, userId: 'demoUsermanager', secret: 'new secret' }, free!]
      root.change(Tenants, root.tenantId, { sipSettings: { ...sipSettings!, identities: passedOn } })
    },
  ],
  ['who was made inactive', () => root.change(Users, root.id, { profile: { ...root.user.profile, isActive: false } })],
])('somebody %s is signed out with his softphone, and does not come in again', async (_, change) => {
  root.transaction(() => root.change(Tenants, root.tenantId, { sipSettings }))
  const { socket, ask } = await openSocket()
  const login = { login: '101', passwd: 'own secret' }
  expect((await ask('login', login)).error).toBeUndefined()
  root.transaction(change)
  const closed = new Promise(resolve => socket.once('close', resolve))
  // Not awaited, since a line that is no longer open ends the connection without an answer.
  void ask('verto.invite', { dialogParams: { callID: 'late', destination_number: '0501112210' } })
  await closed
  expect((await (await openSocket()).ask('login', login)).error?.message).toBe('Authentication Failure')
})
