/*
 * Signs people in and out, changes passwords and follows recovery links, calling the server's
 * methods through the live host and then looking at sessions, login records and the outbox. One
 * demo backend serves all tests, so what one leaves behind is there for the next: replaced
 * passwords, live connections and the counters of attempts, which accounts.ts keeps per module.
 * That is why some tests set an address of their own, and why their order matters.
 */
import { Logins, Users } from 'backend/platform/kinds'
import { hashPassword, hashToken } from 'backend/platform/secrets'
import type { Person } from 'backend/platform/visitor'
import { openDemo } from 'backend/testing'
import type { Session } from 'live/server/LiveServer'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test, vi } from 'vitest'
import { changePassword } from './accounts'

const { backend, sessionOf, personOf, publishTo } = await openDemo({ demoPassword: 'old password' })

/** An open connection on which that login is used. */
function connect(userId: string, token: string) {
  // Registered with the live server, because changePassword and logout go through
  // backend.live.sessions to find whom they sign out.
  const session = backend.live.connect({ readyState: 0, OPEN: 1, on() {} } as never, 'test')
  session.person = { userId, token }
  return session
}

const call = (session: Session<Person>, name: string, ...args: unknown[]) => backend.live.host.call(session, name, args)

test('a login with the old password that is under way while the password changes is refused', async () => {
  // Not awaited, so the change below lands while the login is pending. After its slow check, login
  // compares the stored hash with the one it started from and refuses if they differ.
  const login = backend.live.host.call(sessionOf(), 'login', ['seller', 'old password'])
  backend.store.database.transaction(() => changePassword(backend, 'demoUserseller', 'another hash'))
  await expect(login).rejects.toThrow('Wrong user or password')
})

test.each(['Seller', ' SELLER@Tolvan.example '])('somebody signs in as "%s", in whatever letters', async name => {
  const password = 'a new password'
  const { store } = backend
  const hash = await hashPassword(password)
  // The test above left 'another hash' for this user, so a real hash has to be stored before
  // anybody can sign in. accountOf trims and folds what was typed, for user names and addresses
  // alike.
  store.database.transaction(() => changePassword(backend, 'demoUserseller', hash))
  expect(await backend.live.host.call(sessionOf(), 'login', [name, password])).toMatchObject({
    userId: 'demoUserseller',
  })
})

test('the last login is known, and programs keep their tokens, also once the password is another one', async () => {
  const logins = backend.store.table(Logins, '')
  const apiTokens = [{ _id: 'token', name: 'Mağaza', token: hashToken('secret') }]
  backend.store.database.transaction(() => {
    // A put replaces the whole record, so the other fields are spread in.
    backend.store.database.put(logins, { ...logins.get('demoUserdemo')!, apiTokens })
  })
  const before = Date.now()
  await backend.live.host.call(sessionOf(), 'login', ['demo', 'old password'])
  backend.store.database.transaction(() => changePassword(backend, 'demoUserdemo', 'hash'))
  // changePassword builds a new record from the fields it names, so a field it forgets is lost.
  // Without an own session no token matches, and no login is kept.
  expect(logins.get('demoUserdemo')).toMatchObject({ apiTokens, sessions: [] })
  expect(logins.get('demoUserdemo')!.lastLogin!.getTime()).toBeGreaterThanOrEqual(before)
})

test("nobody takes a colleague's address as a user name", () => {
  const take = (username: string) =>
    personOf('murad').transaction(() => personOf('murad').change(Users, 'demoUsermurad', { username }))
  // User names and addresses are looked up in one index, loginNames, where this name folds to the
  // seller's address. If both were allowed, a login could find two people.
  expect(() => take('Seller@tolvan.example')).toThrow('Unique key violation')
  expect(take('Murad Əliyev')).toBe(true)
})

test('whoever changes his own password stays signed in there, and only there', () => {
  const [own, other] = [connect('demoUsermanager', 'own'), connect('demoUsermanager', 'other')]
  // Neither token is in the manager's login record. Who is signed out depends on the token of each
  // live connection compared with that of the session passed here.
  backend.store.database.transaction(() => changePassword(backend, 'demoUsermanager', 'hash', own))
  expect([own.person?.userId, other.person]).toEqual(['demoUsermanager', undefined])
})

test('a browser gets no password and no token of a mailbox or a service, not even its own', () => {
  const auth = { user: 'murad@firm.az', pass: 'mail secret', accessToken: 'mail token' }
  const email_settings = { host: 'h', port: 1, secure: true, imapHost: 'i', imapPort: 2, imapSecure: true, auth }
  const me = personOf('murad')
  me.transaction(() =>
    me.change(Users, me.id, { email_settings, googleapis: { peopleAPI: { accessToken: 'google' } } }),
  )
  const sent = JSON.stringify(publishTo('murad', 'ownUser'))
  // Shows that the mailbox settings are sent at all; otherwise the next check would also pass on
  // an answer without them.
  expect(sent).toContain('murad@firm.az')
  expect(sent).not.toMatch(/mail secret|mail token|google/)
})

test('a whole office signs in at once from one address', async () => {
  const password = 'morning'
  const hash = await hashPassword(password)
  backend.store.database.transaction(() => changePassword(backend, 'demoUsermurad', hash))
  // All 100 share a name and an address. Attempts are counted only when their turn comes, and
  // cleared or taken back on success; counted on arrival, the sixth would already meet the limit
  // of 5 for one name.
  const logins = Array.from({ length: 100 }, () => call(sessionOf(), 'login', 'murad@tolvan.example', password))
  await expect(Promise.all(logins)).resolves.toHaveLength(100)
})

