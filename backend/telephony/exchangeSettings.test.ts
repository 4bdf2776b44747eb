/*
 * Saves the settings of each kind of exchange through the methods that the forms call, and
 * compares what is stored with what is published. The tests run in order on one demo company, so
 * each starts from the settings that the one before has left. The last one follows running calls
 * while the settings change under them and are finally deleted.
 */
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import type { ExchangeSettings } from 'model/telephony/exchangeSettings'
import { expect, test } from 'vitest'
import { CallQueues } from './kinds'
import { callsOf, tellCall } from './runningCalls'

const { backend, callAs, personOf, publishTo } = await openDemo()
const root = personOf('demo')
/**
 * `stored` reads the tenant itself, secrets included, while `shown` is what the form receives.
 */
const stored = () => root.tenant.sipSettings
const shown = () => publishTo('demo', 'thisUserCompanySipSettings').sipSettings![0] as unknown as ExchangeSettings

/**
 * Gives true, or the error as text, so that a refusal can be compared like any other result. An
 * error with the reason "required" carries the field's name, which yields "password is required".
 */
async function save(method: string, settings: object) {
  try {
    return await callAs('demo', method, settings)
  } catch (error) {
    const { error: what, reason } = error as CallError
    return reason === 'required' ? `${what} is required` : what
  }
}

const mapping = [
  { _id: 'one', extension: '101', userId: 'demoUserdemo' },
  { _id: 'two', extension: '102', userId: 'demoUsermanager' },
]

test('the form never gets a stored secret, and an empty field keeps it for the same host and user alone', async () => {
  const { server = '', sipRegistrar } = shown()
  expect(sipRegistrar!.apisecret).toBe('')
  const yeastar = { yeastarHost: server, asteriskPort: '5038', asteriskUsername: 'tolvan', asteriskPassword: '' }
  const settings = { ...yeastar, mapping, additionalParams: { realTime: true, timeToWait: '7' } }
  const { apisecret } = stored()!.sipRegistrar!
  expect(await save('configure.yeastar.settings', settings)).toBe(true)
  expect(stored()!.sipRegistrar!.apisecret).toBe(apisecret)
  // Only the host differs from the settings just saved, so the stored password no longer holds,
  // and the empty field counts as missing.
  const elsewhere = { ...settings, yeastarHost: 'pbx.evil.example' }
  expect(await save('configure.yeastar.settings', elsewhere)).toBe('asteriskPassword is required')
  // The refused save has changed nothing.
  expect(stored()!.server).toBe(server)
})

test('an extension belongs to one person, and each person has one', async () => {
  const settings = { publicKey: 'key', privateKey: 'secret' }
  const [first, second] = mapping
  // In turn: an extension given twice, the second time with a space before it; a person given
  // twice; an empty extension; and a person whom the company cannot assign. Which error comes is
  // left open, as long as the save does not succeed.
  for (const wrong of [
    [first, { ...second, extension: ' 101' }],
    [first, { ...second, userId: 'demoUserdemo' }],
    [{ ...first, extension: '' }],
    [{ ...first, userId: 'demoUserneighbour' }],
  ])
    expect(await save('configure.azerizone.settings', { ...settings, mapping: wrong })).not.toBe(true)
  expect(await save('configure.azerizone.settings', { ...settings, mapping })).toBe(true)
  const token = shown().apiWebhookToken
  expect(token).toMatch(/.{40}/)
  // The empty key is filled from the stored one, and the token stays, so that addresses already
  // copied with it go on working.
  expect(await save('configure.azerizone.settings', { ...settings, privateKey: '', mapping })).toBe(true)
  expect(shown().apiWebhookToken).toBe(token)
})

test('the softphone needs a password for each extension', async () => {
  const settings = { webRtcServer: 'wss://phone.example/verto', host: 'phone.example' }
  expect(await save('configure.sip.settings', { ...settings, mapping })).toBe('password is required')
  const withPasswords = mapping.map(row => ({ ...row, password: 'secret' }))
  expect(await save('configure.sip.settings', { ...settings, mapping: withPasswords })).toBe(true)
  // This mapping has no passwords, and is accepted because those saved just before are kept for
  // its rows.
  expect(await save('configure.sip.settings', { ...settings, mapping })).toBe(true)
  // An address without its scheme is refused, though the rest is as before.
  expect(await save('configure.sip.settings', { ...settings, webRtcServer: 'phone.example', mapping })).not.toBe(true)
})

test('calls end with the kind of exchange that they came through, and with their extension; without any there are no queues', async () => {
  const exchange = new CompanyMe(backend, root.tenantId)
  const ring = (name: string) =>
    tellCall(exchange, '101', { name, state: 'callStatusRingRing', about: { isIncoming: true, number: '0501112233' } })
  // The extension 101 is in the mapping both before and after the next save. The call ends all the
  // same, because the provider changes.
  ring('a')
  await callAs('demo', 'configure.azerizone.settings', { publicKey: 'key', privateKey: 'secret', mapping })
  expect(callsOf(exchange, '101')).toEqual([])
  ring('of nobody')
  // Here the provider stays, and the call ends because `slice(1)` drops the row of 101.
  await callAs('demo', 'configure.azerizone.settings', { publicKey: 'key', privateKey: '', mapping: mapping.slice(1) })
  expect(callsOf(exchange, '101')).toEqual([])
  // No row has this extension any more, yet deleting the settings must end its call too.
  ring('b')
  await callAs('demo', 'delete.sip.settings')
  expect([callsOf(exchange, '101'), root.find(CallQueues), root.get(Tenants, root.tenantId)!.sipSettings]).toEqual([
    [],
    [],
    undefined,
  ])
  expect(publishTo('demo', 'thisUserCompanySipSettings').sipSettings).toEqual([])
})
