import { Users } from 'backend/platform/kinds'
import { hashPassword } from 'backend/platform/secrets'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { changePassword } from './accounts'

const { backend, sessionOf, personOf, publishTo } = await openDemo({ demoPassword: 'old password' })

test('a login with the old password that is under way while the password changes is refused', async () => {
  const login = backend.live.host.call(sessionOf(), 'login', ['seller', 'old password'])
  backend.store.database.transaction(() => changePassword(backend, 'demoUserseller', 'another hash'))
  await expect(login).rejects.toThrow('Wrong user or password')
})

test.each(['Seller', ' SELLER@Tolvan.example '])('somebody signs in as "%s", in whatever letters', async name => {
  const password = 'a new password'
  const { store } = backend
  const hash = await hashPassword(password)
  store.database.transaction(() => changePassword(backend, 'demoUserseller', hash))
  expect(await backend.live.host.call(sessionOf(), 'login', [name, password])).toMatchObject({
    userId: 'demoUserseller',
  })
})

test("nobody takes a colleague's address as a user name", () => {
  const take = (username: string) =>
    personOf('murad').transaction(() => personOf('murad').change(Users, 'demoUsermurad', { username }))
  expect(() => take('Seller@tolvan.example')).toThrow('Unique key violation')
  expect(take('Murad Əliyev')).toBe(true)
})

test('whoever changes his own password stays signed in there, and only there', () => {
  const { live, store } = backend
  const connect = (token: string) => {
    const session = live.connect({ readyState: 0, OPEN: 1, on() {} } as never, 'test')
    session.person = { userId: 'demoUsermanager', token }
    return session
  }
  const [own, other] = [connect('own'), connect('other')]
  store.database.transaction(() => changePassword(backend, 'demoUsermanager', 'hash', own))
  expect([own.person?.userId, other.person]).toEqual(['demoUsermanager', undefined])
})

test('a browser gets no password and no token of a mailbox or a service, not even its own', () => {
  const auth = { user: 'murad@firm.az', pass: 'mail secret', accessToken: 'mail token' }
  const email_settings = { ...{ host: 'h', port: 1, secure: true, imapHost: 'i', imapPort: 2, imapSecure: true }, auth }
  const me = personOf('murad')
  me.transaction(() =>
    me.change(Users, me.id, { email_settings, googleapis: { peopleAPI: { accessToken: 'google' } } }),
  )
  const sent = JSON.stringify(publishTo('murad', 'ownUser'))
  expect(sent).toContain('murad@firm.az')
  expect(sent).not.toMatch(/mail secret|mail token|google/)
})
