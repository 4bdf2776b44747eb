/*
 * Follows changes from a Database's tables through a LiveServer, which works out the lists they
 * touch again, to the browser's side, where a Connection fills a Collection. Some tests run that
 * whole way over a real WebSocket; others connect a made-up socket to a LiveServer to control when
 * frames count as sent, or use tables, reads and collections alone. What the end-to-end tests open
 * is put into the shared `open`, which is emptied after each test.
 */
import { EventEmitter } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { autorun, when } from 'mobx'
import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { CallError, lostConnection } from './CallError'
import { Collection } from './client/Collection'
import { Connection, type Subscription } from './client/Connection'
import { sorted } from './selector'
import { Database } from './server/Database'
import { LiveServer } from './server/LiveServer'
import { hasPassed, noteReads, Reads } from './server/reads'
import { SharedWork } from './server/SharedWork'
import { takeSockets } from './server/sockets'
import { Asked } from './server/steps'
import { Table } from './server/Table'

// Lets code written for a browser find ws's class under the global name.
Object.assign(globalThis, { WebSocket })

interface Person {
  _id: string
  name: string
  town?: { name?: string; code?: number }
}

const open: (() => void)[] = []
afterEach(() => {
  // splice(0) empties the list while handing it over, so nothing is closed again after the next
  // test. In reverse, connections close before the server they were opened to.
  for (const close of open.splice(0).reverse()) close()
})

/** A back-end with one table of people: its rules read like the real ones. */
async function startServer(port = 0) {
  const people = new Table<Person>()
  // `live` is declared only below. That works because the callback first runs when a transaction
  // reports changes, and by then it is set.
  const database = new Database({ write() {} }, changes => live.changed(changes))
  const put = (person: Person) => database.transaction(() => database.put(people, person))
  const live = new LiveServer<string>({
    call(session, name, [value]) {
      // Answers come back as the first argument, except for 'wait', whose promise never settles:
      // it keeps a call open for as long as a test needs one unanswered.
      if (name === 'signIn') session.person = value as string
      else if (name === 'put') put(value as Person)
      else if (name === 'wait') return new Promise(() => {})
      else throw new CallError('unknownMethod', `There is no method ${name}`)
      return value
    },
    publish(session, name, [from, count]) {
      // Makes the order of login and subscriptions visible: a list asked for too early is refused
      // instead of coming out empty.
      if (!session.person) throw new CallError('userNotLoggedIn')
      // Brings the same documents as 'people' but only the code of their town, so that two
      // subscriptions overlap within one nested field.
      if (name === 'towns')
        return { people: people.find().map(({ _id, town }) => ({ _id, town: { code: town?.code } })) }
      // The arguments are how many to skip and how many to take: [1, 2] brings the second and
      // third by name.
      return { people: people.page({ sort: { name: 1 } }, Number(from), Number(count)) }
    },
    unexpected: error => console.error(error),
    idOf: name => name,
  })
  const http = createServer()
  const sockets = takeSockets(live)
  http.on('upgrade', (request, socket, head) => sockets.take(request, socket, head, 'test'))
  await new Promise<void>(resolve => http.listen(port, '127.0.0.1', resolve))
  // A test may call this itself to break the connection; it stays in `open` and then runs a second
  // time after the test.
  const stop = () => {
    sockets.end()
    http.close()
  }
  open.push(stop)
  return { put, stop, live, port: (http.address() as AddressInfo).port }
}

function connect(port: number, socket?: globalThis.WebSocket, mayMove?: () => boolean) {
  const people = new Collection<Person>()
  const connection = new Connection({
    url: `ws://127.0.0.1:${port}`,
    socket,
    // Whatever name a list arrives under, its documents land in the one collection that is
    // returned.
    collection: () => people as unknown as Collection,
    // Signs in whenever a connection is made, also after a break, since a server knows nobody on a
    // new socket. The answer itself is dropped.
    resume: async connection => void (await connection.callAhead('signIn', ['me'])),
    mayMove,
  })
  open.push(() => connection.close())
  return { people, connection }
}

/** What a fake socket sends, which is out at once. */
const noteIn = (sent: string[]) => (text: string, out: () => void) => {
  sent.push(text)
  out()
}

const names = (documents: object[]) => documents.map(document => (document as Person).name)

