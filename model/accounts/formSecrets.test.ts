/*
 * Checks the round trip of settings through a form: `withoutSecrets` blanks them on the way out,
 * `withKeptSecrets` puts the stored ones back on return. Both work on one stored object, and what
 * the first returns is the input of the second, as it would be after a form is saved.
 */
import { expect, test } from 'vitest'
import { withKeptSecrets, withoutSecrets } from './formSecrets'

const stored = {
  sipSettings: {
    server: 'pbx.example',
    apiusername: 'crm',
    apisecret: 'manager password',
    identities: [
      { _id: 'a', username: '101', secret: 'of 101' },
      { _id: 'b', username: '102', secret: 'of 102' },
      { _id: 'c', username: '103' },
    ],
  },
  smsSettings: { provider: 'SMS1', login: 'tolvan', pass: 'sms password', balance: 12 },
}

test('a form learns which secrets there are, and none of them', () => {
  const shown = withoutSecrets(stored)
  expect(JSON.stringify(shown)).not.toMatch(/password|of 10/)
  // The third identity has no secret, so it stays undefined instead of becoming an empty text.
  expect(shown.sipSettings.identities.map(({ secret }) => secret)).toEqual(['', '', undefined])
  expect(shown.smsSettings.balance).toBe(12)
})

test('what comes back unchanged is stored as it was, a typed secret in place of the old one', () => {
  const sent = withoutSecrets(stored)
  expect(withKeptSecrets(stored, sent)).toEqual(stored)
  // Only the section that was sent comes back; `sipSettings` is not added from the store.
  const typed = { smsSettings: { ...sent.smsSettings, pass: 'new' } }
  expect(withKeptSecrets(stored, typed)).toEqual({ smsSettings: { ...stored.smsSettings, pass: 'new' } })
})

test('a stored secret goes to no other host, user name or extension', () => {
  const { sipSettings, smsSettings } = withoutSecrets(stored)
  const elsewhere = withKeptSecrets(stored, { sipSettings: { ...sipSettings, server: 'evil.example' } })
  expect(JSON.stringify(elsewhere)).not.toMatch(/password|of 10/)
  expect(withKeptSecrets(stored, { smsSettings: { ...smsSettings, login: 'other' } }).smsSettings.pass).toBe('')

  const [first, second] = sipSettings.identities
  // Identities are matched by `_id`, not by position or extension. The new one repeats username
  // 101 but finds no stored entry, so its secret stays empty.
  const identities = [second!, { ...first!, username: '109' }, { _id: 'new', username: '101', secret: '' }]
  const moved = withKeptSecrets(stored, { sipSettings: { ...sipSettings, identities } })
  expect(moved.sipSettings.identities.map(({ secret }) => secret)).toEqual(['of 102', '', ''])
})
