/*
 * Runs the mailbox schema against four ways of signing in and compares the fields reported as
 * missing, in order: one token alone asks for the other token, not for a password.
 */
import { validate } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { EmailSettings } from './emailSettings'

test.each([
  [{ pass: 'x' }, []],
  [{ accessToken: 'a', refreshToken: 'r' }, []],
  [{ accessToken: 'a' }, ['auth.refreshToken']],
  [{}, ['auth.pass', 'auth.accessToken', 'auth.refreshToken']],
])('a mailbox that signs in with %j lacks %j', (way, missing) => {
  const settings = { host: 'h', port: 25, imapHost: 'h', imapPort: 993, auth: { user: 'a@b.az', ...way } }
  const errors = validate(EmailSettings, settings, ['auth'])
  expect(errors).toEqual(missing.map(name => ({ name, type: 'required' })))
})
