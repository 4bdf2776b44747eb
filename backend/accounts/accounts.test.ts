import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { changePassword } from './accounts'

const { backend, sessionOf } = await openDemo({ demoPassword: 'old password' })

test('a login with the old password that is under way while the password changes is refused', async () => {
  const login = backend.live.host.call(sessionOf(), 'login', ['seller', 'old password'])
  backend.store.database.transaction(() => changePassword(backend, 'demoUserseller', 'another hash'))
  await expect(login).rejects.toThrow('Wrong user or password')
})
