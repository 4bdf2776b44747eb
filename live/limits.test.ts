/*
 * Puts to the test the bounds that a LiveServer and its sockets set on what a person or connection
 * may send, keep open or leave unread. What depends on frames and timeouts runs over real
 * WebSockets to a local http server; what needs hundreds of windows or a given backlog connects
 * made-up sockets straight to the same `live`. That server outlives the single tests and counts
 * windows by person, so tests that use windowOf must not share names.
 */
import { EventEmitter, once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { LiveServer } from './server/LiveServer'
import { pingInterval, takeSockets } from './server/sockets'

const live = new LiveServer<string>({
  call(session, _, [name]) {
    // Whatever the method is called, its first argument becomes the person, so any call signs in.
    session.person = name as string
  },
  publish: () => ({ people: [] }),
  unexpected: console.error,
  idOf: name => name,
})
const http = createServer()
const sockets = takeSockets(live)
http.on('upgrade', (request, socket, head) => sockets.take(request, socket, head, 'test'))
beforeAll(() => new Promise<void>(resolve => http.listen(0, '127.0.0.1', resolve)))
// Runs after a failed test too, so that a stopped clock can't leak into the next one.
afterEach(() => vi.useRealTimers())
afterAll(() => {
  sockets.end()
  http.close()
})

const signIn = (name: string) => `{"call":1,"name":"signIn","args":["${name}"]}`
/**
 * The frame is 20 bytes longer than `length`: 5,000 gives 5,020.
 */
const ping = (length: number) => `{"ping":1,"more":"${'x'.repeat(length)}"}`

async function open(name?: string) {
  const socket = new WebSocket(`ws://127.0.0.1:${(http.address() as AddressInfo).port}`)
  // An EventEmitter throws on an 'error' event nobody listens to, which would hide the close under
  // test.
  socket.on('error', () => {})
  await once(socket, 'open')
  if (name) {
    socket.send(signIn(name))
    await once(socket, 'message')
  }
  return socket
}

/**
 * Listens only from the moment it is called, so call it in the same turn as the send, before an
 * answer can slip by.
 */
const hears = (socket: WebSocket) =>
  Promise.race([once(socket, 'message').then(() => true), once(socket, 'close').then(() => false)])

test.each([
  ['a visitor', undefined, 5_000, true],
  ['a visitor', undefined, 10_000, false],
  ['somebody who has signed in', 'Aysel', 900_000, true],
  ['somebody who has signed in', 'Aysel', 1_100_000, false],
])('%s (%s) may send %i bytes: %s', async (_, name, length, may) => {
  // Where compression is agreed on, a row of x shrinks to very little, so the outcome has to
  // depend on the unpacked length.
  for (const compress of [false, true]) {
    const socket = await open(name)
    socket.send(ping(length), { compress })
    expect(await hears(socket)).toBe(may)
  }
})

test('a visitor who does not finish is cut off, one who waits or has signed in is not', async () => {
  // Only timeouts stand still; the network runs on, so awaiting real events still works.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const waiting = await open()
  waiting.send(ping(0))
  await hears(waiting)
  const signedIn = await open('Aysel')
  const unfinished = await open()
  for (const socket of [signedIn, unfinished]) {
    socket.send('{"ping"', { fin: false })
    // The server has read what came before.
    socket.ping()
    await once(socket, 'pong')
  }
  vi.advanceTimersByTime(10_000)
  await once(unfinished, 'close')
  // Completes the text to {"ping":1}, which gets its answer although ten seconds lay between the
  // parts.
  signedIn.send(':1}', { fin: true })
  expect(await hears(signedIn)).toBe(true)
  expect(waiting.readyState).toBe(WebSocket.OPEN)
})

test('a browser that no longer answers is let go', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const server = createServer()
  // An interval begun before the clock was replaced would not move with it, hence sockets of its
  // own for this test.
  const sockets = takeSockets(live)
  server.on('upgrade', (request, socket, head) => sockets.take(request, socket, head, 'test'))
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`
  const [alive, dead] = [new WebSocket(url), new WebSocket(url, { autoPong: false })]
  await Promise.all([alive, dead].map(socket => once(socket, 'open')))
  // Listens before the loop, as the close may come while the loop still awaits the other socket.
  const isLetGo = once(dead, 'close')
  for (const _ of [1, 2]) {
    vi.advanceTimersByTime(pingInterval)
    await once(alive, 'ping')
    // Frames keep their order, so the pong to this ping shows that the server has already read the
    // automatic pong sent before it.
    alive.ping()
    await once(alive, 'pong')
  }
  await isLetGo
  expect(alive.readyState).toBe(WebSocket.OPEN)
  sockets.end()
  server.close()
})

/** A window of somebody, as far as the limits need one. */
function windowOf(name: string, bufferedAmount = 0) {
  const socket = Object.assign(new EventEmitter(), {
    readyState: 1,
    OPEN: 1,
    bufferedAmount,
    send: vi.fn((_text: string, sent: () => void) => sent()),
    pause: vi.fn(),
    resume: vi.fn(),
    // Closes at once, so that a test can read readyState right after the call that caused it.
    terminate() {
      socket.readyState = 3
      socket.emit('close')
    },
  })
  const session = live.connect(socket as never, 'test')
  // Set directly instead of by a call, so that a new window counts as one that has asked for
  // nothing yet.
  session.person = name
  return { socket, say: (message: object) => session.receive(Buffer.from(JSON.stringify(message))) }
}

test('lists are counted for all windows of a person together', async () => {
  const windows = [windowOf('Emil'), windowOf('Emil'), windowOf('Leyla')]
  for (let number = 0; number < 600; number++)
    for (const { say } of windows) say({ subscribe: number, name: 'people', args: [] })
  // Emil's two windows ask for 1,200 lists and 200 are refused, so 1,000 are open together;
  // Leyla's 600 don't suffer from his.
  const refusals = windows.map(({ socket }) => socket.send.mock.calls.filter(([text]) => text.includes('tooMuchOpen')))
  expect(refusals[0]!.length + refusals[1]!.length).toBe(200)
  expect(refusals[2]).toEqual([])
  // The places of a closed window become free: 500 of Emil's lists go with it, and the other
  // window may open one more.
  windows[0]!.socket.terminate()
  windows[1]!.say({ subscribe: 1000, name: 'people', args: [] })
  await vi.waitFor(() => expect(windows[1]!.socket.send.mock.lastCall?.[0]).toContain('"lists":1000'), 100_000)
})

test('a message of nothing but values is refused unread', () => {
  const { socket, say } = windowOf('Elçin')
  // Some 120,000 bytes, far below the 900,000 that pass above, so it is the number of values that
  // counts here.
  say({ ping: 1, more: Array(60_000).fill(0) })
  expect(socket.send.mock.lastCall?.[0]).toContain('badMessage')
})

test('whoever sends more than can be carried out is read on when that is done', async () => {
  const { socket, say } = windowOf('Rauf')
  for (const call of [1, 2, 3]) say({ call, name: 'signIn', args: ['Rauf', 'x'.repeat(60_000)] })
  expect(socket.pause).toHaveBeenCalledTimes(1)
  expect(socket.resume).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(socket.resume).toHaveBeenCalledTimes(1), 100_000)
})

test('of too many windows the oldest ends, but first those that ask for nothing', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const windows = Array.from({ length: 100 }, () => windowOf('Tural'))
  vi.advanceTimersByTime(2_000)
  // The two oldest windows have now asked for something. Two more than 100 therefore cost windows
  // 2 and 3, the oldest silent ones.
  windows[0]!.say({ call: 1, name: 'signIn', args: ['Tural'] })
  windows[1]!.say({ subscribe: 1, name: 'people', args: [] })
  windows.push(windowOf('Tural'), windowOf('Tural'))
  expect(windows.filter(({ socket }) => socket.readyState !== 1)).toEqual(windows.slice(2, 4))
})

test('whoever has just come has time to ask, whatever a neighbour opens', () => {
  const busyWindow = () => {
    const { socket, say } = windowOf('Samir')
    say({ subscribe: 1, name: 'people', args: [] })
    return socket
  }
  const busy = Array.from({ length: 99 }, busyWindow)
  const { socket } = windowOf('Samir')
  // With 99 busy windows and a silent new one the 100 are full. The next 50 push out busy[0] to
  // busy[49], not the newcomer.
  for (let count = 0; count < 50; count++) busyWindow()
  expect([busy[49]!.readyState, socket.readyState]).toEqual([3, 1])
})

test('a message in more parts than a browser makes ends the connection', async () => {
  const socket = await open()
  // Empty parts add no length, so only their number, 201, can end the connection.
  for (let part = 0; part <= 200; part++) socket.send('', { fin: false })
  expect(await hears(socket)).toBe(false)
})

test('when all windows of a person together are too far behind, the slowest is cut off', () => {
  const [slow, quick] = [windowOf('Nigar', 31_000_000), windowOf('Nigar', 2_000_000)]
  // The ping of the quick window makes the server add up 33,000,000 waiting bytes, and the other
  // window pays for it.
  quick.say({ ping: 1 })
  expect([slow.socket.readyState, quick.socket.readyState]).toEqual([3, 1])
  expect(quick.socket.send).toHaveBeenCalled()
})