test('a page stays the page that a fresh subscription would bring', async () => {
  const { port, put } = await startServer()
  for (const name of ['Aysel', 'Emil', 'Leyla', 'Tural']) put({ _id: name, name })
  const { connection } = connect(port)
  const page = connection.subscribe('people', [1, 2])
  await when(() => page.ready)
  expect(names(page.documents())).toEqual(['Emil', 'Leyla'])

  // Aysel, Babək, Emil, Leyla is the new order, so the page from the second on is Babək and Emil.
  // Leyla has to leave without having changed herself.
  put({ _id: 'Tural', name: 'Babək' })
  await when(() => page.documents().length === 2 && names(page.documents())[0] === 'Babək')
  expect(names(page.documents())).toEqual(['Babək', 'Emil'])
})

test('while somebody works among them, rows keep their places and say how they are now', async () => {
  const { port, put } = await startServer()
  for (const name of ['Aysel', 'Emil', 'Leyla']) put({ _id: name, name })
  let isAtWork = true
  // Asked by the connection whether rows may move; the answer follows `isAtWork` as it stands at
  // that moment.
  const { connection } = connect(port, undefined, () => !isAtWork)
  const page = connection.subscribe('people', [0, 2])
  // The first argument tells the holders apart, so that 'a board' can let go below while 'the
  // table' still holds the places.
  page.keep('the table', 'places')
  await when(() => page.ready)

  // Held back while another screen wants all to stay, it is no news any more once a later one is there.
  page.keep('a board', 'all')
  await connection.call('put', [{ _id: 'Emil', name: 'Emilia' }])
  page.keep('a board', false)
  await connection.call('put', [{ _id: 'Emil', name: 'Emin' }])
  // Ordered by name the page would now be Emin and Leyla. As places are kept, Aysel's row stays
  // first and Leyla isn't shown yet.
  await connection.call('put', [{ _id: 'Aysel', name: 'Zaur' }])
  expect(names(page.documents())).toEqual(['Aysel', 'Emin'])
  // It has left the page, so that the back-end tells no more of it.
  connection.correct('Aysel', { name: 'Zaur' })
  expect(names(page.documents())).toEqual(['Zaur', 'Emin'])
  // A plain variable that nothing can observe, and no further change follows, so the connection
  // has to ask mayMove again by itself.
  isAtWork = false
  await when(() => names(page.documents())[1] === 'Leyla')
  expect(names(page.documents())).toEqual(['Emin', 'Leyla'])
})

test('parts of one document from two subscriptions are merged, and leave with theirs', async () => {
  const { port, put } = await startServer()
  put({ _id: 'a', name: 'Aysel', town: { name: 'Bakı', code: 12 } })
  const { connection, people } = connect(port)
  const page = connection.subscribe('people', [0, 5])
  const codes = connection.subscribe('towns', [])
  await when(() => page.ready && codes.ready)
  page.stop()
  // Stopping takes effect a microtask later, so the collection can be checked only after this.
  await Promise.resolve()
  // The name and the town's name came from the page alone and go with it. The code was brought by
  // both and stays for the other subscription, although it sits in the same `town` object.
  expect(people.find()).toEqual([{ _id: 'a', town: { code: 12 } }])
  codes.stop()
  await Promise.resolve()
  expect(people.count()).toBe(0)
})

test('after a break the login comes first, then the subscriptions; an unanswered call fails and is not repeated', async () => {
  const first = await startServer()
  first.put({ _id: 'a', name: 'Aysel' })
  const { connection } = connect(first.port)
  const page = connection.subscribe('people', [0, 5])
  await when(() => page.ready)

  // The method never answers, so this call is certain to be still open when the server stops.
  const unanswered = connection.call('wait', [1])
  first.stop()
  await expect(unanswered).rejects.toMatchObject({ error: lostConnection })
  // Without a connection a call fails instead of waiting for the next one. Had it been kept and
  // sent later, 'x' would show up in the last expectation.
  await expect(connection.call('put', [{ _id: 'x', name: 'x' }])).rejects.toMatchObject({ error: lostConnection })

  // The same port keeps the connection's address valid, while the tables are new: only a
  // subscription made again can bring Babək.
  const second = await startServer(first.port)
  second.put({ _id: 'b', name: 'Babək' })
  connection.reconnect()
  await when(() => names(page.documents())[0] === 'Babək')
  expect(names(page.documents())).toEqual(['Babək'])
})

