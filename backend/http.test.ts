import { once } from 'node:events'
import { connect } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startHttp } from './http'
import { Backend } from './platform/backend'
import { rules } from './rules'

const backend = new Backend({ port: 0, host: '127.0.0.1', clientDir: '', mailFrom: '' }, rules)
let http: Awaited<ReturnType<typeof startHttp>>
beforeAll(async () => {
  http = await startHttp(backend)
})
afterAll(() => http.close())

const port = () => Number(new URL(http.listeningOrigin).port)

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

test.each([
  ['our own', () => `http://127.0.0.1:${port()}`, true],
  ['the public address', () => 'https://crm.example', true],
  ['another site', () => 'https://evil.example', false],
  ['a file on somebody’s disk', () => 'null', false],
])('a page of %s: the socket opens: %s', async (_, origin, opens) => {
  backend.publicUrl = 'https://crm.example/'
  const opened = open({ origin: origin() })
  await (opens ? expect(opened).resolves.toBeDefined() : expect(opened).rejects.toThrow())
})

test('whoever never ends what he sends is cut off; an upload has its time', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const begin = async (type: string) => {
    const stranger = connect(port(), '127.0.0.1')
    const received = once(http.server, 'request')
    stranger.write(`PATCH /upload/x HTTP/1.1\r\nHost: x\r\nContent-Type: ${type}\r\nContent-Length: 900000\r\n\r\n{`)
    await received
    return stranger
  }
  const endless = await begin('application/json')
  const upload = await begin('application/offset+octet-stream')
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  await once(endless, 'close')
  expect(upload.destroyed).toBe(false)
  upload.destroy()
})

test.each([
  ['without a proxy', {}, '127.0.0.1'],
  ['through a proxy', { 'x-forwarded-for': '203.0.113.5' }, '203.0.113.5'],
  ['who lies to the proxy', { 'x-forwarded-for': '198.51.100.1, 203.0.113.6' }, '203.0.113.6'],
])('wrong passwords count against the visitor %s', async (_, headers, address) => {
  await open(headers)
  expect([...backend.live.sessions].at(-1)?.address).toBe(address)
})
