import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startHttp } from './http'
import { Backend } from './platform/backend'
import { privateFolder } from './platform/privateFolder'
import { rules } from './rules'
import { softphonePath } from './telephony/softphoneLines'

const backend = new Backend({ port: 0, host: '127.0.0.1', clientDir: '', mailFrom: '' }, rules)
let http: Awaited<ReturnType<typeof startHttp>>
beforeAll(async () => {
  http = await startHttp(backend)
})
afterAll(() => http.close())

const port = () => Number(new URL(http.listeningOrigin).port)

/**
 * Resolves once the handshake is through. `once` also rejects on an 'error' event, so a refused
 * upgrade becomes a rejected promise, which the test of the origins relies on.
 */
async function open(headers: Record<string, string> = {}) {
  const socket = new WebSocket(`ws://127.0.0.1:${port()}/live`, { headers })
  await once(socket, 'open')
  return socket
}

test('whoever asks for an address that makes no sense loses his own connection only', async () => {
  const stranger = connect(port(), '127.0.0.1')
  stranger.write('GET // HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n')
  await once(stranger, 'close')
  const socket = await open()
  socket.send('{"ping":1}')
  expect(String((await once(socket, 'message'))[0])).toBe('{"pong":1}')
})

test.each(['/live', softphonePath])('machines that talk to %s without end keep nobody waiting', async path => {
  const machines = Array.from(
    { length: 5 },
    () => new WebSocket(`ws://127.0.0.1:${port()}${path}`, { perMessageDeflate: false }),
  )
  await Promise.all(machines.map(machine => once(machine, 'open')))
  const somebody = await open()
  let answers = 0
  for (const machine of machines) {
    machine.on('message', () => answers++)
    for (let number = 0; number < 20_000; number++) machine.send('{"ping":1,"id":1,"method":"ping"}')
  }
  // The first answer shows that the flood is being worked on, and only then does somebody ask. His
  // answer must arrive before 5,000 of the 100,000 that the five machines are owed.
  await once(machines[0]!, 'message')
  somebody.send('{"ping":1}')
  await once(somebody, 'message')
  expect(answers).toBeLessThan(5_000)
  for (const machine of machines) machine.terminate()
})

test.each([
  ['our own', () => `http://127.0.0.1:${port()}`, true],
  ['the public address', () => 'https://crm.example', true],
  ['another site', () => 'https://evil.example', false],
  ['a file on somebody’s disk', () => 'null', false],
])('a page of %s: the socket opens: %s', async (_, origin, opens) => {
  // Only hosts are compared, so the slash at the end does not matter. 'null' cannot be parsed as a
  // URL, yields an empty host and is refused.
  backend.publicUrl = 'https://crm.example/'
  const opened = open({ origin: origin() })
  await (opens ? expect(opened).resolves.toBeDefined() : expect(opened).rejects.toThrow())
})

test('whoever asks on without waiting for answers is cut off', async () => {
  const machine = connect(port(), '127.0.0.1')
  let answers = ''
  machine.on('data', part => {
    answers += part
  })
  machine.write('GET /captcha/wait HTTP/1.1\r\nHost: x\r\n\r\n'.repeat(1_000))
  await once(machine, 'close')
  // Splitting gives one part more than there are answers, so at most eight may have come. The
  // server cuts the connection at the sixth request that is unanswered at once.
  expect(answers.split('HTTP/1.1 200').length).toBeLessThan(10)
})

test('the texts of a language come once, for as long as they stay the same', async () => {
  const url = `${http.listeningOrigin}/tap-i18n/az.json`
  const first = await fetch(url)
  expect(await first.json()).toHaveProperty('menu')
  const again = await fetch(url, { headers: { 'if-none-match': first.headers.get('etag')! } })
  expect(again.status).toBe(304)
})

test('whoever never ends what he sends is cut off; an upload that has begun has its time', async () => {
  privateFolder(join(backend.folder, 'uploads'))
  writeFileSync(join(backend.folder, 'uploads', 'ann.begun'), '')
  // This has to precede the requests, because the server sets its timer when one arrives.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const begin = async (path: string) => {
    const stranger = connect(port(), '127.0.0.1').resume()
    const received = once(http.server, 'request')
    const type = 'application/offset+octet-stream'
    // Of 900,000 announced bytes only one is sent, so the request never becomes complete.
    stranger.write(`PATCH ${path} HTTP/1.1\r\nHost: x\r\nContent-Type: ${type}\r\nContent-Length: 900000\r\n\r\n{`)
    await received
    return stranger
  }
  const endless = await Promise.all(['/live', '/upload/ann.other', '/upload/..'].map(begin))
  const upload = await begin('/upload/ann.begun')
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  // A socket that has closed already would not emit the event again, and waiting for it would
  // never end.
  await Promise.all(endless.map(stranger => stranger.closed || once(stranger, 'close')))
  expect(upload.destroyed).toBe(false)
  upload.destroy()
})

test('nobody waits while a stranger says much: nothing long is read before it is known who sends it', async () => {
  const statusOf = async (path: string, text: string) => {
    const headers = { 'content-type': 'application/json' }
    const { status } = await fetch(http.listeningOrigin + path, { method: 'POST', headers, body: text })
    return status
  }
  const long = `["${'a'.repeat(20_000)}"]`
  const paths = ['/wazzup/webhook?secret=guessed', '/callback/request', '/form/any', '/nowhere']
  // The body has 20,004 bytes, and strangers may send 10,000. The web hook turns the wrong secret
  // down with 404 whatever the length; the others answer 413, even where nothing is served.
  expect(await Promise.all(paths.map(path => statusOf(path, long)))).toEqual([404, 413, 413, 413])
})

test.each([
  ['without a proxy', {}, '127.0.0.1'],
  ['through a proxy', { 'x-forwarded-for': '203.0.113.5' }, '203.0.113.5'],
  ['who lies to the proxy', { 'x-forwarded-for': '198.51.100.1, 203.0.113.6' }, '203.0.113.6'],
  ['who has many addresses', { 'x-forwarded-for': '2001:db8:1::2:3:4:5' }, '2001:db8:1:0::/64'],
])('wrong passwords count against the visitor %s', async (_, headers, address) => {
  await open(headers)
  // The session just opened is the last one. Of several forwarded addresses the rightmost counts,
  // and an IPv6 address counts by its first four groups: 2001:db8:1::2:3:4:5 has 0 as its fourth.
  expect([...backend.live.sessions].at(-1)?.address).toBe(address)
})