test('lists go out with the login, not after its answer; what a visitor may not say yet follows that', async () => {
  const { port, put } = await startServer()
  put({ _id: 'a', name: 'Aysel' })
  // Opened before the Connection gets it, and the url given below leads elsewhere, so all that
  // arrives has come through this socket.
  const socket = new WebSocket(`ws://127.0.0.1:${port}`) as unknown as globalThis.WebSocket
  open.push(() => socket.close())
  await new Promise(resolve => socket.addEventListener('open', resolve))
  const people = new Collection()
  let accept = () => {}
  const accepted = new Promise<void>(resolve => {
    accept = resolve
  })
  const connection = new Connection({
    url: 'ws://127.0.0.1:1',
    socket,
    collection: () => people,
    // The login is answered at once, but resume stays pending until the test calls `accept`. That
    // holds open the time between the two.
    async resume(connection) {
      await connection.callAhead('signIn', ['me'])
      await accepted
    },
  })
  open.push(() => connection.close())
  // Both ask for the same five people. The 7,000 extra characters make the second request too long
  // for somebody not known to be signed in, so it must wait for resume to end.
  const [short, long] = [
    [0, 5],
    [0, 5, 'x'.repeat(7_000)],
  ].map(args => connection.subscribe('people', args)) as [Subscription, Subscription]
  await when(() => short.ready)
  expect(names(short.documents())).toEqual(['Aysel'])
  // The short list is already there while the connection does not yet call itself connected: it
  // can't have waited for resume.
  expect([connection.connected, long.ready]).toEqual([false, false])
  accept()
  await when(() => long.ready)
})

