import { createDecipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import { ring } from 'backend/record/bell'
import { openDemo } from 'backend/testing'
import type { Session } from 'live/server/LiveServer'
import { afterAll, expect, test, vi } from 'vitest'
import { Logins, Users } from './kinds'
import type { Person } from './visitor'

const { backend, personOf } = await openDemo()
backend.isPublicAddress = address => address === '127.0.0.1'
const { store, live } = backend

// A browser with the push service that its maker runs.
const ecdh = createECDH('prime256v1')
const ownKey = ecdh.generateKeys()
const auth = randomBytes(16)
const heard: { device?: string; text: string; link?: string }[] = []
let status = 201
const service = createServer(async (request, response) => {
  heard.push({ device: request.url, ...JSON.parse(read(await buffer(request))) })
  response.writeHead(status).end()
})
await new Promise<void>(ready => service.listen(0, '127.0.0.1', ready))
afterAll(() => service.close())
const addressOf = (device: string) => ({
  endpoint: `http://127.0.0.1:${(service.address() as AddressInfo).port}/${device}`,
  keys: { p256dh: ownKey.toString('base64url'), auth: auth.toString('base64url') },
})

/** Opens a message as a browser does. */
function read(body: Buffer): string {
  const [salt, theirKey, sealed] = [body.subarray(0, 16), body.subarray(21, 86), body.subarray(86)]
  const derive = (from: ArrayBuffer | Buffer, start: Buffer, info: string | Buffer, length: number) =>
    Buffer.from(hkdfSync('sha256', Buffer.from(from as Buffer), start, info, length))
  const info = Buffer.concat([Buffer.from('WebPush: info\0'), ownKey, theirKey])
  const secret = derive(ecdh.computeSecret(theirKey), auth, info, 32)
  const key = derive(secret, salt, 'Content-Encoding: aes128gcm\0', 16)
  const decipher = createDecipheriv('aes-128-gcm', key, derive(secret, salt, 'Content-Encoding: nonce\0', 12))
  decipher.setAuthTag(sealed.subarray(-16))
  const padded = Buffer.concat([decipher.update(sealed.subarray(0, -16)), decipher.final()])
  return padded.subarray(0, -1).toString()
}

/** Somebody is signed in there; once the program is closed, his device hears the news. */
async function signIn(username: string, device: string) {
  const userId = `demoUser${username}`
  const session = live.connect({ readyState: 0, OPEN: 1, on() {} } as never, 'test')
  session.person = { userId, token: device }
  const logins = store.table(Logins, '')
  const { sessions = [], ...login } = logins.get(userId) ?? { _id: userId }
  const signedIn = { ...login, sessions: [...sessions, { token: device, since: new Date() }] }
  store.database.transaction(() => store.database.put(logins, signedIn))
  await call(session, 'user.setWebPlayerId', addressOf(device))
  return session
}

const call = (session: Session<Person>, name: string, ...args: unknown[]) => live.host.call(session, name, args)
const close = (session: Session<Person>) => live.sessions.delete(session)

/** The devices that hear when a contact of the seller's is edited. */
async function told() {
  heard.length = 0
  const me = personOf('manager')
  const about = { lng_key: 'actions.contact.edit', main_link: 'aysel', user: 'Murad', object: 'Aysel <3' }
  const pushes: unknown[] = []
  const afterwards = vi.spyOn(backend, 'afterwards').mockImplementation(work => pushes.push(work))
  me.transaction(() => ring(me, 'demoUserseller', about))
  afterwards.mockRestore()
  await Promise.all(pushes.map(work => (work as () => unknown)()))
  return heard.map(({ device }) => device).sort()
}

test('a device reads in its language what stands under the bell, while the program is closed there', async () => {
  const [desk, phone] = [await signIn('seller', 'desk'), await signIn('seller', 'phone')]
  close(phone)
  expect(await told()).toEqual(['/phone'])
  expect(heard[0]).toMatchObject({ text: 'Murad əlaqəni redaktə etdi: Aysel <3', link: '/contact/aysel' })
  close(desk)
  expect(await told()).toEqual(['/desk', '/phone'])

  call(phone, 'logout')
  expect(await told()).toEqual(['/desk'])
  // Somebody else signs in at that desk, and the first login was never ended.
  close(await signIn('murad', 'desk'))
  expect(await told()).toEqual([])
})

test('nobody is told who does not want it, and a device that its push service has forgotten is not asked again', async () => {
  close(await signIn('seller', 'tablet'))
  const me = personOf('seller')
  const wants = (push: boolean) =>
    me.transaction(() =>
      me.change(Users, me.id, { settings: { ...me.user.settings, notifications: { email: true, push } } }),
    )
  wants(false)
  expect(await told()).toEqual([])
  wants(true)
  status = 410
  expect(await told()).toEqual(['/tablet'])
  expect(await told()).toEqual([])
})
