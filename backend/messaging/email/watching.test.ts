/*
 * Tests the watching of mailboxes against small IMAP servers on this machine. `connect` stores a
 * person's mailbox settings and has the watcher look at them, then `have` waits until the expected
 * subjects are stored for him. The servers stay open until the end, so a test can come back to a
 * mailbox it has left. People and their mails are shared between the tests, which is why some of
 * them filter by subject or address, or disconnect at their end.
 */
import { type AddressInfo, createServer, type Server } from 'node:net'
import { Inboxes } from 'backend/messaging/kinds'
import { IncomingEmails } from 'backend/platform/correspondence'
import { Tenants, Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { hashToken } from 'backend/platform/secrets'
import { eventually, openDemo } from 'backend/testing'
import type { EmailSettings } from 'model/messaging/emailSettings'
import { afterAll, expect, test, vi } from 'vitest'
import { openTestInbox } from './testInbox'
import { stopWatching, watchMailboxes } from './watching'

const { backend, personOf, callAs, publishTo } = await openDemo()
backend.isPublicAddress = one => one === '127.0.0.1'
const servers: Server[] = []
afterAll(() => {
  stopWatching(backend)
  for (const server of servers) server.close()
})

/** Its mails are numbered from 1, as those of every other server here. */
async function openMailbox(user: string, ...subjects: string[]) {
  // There is no Message-ID in these mails, so the tests that use them do without one.
  const raw = (subject: string) => `From: leyla@poct.example\r\nSubject: ${subject}\r\n\r\nSalam`
  const { server, add, read } = await openTestInbox(...subjects.map(raw))
  servers.push(server)
  return { settings: settingsOf(user, server), add: (subject: string) => add(raw(subject)), read }
}

const settingsOf = (user: string, server: Server, imapHost = '127.0.0.1'): EmailSettings => ({
  host: 'smtp.example',
  port: 465,
  secure: true,
  imapHost,
  imapPort: (server.address() as AddressInfo).port,
  imapSecure: false,
  auth: { user, pass: 'right' },
})

function connect(username: string, email_settings?: EmailSettings) {
  const me = personOf(username)
  // The settings have to be stored before the watcher looks. Called without settings, this takes
  // the mailbox away from the person.
  me.transaction(() => me.change(Users, me.id, { email_settings }))
  watchMailboxes(backend)
}

const emailsOf = (me: Me) => me.entries(IncomingEmails).newest({ key: me.id }, 0, 50)
const have = (username: string, ...subjects: string[]) =>
  eventually(() => {
    // What is found is sorted and the expectation is not, so callers name the subjects in sorted
    // order: "new 1" before "old 1".
    const found = emailsOf(personOf(username)).map(({ subject }) => subject)
    expect(found.sort()).toEqual(subjects)
  })
/** Servers know the second in which a mail came. */
const nextSecond = () => new Promise(later => setTimeout(later, 1_000))

test('no mail is lost or comes twice where a mailbox is exchanged for another one', async () => {
  // Both servers give out numbers from 1 under the same UIDVALIDITY, so number 1 is "old 1" here
  // and "new 1" there.
  const old = await openMailbox('old@tea.example', 'old 1', 'old 2')
  const next = await openMailbox('new@tea.example', 'new 1', 'new 2', 'new 3')
  connect('seller', old.settings)
  await have('seller', 'old 1', 'old 2')
  connect('seller', next.settings)
  await have('seller', 'new 1', 'new 2', 'new 3', 'old 1', 'old 2')
  const first = emailsOf(personOf('seller')).find(({ subject }) => subject === 'old 1')!
  // "old 1" still lies on its server, and must not come back when that mailbox is connected again.
  callAs('seller', 'email.remove', [first._id])
  await nextSecond()
  old.add('old 3')
  connect('seller', old.settings)
  await have('seller', 'new 1', 'new 2', 'new 3', 'old 2', 'old 3')

  // The address is the same but the host is another, and "moved 1" gets number 1, which "old 1"
  // had on the former server. It has to come in nevertheless.
  const moved = await openMailbox('old@tea.example')
  connect('seller', { ...moved.settings, imapHost: 'localhost' })
  await nextSecond()
  moved.add('moved 1')
  await have('seller', 'moved 1', 'new 1', 'new 2', 'new 3', 'old 2', 'old 3')
})

test('what somebody reads on his phone is read here too, but nothing of the company’s mailbox', async () => {
  const [own, company] = [await openMailbox('own@tea.example', 'a', 'b'), await openMailbox('all@tea.example', 'c')]
  const me = personOf('demo')
  // The pattern leaves out whatever other unread mails the person or the company has.
  const unread = (owner: string) =>
    me
      .entries(IncomingEmails)
      .newest({ key: `unread ${owner}` }, 0, 50)
      .flatMap(({ subject = '' }) => (/^[abcd]$/.test(subject) ? subject : []))
      .sort()
  me.transaction(() => me.change(Tenants, me.tenantId, { email_settings: company.settings }))
  connect('demo', own.settings)
  await eventually(() => expect([unread(me.id), unread(me.tenantId)]).toEqual([['a', 'b'], ['c']]))
  company.read(1)
  own.read(2)
  await eventually(() => expect(unread(me.id)).toEqual(['a']))
  // "d" is announced on the same connection after the flag of "c". Once it is here and "c" is
  // still unread, the flag has been passed over and not merely delayed.
  company.add('d')
  await eventually(() => expect(unread(me.tenantId)).toEqual(['c', 'd']))
})

test('of letters with one name every one comes in, and one that is moved away and back is here once', async () => {
  const { server, add, take, renumber } = await openTestInbox()
  servers.push(server)
  const arrived = new Date()
  // Message-ID and time of arrival are the same for all of these, so two letters called "2" do not
  // differ in anything but their number on the server.
  const order = (name: string) => `From: Tea Shop\r\nMessage-ID: <${+arrived}@shop>\r\nSubject: ${name}\r\n\r\nSalam`
  const have = (...subjects: string[]) =>
    eventually(() => {
      // Counts the mails of this one mailbox, whatever else the person has received.
      const found = emailsOf(personOf('newcomer')).filter(({ syncedAddress }) => syncedAddress === 'shop@tea.example')
      expect(found.map(({ subject }) => subject).sort()).toEqual(subjects)
    })
  const comeAgain = () => connect('newcomer', settingsOf('shop@tea.example', server))
  for (const name of ['1', '2', '2']) add(order(name), arrived)
  comeAgain()
  await have('1', '2', '2')
  expect(emailsOf(personOf('newcomer'))[0]!.from).toEqual([{ address: '', name: 'Tea Shop' }])

  // Numbers 2 and 3, both called "2", go away, and "3" gets number 4. Put back, the two have
  // numbers 5 and 6, yet there must still be two of them.
  const backs = [2, 3].map(take)
  add(order('3'), arrived)
  await have('1', '2', '2', '3')
  for (const back of backs) back()
  add(order('4'), arrived)
  await have('1', '2', '2', '3', '4')
  // The one that stands there by now is no twin of itself.
  take(5)()
  // The letter just moved has come back as number 8. This is number 9, a third one of the same
  // content, so three are expected.
  add(order('2'), arrived)
  add(order('5'), arrived)
  await have('1', '2', '2', '2', '3', '4', '5')

  connect('newcomer')
  add(order('6'), arrived)
  // The eight letters are now numbered 1 to 8 under a new UIDVALIDITY. "6" has number 8, which one
  // of the "2" had before, and is the only one to be added.
  renumber()
  comeAgain()
  await have('1', '2', '2', '2', '3', '4', '5', '6')
})

test('mails that an earlier version took for those of another mailbox come in, and no others', async () => {
  const { settings } = await openMailbox('new@tea.example', 'new 1', 'new 2', 'new 3')
  const me = personOf('murad')
  const old = { userId: me.id, syncedAddress: 'old@tea.example', messageId: 'old', from: [], to: [], read: true }
  // Stored under number 2 with the old address, while the record below says that the new address
  // has been read up to number 3. So "new 2" alone is to be fetched: "new 1" and "new 3" must stay
  // away.
  const _id = hashToken(`${me.id} 1 2`)
  me.transaction(() => {
    const { database } = backend.store
    database.put(me.entries(IncomingEmails), { _id, uid: '2', subject: 'old 2', createdAt: new Date(), ...old })
    const known = { _id: me.id, address: 'new@tea.example', uidValidity: '1', lastUid: 3, latest: new Date() }
    database.put(me.table(Inboxes), { ...known, isRefused: false, mayLack: true })
  })
  connect('murad', settings)
  await have('murad', 'new 2', 'old 2')
  await eventually(() => expect(me.get(Inboxes, me.id)?.mayLack).toBeUndefined())
})

test('a mail server that is down is looked for every minute', async () => {
  // Only the date is false; timers run on, so that sockets and `eventually` still work.
  vi.useFakeTimers({ toFake: ['Date'] })
  let tries = 0
  const server = createServer(socket => {
    tries++
    socket.destroy()
  })
  servers.push(server)
  await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
  connect('manager', settingsOf('manager@tea.example', server))
  for (let minute = 1; minute <= 6; minute++) {
    await eventually(() => {
      // Called again on each attempt, because the next try is due only when the false clock has
      // moved on by a minute.
      watchMailboxes(backend)
      expect(tries).toBeGreaterThanOrEqual(minute)
    })
    vi.setSystemTime(Date.now() + 60_000)
  }
  // A server that cannot be reached is not reported as a mailbox that was refused.
  expect(publishTo('manager', 'refusedMailboxes').refused_mailboxes).toEqual([])
  connect('manager')
  vi.useRealTimers()
})

test('a mailbox whose connection breaks after a while is open again at once', async () => {
  const { server } = await openTestInbox()
  servers.push(server)
  let connections = 0
  const cut = new Promise<() => void>(opened =>
    server.on('connection', socket => {
      connections++
      // A promise is settled once, so `cut` stays with the first connection, however many follow.
      opened(() => socket.destroy())
    }),
  )
  connect('murad', settingsOf('cut@tea.example', server))
  // Once the address is noted, the first connection has got past signing in, and can be cut.
  await eventually(() => expect(personOf('murad').get(Inboxes, personOf('murad').id)?.address).toBe('cut@tea.example'))
  // Two minutes pass on the clock, so that the connection has lasted a while when it breaks.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 120_000 })
  ;(await cut)()
  // `watchMailboxes` is not called again here, unlike in the test before: the second connection
  // has to come from the watcher itself.
  await eventually(() => expect(connections).toBe(2))
  connect('murad')
  vi.useRealTimers()
})

/**
 * Gives at least 100,000 characters in whole pieces: one of 24 characters is repeated 4,167 times,
 * which makes 100,008.
 */
const endless = (piece: string) => piece.repeat(Math.ceil(100_000 / piece.length))

/** What a server says instead of its answer to a command, without end. */
test.each<[what: string, command: string, said: string]>([
  ['new mails', 'IDLE', '* 5 EXISTS\r\n* 6 EXISTS\r\n'],
  ['its greeting', '', 'a'],
  ['a line', 'LOGIN', '* OK a'],
  ['numbers of mails', 'UID SEARCH', '* SEARCH 1 2 3 4 5 6 7 8 9\r\n'],
  ['mails that nobody has asked for', 'UID FETCH', '* 1 FETCH (UID 7 FLAGS ())\r\n'],
  ['a mail', 'UID FETCH', `* 1 FETCH (UID 1 BODY[]<0> {79999999}\r\n${'a'.repeat(1_000)}`],
])('a server that does not end %s is given up', async (_what, command, said) => {
  // What the server says properly until the chosen command comes; a command without an entry, such
  // as LOGIN, gets a plain OK.
  const answers: Record<string, string> = {
    CAPABILITY: '* CAPABILITY IMAP4rev1 IDLE\r\n',
    EXAMINE: '* 1 EXISTS\r\n* OK [UIDVALIDITY 1] -\r\n* OK [UIDNEXT 2] -\r\n',
    'UID SEARCH': '* SEARCH 1\r\n',
  }
  let sent = 0
  const ended = new Promise<void>(end => {
    const server = createServer(socket => {
      socket.on('error', () => undefined).on('close', () => end())
      const flood = () => {
        const text = endless(said)
        // Writes until the buffer is full and goes on at `drain`. The piece that filled it is sent
        // as well, so it is counted after the loop.
        while (!socket.destroyed && socket.write(text)) sent += text.length
        sent += text.length
        socket.once('drain', flood)
      }
      // Without a command it is the greeting that does not end.
      if (!command) return flood()
      socket.write('* OK ready\r\n')
      socket.on('data', data => {
        for (const line of String(data).split('\r\n')) {
          const [, tag, asked = ''] = /^(\w+) ((?:UID )?\w+)/.exec(line) ?? []
          if (asked === command) return flood()
          if (tag) socket.write(`${answers[asked] ?? ''}${tag} OK done\r\n`)
        }
      })
    })
    servers.push(server)
    // The count of servers gives each case an address of its own.
    server.listen(0, '127.0.0.1', () => connect('newcomer', settingsOf(`liar${servers.length}@tea.example`, server)))
  })
  // The server does not hang up by itself, so this waits until the watcher does.
  await ended
  expect(sent).toBeLessThan(100_000_000)
  const told = () => publishTo('newcomer', 'refusedMailboxes').refused_mailboxes?.length
  // Unlike a server that is down, one that is given up is reported to the person.
  await eventually(() => expect(told()).toBe(1))
  connect('newcomer')
})