test('logging out ends the login wherever it is used, and the links to files that were opened with it', () => {
  // Two connections with one token are like two tabs of the same browser.
  const [here, there, other] = ['shared', 'shared', 'other'].map(token => connect('demoUsermanager', token))
  const fileToken = () => backend.store.table(Users, '').get('demoUsermanager')!.profile.refreshToken
  const before = fileToken()
  call(here!, 'logout')
  expect([here, there, other].map(session => session?.person?.token)).toEqual([undefined, undefined, 'other'])
  // The file token belongs to the user and not to one login, so it changes although 'other' stays
  // signed in.
  expect(fileToken()).not.toBe(before)
})

test('a login ends when nobody has used it for months', async () => {
  const monthsAgo = (months: number) => new Date(Date.now() - months * 30.5 * 86_400_000)
  // What counts is the last use: a login of 12 months ago that was used 2 months ago still works,
  // one of 4 months without use does not. Where no use was noted, the time of signing in stands
  // for it.
  const sessions = [
    { token: hashToken('forgotten'), since: monthsAgo(4) },
    { token: hashToken('used'), since: monthsAgo(12), used: monthsAgo(2) },
    { token: hashToken('of an earlier version'), since: monthsAgo(2) },
  ]
  const logins = backend.store.table(Logins, '')
  backend.store.database.transaction(() => backend.store.database.put(logins, { _id: 'demoUsermurad', sessions }))
  await expect(call(sessionOf(), 'resume', 'forgotten')).rejects.toThrow('loginExpired')
  for (const token of ['used', 'of an earlier version'])
    expect(await call(sessionOf(), 'resume', token)).toMatchObject({ userId: 'demoUsermurad' })
  // resume notes a use when the last one is over a day old, so the two months shrink to moments.
  const { used } = logins.get('demoUsermurad')!.sessions.find(({ token }) => token === hashToken('used'))!
  expect(Date.now() - used!.getTime()).toBeLessThan(60_000)
})

test('while no mail leaves, whoever has forgotten his password is told so, and gets his link afterwards', async () => {
  const send = vi.spyOn(backend.mailer, 'send').mockRejectedValue(new Error('connect ECONNREFUSED'))
  const ask = async () =>
    call(Object.assign(sessionOf(), { address: 'on the way' }), 'forgotPassword', { email: 'seller@tolvan.example' })
  // Six tries are one more than the 5 recoveries an address gets. They all reach the mailer only
  // because a failed mail is taken back from the count.
  for (let time = 0; time < 6; time++)
    await expect(ask()).rejects.toMatchObject({ error: TolvanErrorReasons.serviceNotReached })
  send.mockRestore()
  // Without a mail server, the link lies in a folder that he does not see.
  Object.assign(backend.settings, { dataDir: 'data' })
  await expect(ask()).rejects.toMatchObject({ error: TolvanErrorReasons.serviceNotReached })
  Object.assign(backend.settings, { dataDir: undefined })
  await ask()
  expect(backend.mailer.outbox.at(-1)?.to).toBe('seller@tolvan.example')
})

test('the recovery page does not tell without end who has an account', async () => {
  const visitor = sessionOf()
  const ask = (session: Session<Person>, email: string) =>
    Promise.resolve(call(session, 'forgotPassword', { email })).then(
      () => 'sent',
      error => error.reason,
    )
  const answers = []
  for (let number = 0; number < 12; number++) answers.push(await ask(visitor, `nobody${number}@tolvan.example`))
  // Refused questions are not counted, so this session has used 10 of the 30 that its address may
  // ask.
  expect(answers).toEqual([...Array(10).fill('User not found'), ...Array(2).fill('Too many requests')])
  expect(await ask(visitor, 'manager@tolvan.example')).toBe('Too many requests')
  // Each question comes from a new session, so only the limit of the address applies: 20 more are
  // answered, which makes 30, and the rest are refused.
  for (let number = 0; number < 30; number++) await ask(sessionOf(), 'nobody@tolvan.example')
  expect(await ask(sessionOf(), 'manager@tolvan.example')).toBe('Too many requests')
})

test('a link for a new password works once, and not for whoever reads an address that its owner has left', async () => {
  const { outbox } = backend.mailer
  const linkFor = async (email: string) => {
    // The test above has used up the questions of the default address.
    await call(Object.assign(sessionOf(), { address: 'at home' }), 'forgotPassword', { email })
    return /reset-password\/([\w-]+)/.exec(outbox.at(-1)!.text)![1]
  }
  const choose = (link?: string) => call(sessionOf(), 'resetPassword', link, 'a password of my own')
  const link = await linkFor('murad@tolvan.example')
  await choose(link)
  // changePassword writes the record without its reset entry, so the token is no longer found.
  await expect(choose(link)).rejects.toThrow('Token expired')
  const stolen = await linkFor('murad@tolvan.example')
  // The link is still within its 24 hours. It fails because resetBy wants the address it was sent
  // to among those the user has now.
  call(sessionOf('demo'), 'editProfileContact', { email: 'orucov@tolvan.example' }, 'demoUsermurad')
  await expect(choose(stolen)).rejects.toThrow('Token expired')
})
