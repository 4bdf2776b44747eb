/*
 * Starts a login with the right password without awaiting it and replaces the stored hash
 * meanwhile. The login must still fail, since a change of password is meant to shut out whoever
 * knew the old one.
 */
import { Session } from 'live/server/LiveServer'
import { expect, test } from 'vitest'
import { changePassword } from './accounts'
import { Backend } from './backend'
import { foundDemoCompany } from './demo/company'
import type { Person } from './visitor'

const backend = new Backend({ port: 0, host: '', clientDir: '', demoPassword: 'old password', mailFrom: '' })
await foundDemoCompany(backend)

test('a login with the old password that is under way while the password changes is refused', async () => {
  const thief = new Session<Person>(backend.live.host, { readyState: 0, OPEN: 1 } as never, 'test')
  const login = backend.live.host.call(thief, 'login', ['seller', 'old password'])
  backend.store.database.transaction(() => changePassword(backend, 'demoUserseller', 'another hash'))
  await expect(login).rejects.toThrow('Wrong user or password')
})