test('what is asked in one moment goes out in one frame, and comes back in one', async () => {
  const { port, put } = await startServer()
  put({ _id: 'a', name: 'Aysel' })
  const socket = new WebSocket(`ws://127.0.0.1:${port}`) as unknown as globalThis.WebSocket
  const { connection } = connect(port, socket)
  // Once this is answered the login is over, so the spies set up next count nothing but the
  // subscriptions.
  await connection.call('signIn', ['me'])
  const frames = { sent: vi.spyOn(socket, 'send'), heard: vi.fn() }
  socket.addEventListener('message', frames.heard)
  // Three different counts make three different lists; equal ones would be shared and prove
  // nothing about frames.
  const lists = [1, 2, 3].map(count => connection.subscribe('people', [0, count]))
  await when(() => lists.every(({ ready }) => ready))
  expect([frames.sent, frames.heard].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('who asks for the same list shares it, and it ends with the last of them', async () => {
  const { port, put } = await startServer()
  put({ _id: 'a', name: 'Aysel' })
  const { connection } = connect(port)
  const first = connection.subscribe('people', [0, 5])
  const second = connection.subscribe('people', [0, 5])
  await when(() => second.ready)
  first.stop()
  // Arrives only if the shared list outlived the first one's stop.
  put({ _id: 'b', name: 'Babək' })
  await when(() => second.documents().length === 2)
  second.stop()
  // Only now, with nobody left who asked for it, is the list given up and its documents gone.
  await Promise.resolve()
  expect(second.documents()).toEqual([])
})

test('a connection that died without a word is given up within seconds, where somebody waits', async () => {
  // setImmediate and setTimeout stay real, so frames still travel while the clock is moved by
  // hand.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  const { port, live } = await startServer()
  const { connection } = connect(port)
  await connection.call('signIn', ['me'])
  // The socket stays open but whatever arrives is swallowed, so the browser gets neither an answer
  // nor a close to go by.
  for (const session of live.sessions) session.receive = () => {}
  const unanswered = connection.call('put', [{ _id: 'a', name: 'Aysel' }])
  // Lets the call go out first, so that the twenty seconds pass while it is waiting.
  await new Promise(setImmediate)
  vi.advanceTimersByTime(20_000)
  await expect(unanswered).rejects.toMatchObject({ error: lostConnection })
  vi.useRealTimers()
})

test('what is longer than any message may be is refused here, and the connection goes on', async () => {
  const { connection } = connect((await startServer()).port)
  // Each ə takes two bytes in UTF-8: 500,000 of them make a message just over 1,000,000 bytes,
  // though its length in characters is only about half of that.
  await expect(connection.call('put', ['ə'.repeat(500_000)])).rejects.toMatchObject({ error: 'messageTooLong' })
  expect(await connection.call('signIn', ['me'])).toBe('me')
})

// All of these come from a socket that never signs in. The second is valid JSON with valid
// messages, and fails only because 101 of them are in one frame.
test.each([
  ['no JSON', 'hello', 'badMessage'],
  ['more than belongs together', `[${Array(101).fill('{"ping":1}')}]`, 'badMessage'],
  ['an unknown method', '{"call":1,"name":"nothing","args":[]}', 'unknownMethod'],
  ['a subscription without login', '{"subscribe":1,"name":"people","args":[]}', 'userNotLoggedIn'],
])('%s gets a clear error and the connection goes on', async (_, message, error) => {
  const { port } = await startServer()
  const socket = new WebSocket(`ws://127.0.0.1:${port}`)
  open.push(() => socket.close())
  await new Promise(resolve => socket.once('open', resolve))
  // Listens for one message only, so it must be called in the same turn as the send it belongs to.
  const next = () => new Promise<string>(resolve => socket.once('message', data => resolve(String(data))))
  socket.send(message)
  expect(await next()).toContain(error)
  // The number comes back in the pong, which tells this answer from a late one to the message
  // before.
  socket.send('{"ping":7}')
  expect(await next()).toBe('{"pong":7}')
})

test('while changes keep coming, nobody waits for all of them', async () => {
  const people = new Table<Person>()
  const database = new Database({ write() {} }, changes => live.changed(changes))
  const live = new LiveServer<string>({
    call() {},
    publish() {
      const found = people.find()
      // Blocks for 5 ms to make a list costly. Where six are worked out one by one that is 30 ms,
      // longer than the single turn left between two changes below.
      for (const start = performance.now(); performance.now() < start + 5; );
      return { people: found }
    },
    unexpected: console.error,
    idOf: name => name,
  })
  const frames = Array.from({ length: 6 }, (_, browser) => {
    const send = vi.fn((_, sent: () => void) => sent())
    const socket = Object.assign(new EventEmitter(), { readyState: 1, OPEN: 1, bufferedAmount: 0, send })
    live.connect(socket as never, 'test').receive(Buffer.from(`{"subscribe":${browser},"name":"people","args":[]}`))
    return socket.send
  })
  for (let round = 0; round < 20; round++) {
    database.transaction(() => database.put(people, { _id: 'a', name: `Aysel ${round}` }))
    // Gives the server one turn, then the next change makes its lists out of date again, so it
    // never gets to a point where all is done.
    await new Promise(setImmediate)
  }
  // Counted right after the last round, without waiting for things to settle: more than two frames
  // have to reach every browser while the changes go on.
  for (const send of frames) expect(send.mock.calls.length).toBeGreaterThan(2)
})

test('while others keep changing what somebody has open, his call is answered', async () => {
  const people = new Table<Person>()
  const database = new Database({ write() {} }, changes => live.changed(changes))
  const put = (_id: string, name: string) => database.transaction(() => database.put(people, { _id, name }))
  const live = new LiveServer<string>({
    // Stores the method's name as a person's name, so the effect of the call can be recognised by
    // 'mine' in the lists.
    call: (_, name) => put('own', name),
    publish() {
      const found = people.find()
      for (const start = performance.now(); performance.now() < start + 5; );
      return { people: found }
    },
    unexpected: console.error,
    idOf: name => name,
  })
  const sent: string[] = []
  const socket = { readyState: 1, OPEN: 1, bufferedAmount: 0, send: noteIn(sent) }
  const session = live.connect(Object.assign(new EventEmitter(), socket) as never, 'test')
  for (const number of [1, 2, 3]) session.receive(Buffer.from(`{"subscribe":${number},"name":"people","args":[]}`))
  session.receive(Buffer.from('{"call":4,"name":"mine","args":[]}'))
  const answer = () => sent.findIndex(text => text.includes('"answer":4'))
  // Changes the table again after each turn, so the lists never settle. The limit of 50 makes a
  // call that is never answered fail instead of hanging.
  for (let round = 0; round < 50 && answer() < 0; round++) {
    await new Promise(setImmediate)
    put('others', `${round}`)
  }
  expect(answer()).toBeGreaterThan(0)
  // The caller's own change has to be on its way before the answer: whoever awaits the call then
  // finds its effect in his list.
  expect(sent.slice(0, answer()).join()).toContain('mine')
})

test('news of a list come in their order, also when a call changes it while others are still worked out', async () => {
  const people = new Table<Person>()
  const database = new Database({ write() {} }, changes => live.changed(changes))
  const put = (name: string) => database.transaction(() => database.put(people, { _id: 'a', name }))
  const live = new LiveServer<string>({
    call: (_, name) => put(name),
    publish() {
      const found = people.find()
      for (const start = performance.now(); performance.now() < start + 10; );
      return { people: found }
    },
    unexpected: console.error,
    idOf: name => name,
  })
  const sent: string[] = []
  const socket = { readyState: 1, OPEN: 1, bufferedAmount: 0, send: noteIn(sent) }
  const session = live.connect(Object.assign(new EventEmitter(), socket) as never, 'test')
  for (const number of [1, 2, 3]) session.receive(Buffer.from(`{"subscribe":${number},"name":"people","args":[]}`))
  while (!sent.join().includes('"lists":3')) await new Promise(setImmediate)
  // Forgets the first lists, so that only news of the two changes is compared.
  sent.length = 0
  put('early')
  // One turn is enough to begin on 'early' but not to finish three lists of 10 ms, so the call
  // comes in between.
  await new Promise(setImmediate)
  session.receive(Buffer.from('{"call":4,"name":"late","args":[]}'))
  while (!sent.join().includes('"answer":4')) await new Promise(setImmediate)
  expect(sent.join()).toMatch(/early.*late/)
  // The line above only needs one early before one late; this one rules out that a list worked out
  // before the call is sent after it.
  expect(sent.join()).not.toMatch(/late.*early/)
})

test('whoever takes his news slowly gets what has gathered meanwhile at once', async () => {
  const people = new Table<Person>()
  const database = new Database({ write() {} }, changes => live.changed(changes))
  const publish = () => ({ people: people.find() })
  const live = new LiveServer<string>({ call() {}, publish, unexpected: console.error, idOf: name => name })
  // Does not call back by itself, so a frame counts as still on its way until `taken` says
  // otherwise.
  const send = vi.fn()
  const socket = Object.assign(new EventEmitter(), { readyState: 1, OPEN: 1, bufferedAmount: 0, send })
  live.connect(socket as never, 'test').receive(Buffer.from('{"subscribe":1,"name":"people","args":[]}'))
  const taken = async () => {
    // Reports the last frame as sent, then gives the server a turn to send what has gathered, and
    // returns the newest text.
    send.mock.lastCall?.[1]()
    await new Promise(setImmediate)
    return send.mock.lastCall?.[0]
  }
  for (const name of ['Aysel', 'Emil', 'Leyla']) {
    database.transaction(() => database.put(people, { _id: name, name }))
    await new Promise(setImmediate)
  }
  // Three changes came while the first frame was out, and none of them has caused a frame of its
  // own.
  expect(send).toHaveBeenCalledTimes(1)
  expect(await taken()).toMatch(/Aysel.*Emil.*Leyla/)
  // Confirms the second frame. Nothing has gathered since, so no third one may follow.
  await taken()
  expect(send).toHaveBeenCalledTimes(2)
})

test('a rule that throws leaves no trace', () => {
  const people = new Table<Person>()
  const written: unknown[] = []
  const database = new Database({ write: changes => written.push(changes) }, () => {})
  database.transaction(() => database.put(people, { _id: 'a', name: 'Aysel', town: { name: 'Bakı' } }))
  expect(() =>
    database.transaction(() => {
      // Changes and then removes the same document before the throw, so both steps have to be
      // taken back, down to the state before the first.
      database.put(people, { _id: 'a', name: 'Other', town: { name: 'Gəncə' } })
      database.remove(people, 'a')
      throw new Error('no')
    }),
  ).toThrow('no')
  // Asks by the nested field too: the old town must find Aysel again and the discarded one nobody.
  expect(people.lookUp('town.name', 'Bakı').map(({ name }) => name)).toEqual(['Aysel'])
  expect(people.lookUp('town.name', 'Gəncə')).toEqual([])
  expect(people.page({ sort: { name: 1 } }, 0, 10)).toHaveLength(1)
  // Only the first transaction was handed on to be written; the failed one never got that far.
  expect(written).toHaveLength(1)
})

test('readers are drawn again only for what they read', async () => {
  const people = new Collection<Person>()
  let drawn = 0
  autorun(() => {
    drawn++
    // Nothing is stored under 'a' yet, but having asked for it counts as a read: Babək's arrival
    // leaves the reader alone, Aysel's draws it again.
    people.get('a')
  })
  people.bring('test', { _id: 'b', name: 'Babək' })
  expect(drawn).toBe(1)
  people.bring('test', { _id: 'a', name: 'Aysel' })
  expect(drawn).toBe(2)
})

test('a page sorted by names from another table follows them', () => {
  const people = new Table<Person & { boss: string }>()
  const bosses = new Table<Person>()
  // Holds for every transaction whether it touched what the latest page had read. `page` replaces
  // `reads`, so the callback must look it up anew each time.
  const changed: boolean[] = []
  let reads = new Reads()
  const database = new Database({ write() {} }, changes => changed.push(reads.touchedBy(changes)))
  const put = <Doc extends Person>(table: Table<Doc>, person: Doc) =>
    database.transaction(() => database.put(table, person))
  const page = () => {
    reads = new Reads()
    return noteReads(reads, () => {
      // The table sorts by what `of` makes of the stored boss id. The version comes from the other
      // table, so that an order made with older names isn't taken for a current one.
      const names = { version: bosses.version, variant: 'name', of: (id: unknown) => bosses.get(id as string)?.name }
      return people.page({ sort: { boss: 1 }, names }, 0, 1).map(({ name }) => name)
    })
  }
  put(bosses, { _id: 'a', name: 'Aysel' })
  put(bosses, { _id: 'b', name: 'Babək' })
  put(people, { _id: '1', name: 'Emil', boss: 'b' })
  put(people, { _id: '2', name: 'Leyla', boss: 'a' })
  expect(page()).toEqual(['Leyla'])
  // No person changes here. Aysel's new name Zaur now comes after Babək, so Emil moves ahead of
  // Leyla, and the page has to count as touched by a table it only read names from.
  put(bosses, { _id: 'a', name: 'Zaur' })
  expect(changed.at(-1)).toBe(true)
  expect(page()).toEqual(['Emil'])
})

test('orders by names that have changed since take no memory, whoever saw which of them', async () => {
  // The flag reaches only contexts made after it is set, which is why gc is fetched from a new one
  // below.
  setFlagsFromString('--expose-gc')
  const people = new Table<Person & { boss: string }>()
  people.put('1', { _id: '1', name: 'Emil', boss: 'a' })
  const asked = Array.from({ length: 20 }, (_, version) => {
    // A version and a variant of its own each time, so none of the 20 orders can serve for
    // another.
    const names = { version, variant: `hidden ${version}`, of: (id: unknown) => id }
    people.page({ sort: { boss: 1 }, names }, 0, 1)
    return new WeakRef(names)
  })
  // A WeakRef keeps its target alive until the current job ends, so without this turn gc could
  // free none of them.
  await new Promise(setImmediate)
  runInNewContext('gc')()
  expect(asked.filter(names => names.deref()).length).toBeLessThan(3)
  // Uses the table after the collection, so it was reachable all along: the names were let go by
  // the table and not together with it.
  expect(people.size).toBe(1)
})

test.each([
  [1, ['early', 'late', 'none']],
  [-1, ['late', 'early', 'none']],
] as const)('in a list sorted by %i, whoever has no date stands last', (direction, ids) => {
  const events = new Table<{ _id: string; at?: Date }>()
  // Stored in neither of the expected orders. Downwards is not simply the reverse of upwards,
  // since 'none' stays at the end both times.
  const documents = [{ _id: 'none' }, { _id: 'late', at: new Date(2) }, { _id: 'early', at: new Date(1) }]
  for (const document of documents) events.put(document._id, document)
  const sort = { at: direction }
  // The server's pages and the sorting in the selector have to agree, or a list would change its
  // order between them.
  for (const list of [events.page({ sort }, 0, 3), sorted(documents, sort)])
    expect(list.map(({ _id }) => _id)).toEqual(ids)
})

test('whoever is refused what several share is asked again once the reason is gone', () => {
  const people = new Table<Person>()
  const shared = new SharedWork()
  const reads = new Reads()
  const refuse = () => {
    // Reads before it throws. That read must reach the asker's Reads through the shared work, or
    // nothing would tell him when Ann comes.
    if (!people.get('Ann')) throw new Error('Ann is not here')
  }
  expect(() => noteReads(reads, () => shared.get('of Ann', refuse))).toThrow('Ann is not here')
  expect(reads.touchedBy([{ table: people, id: 'Ann', after: { _id: 'Ann' } }])).toBe(true)
})

test('records of a period are found in order, and only changes within it count', () => {
  const events = new Table<{ _id: string; at?: Date }>()
  let touched = false
  let reads = new Reads()
  const database = new Database({ write() {} }, changes => {
    touched = reads.touchedBy(changes)
  })
  // Day 0 stands for no date at all, so 'never' is stored without one and may not turn up in a
  // period.
  const put = (_id: string, day?: number) =>
    database.transaction(() => database.put(events, { _id, at: day ? new Date(2026, 0, day) : undefined }))
  const january = (from: number, to: number) => {
    // Starts afresh for each question, so `touched` speaks only of the period asked for last.
    reads = new Reads()
    return noteReads(reads, () => events.between('at', new Date(2026, 0, from), new Date(2026, 0, to))).map(
      ({ _id }) => _id,
    )
  }
  for (const [id, day] of [
    ['c', 9],
    ['a', 3],
    ['never', 0],
    ['b', 5],
    ['d', 20],
  ] as const)
    put(id, day)
  // Both ends belong to the period: the 3rd and the 9th are in, the 20th is not.
  expect(january(3, 9)).toEqual(['a', 'b', 'c'])
  put('e', 10)
  expect(touched).toBe(false)
  // Moves from the 10th, outside the 3rd to the 9th, to the 4th inside. Coming in by a change
  // counts just as a new record would.
  put('e', 4)
  expect(touched).toBe(true)
  expect(january(4, 8)).toEqual(['e', 'b'])
})

test('an order that is made step by step holds what changes meanwhile, few or many', () => {
  const people = new Table<Person>()
  // 7919 and 10,007 have no common divisor, so numbers below 10,007 get different names in a
  // scattered order: 1 gives 07919, 2 gives 05831. Padding makes the order of the texts that of
  // the numbers.
  const nameOf = (number: number) => `${(number * 7919) % 10_007}`.padStart(5, '0')
  // Without a name the document is removed.
  const put = (id: number, name?: string) => people.put(`${id}`, name ? { _id: `${id}`, name } : undefined)
  const page = () => names(people.page({ sort: { name: 1 } }, 0, 9_999))
  // Sorts all documents anew, as a measure that doesn't depend on the order the table keeps.
  const sorted = () => names(people.find()).sort()
  for (let id = 0; id < 3_000; id++) put(id, nameOf(id))
  // prepareOrder does a part of the work and tells whether it is finished. In between, a document
  // goes, one gets another name or is new, and one is added, in parts already sorted as well as in
  // others.
  for (let step = 0; !people.prepareOrder({ name: 1 }); step++) {
    put(step * 3)
    put(step * 5 + 1, nameOf(step + 5_000))
    put(step + 3_000, nameOf(step + 3_000))
  }
  expect(page()).toEqual(sorted())
  for (const changes of [3, 700]) {
    // Every third change removes and the others rename: of the first three, document 0 goes while
    // 4 and 8 get new names.
    for (let id = 0; id < changes; id++) put(id * 4, id % 3 ? nameOf(id + 6_000) : undefined)
    expect(page()).toEqual(sorted())
  }
})

test('orders that are forgotten come again for whoever asks, also while a list needs two of them', () => {
  const people = new Table<Person>()
  const put = (id: number) => people.put(`${id}`, { _id: `${id}`, name: `${(id * 7919) % 10_007}`.padStart(5, '0') })
  for (let id = 0; id < 3_000; id++) put(id)
  // Needs the order upwards and the one downwards in a single run, so having one of them ready is
  // not enough.
  const both = () => ([1, -1] as const).map(name => names(people.page({ sort: { name } }, 0, 9_999)))
  const asked = new Asked(both)
  let steps = 0
  // Forgets orders at every 30th step while the list is still being made. The list has to be
  // finished nonetheless; the bound of 1,000 turns endless starting over into a failure.
  while (!asked.goOn(0) && steps < 1_000) if (++steps % 30 === 0) people.forgetOrders()
  expect(steps).toBeLessThan(1_000)
  // One call does not yet give up everything: the second still reports a large amount, and only
  // the third finds nothing left.
  people.forgetOrders()
  expect(people.forgetOrders()).toBeGreaterThan(100_000)
  expect(people.forgetOrders()).toBe(0)
  put(3_000)
  const sorted = names(people.find()).sort()
  // Both orders are made again from the documents, including the one added after they were
  // forgotten.
  expect(both()).toEqual([sorted, sorted.toReversed()])
})

test('documents that were gone for a moment stand in their order, whichever slots they have come back to', () => {
  const people = new Table<Person>()
  const put = (...ids: string[]) => {
    for (const _id of ids) people.put(_id, { _id, name: _id })
  }
  const page = () => names(people.page({ sort: { name: 1 } }, 0, 9))
  put('Ann', 'Bob', 'Cem', 'Dan')
  // Also makes the table build its order now, so that the removals and returns below have to be
  // worked into an existing one.
  expect(page()).toEqual(['Ann', 'Bob', 'Cem', 'Dan'])
  for (const gone of ['Bob', 'Cem']) people.put(gone, undefined)
  // Both come back under their old names, but either may get the slot that the other has left. A
  // place in the order that trusted the slot would then show them the wrong way round.
  put('Bob', 'Cem')
  expect(page()).toEqual(['Ann', 'Bob', 'Cem', 'Dan'])
})

test('whatever takes long is made while others are served', async () => {
  const people = new Table<Person>()
  // The names are all different, and only document 0 is called "0", which as a text comes before
  // the rest. Finding that single row takes an order of all 50,000.
  for (let id = 0; id < 50_000; id++) people.put(`${id}`, { _id: `${id}`, name: `${(id * 7919) % 50_021}` })
  const first = () => people.page({ sort: { name: 1 } }, 0, 1)
  const live = new LiveServer<string>({
    call: first,
    publish: () => ({ people: first() }),
    unexpected: console.error,
    idOf: name => name,
  })
  const sent: string[] = []
  const socket = { readyState: 1, OPEN: 1, bufferedAmount: 0, send: noteIn(sent) }
  const session = live.connect(Object.assign(new EventEmitter(), socket) as never, 'test')
  session.receive(Buffer.from('{"call":1,"name":"first","args":[]}'))
  session.receive(Buffer.from('{"subscribe":2,"name":"people","args":[]}'))
  let turns = 0
  // Counts the turns of the event loop until both answers are out. Sorting in one go would need
  // only a few; more than five show that others could have been served in between.
  for (; sent.length < 2; turns++) await new Promise(setImmediate)
  expect(turns).toBeGreaterThan(5)
  expect(sent[0]).toContain('"name":"0"')
  expect(sent[1]).toContain('"name":"0"')
})

test('whoever asks for much keeps nobody else waiting', async () => {
  const asked: string[] = []
  const live = new LiveServer<string>({
    call(_, name) {
      // Notes who is served in which order, then blocks for 3 ms, so that 30 calls can't be over
      // in one short turn.
      asked.push(name)
      for (const start = performance.now(); performance.now() < start + 3; );
    },
    publish: () => ({}),
    unexpected: console.error,
    idOf: name => name,
  })
  const windowOf = (person: string) => {
    const socket = { readyState: 1, OPEN: 1, bufferedAmount: 0, send() {} }
    // Nobody signs in here, so what the 30 greedy windows have in common is the second argument of
    // connect.
    const session = live.connect(Object.assign(new EventEmitter(), socket) as never, person)
    return () => session.receive(Buffer.from(`{"call":1,"name":"${person}","args":[]}`))
  }
  const greedy = Array.from({ length: 30 }, () => windowOf('greedy'))
  const modest = windowOf('modest')
  for (const ask of greedy) ask()
  modest()
  while (asked.length < 31) await new Promise(setImmediate)
  // Asked last of 31, and in plain order of arrival would be at index 30. Being among the first
  // five means that people take turns, not single calls.
  expect(asked.indexOf('modest')).toBeLessThan(5)
})

test('what comes into a list only with its time is waited for, also where the list is part of another one', () => {
  const people = new Table<Person & { due: Date }>()
  const [reads, whole] = [new Reads(), new Reads()]
  noteReads(reads, () => people.find(({ due }) => hasPassed(due)))
  // Included while the table is still empty, so a time that `reads` learns of only later has to
  // reach `whole` as well.
  whole.include(reads)
  const ann = { _id: 'ann', name: 'Ann', due: new Date(Date.now() + 60_000) }
  // Ann isn't due for a minute, so she changes nothing in the list now. Checking her against the
  // filter is what brings up the time to wait for.
  expect(whole.touchedBy([{ table: people, id: ann._id, after: ann }])).toBe(false)
  expect(whole.until).toBe(ann.due.getTime())
})

test('a list that depends on the time is worked out again when that has come, and not before', () => {
  const people = new Table<Person>()
  const noon = new Date(2026, 5, 1, 12)
  vi.useFakeTimers({ now: new Date(2026, 5, 1, 11, 58), toFake: ['Date'] })
  // Asking hasPassed for noon is what ties the list to the clock; apart from that it reads only
  // the table, which never changes here.
  const publish = vi.fn(() => ({ people: hasPassed(noon) ? [{ _id: 'late' }] : people.find() }))
  const live = new LiveServer<string>({ call() {}, publish, unexpected: console.error, idOf: name => name })
  const socket = Object.assign(new EventEmitter(), { readyState: 1, OPEN: 1, bufferedAmount: 0, send: vi.fn() })
  const session = live.connect(socket as never, 'test')
  session.receive(Buffer.from('{"subscribe":1,"name":"people","args":[]}'))
  const tickAt = (hour: number, minute: number) => {
    vi.setSystemTime(new Date(2026, 5, 1, hour, minute))
    // Only Date is replaced, so the passing of time is made known by hand, and flush then has the
    // session do its work before the expectations.
    live.tick()
    session.flush()
  }
  tickAt(11, 59)
  expect(publish).toHaveBeenCalledTimes(1)
  tickAt(12, 0)
  // Noon itself already counts as passed. A minute later nothing is left to wait for, so the list
  // is not worked out a third time.
  expect(publish).toHaveBeenCalledTimes(2)
  expect(socket.send.mock.lastCall?.[0]).toContain('late')
  tickAt(12, 1)
  expect(publish).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
