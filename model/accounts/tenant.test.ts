/*
 * Checks what colleagues receive of a company's record. One tenant holds the text SECRET wherever
 * a value must stay back, so searching the serialized result finds a leak at any depth.
 * `tenantRow` gives the general row, `userSipSettings` the telephony settings for one person.
 */
import { clean } from 'model/platform/schema'
import { userSipSettings } from 'model/telephony/sipSettings'
import { expect, test } from 'vitest'
import { TenantRecord, tenantRow } from './tenant'

/**
 * Neither `_id` nor `counts` is given, so `clean` has to supply them. The secret `own` differs
 * from the others because its owner may receive it.
 */
const tenant: TenantRecord = clean(TenantRecord, {
  name: 'Xəzər',
  currency: 'azn',
  parent_id: 'root',
  profile: { type: 'trade' },
  sipSettings: {
    provider: 'sip2',
    server: 'wss://sip.example',
    apisecret: 'SECRET',
    sipRegistrar: { host: 'sip.example', port: '5060', apisecret: 'SECRET' },
    ftpDetails: { username: 'ftp', password: 'SECRET', dir: '/' },
    identities: [
      { _id: '1', username: '101', userId: 'leyla', secret: 'SECRET' },
      { _id: '2', username: '102', userId: 'tural', secret: 'own' },
    ],
  },
  smsSettings: { balance: 12, pass: 'SECRET' },
  callbackSettings: { widgetId: 'w', pageUrls: [], schedule: {}, assigned: [{ userId: 'leyla' }] },
  pulpalSettings: { key: 'SECRET', salt: 'SECRET', merchantId: '7', deliveryToken: 'SECRET' },
})

test('a new company has its own kind of id and starts to count', () => {
  expect(tenant._id).toMatch(/^A[A-Za-z0-9]{17}S$/)
  expect(tenant.counts).toMatchObject({ contact: 0, userCount: 1 })
})

test('colleagues get no secret of the company, and only their own telephone password', () => {
  const row = tenantRow(tenant)
  expect(JSON.stringify(row)).not.toContain('SECRET')
  expect(row).toMatchObject({ smsSettings: { balance: 12 }, callbackSettings: { assigned: [{ userId: 'leyla' }] } })

  const telephony = userSipSettings(tenant, 'tural')
  expect(JSON.stringify(telephony)).not.toContain('SECRET')
  // The person's own identity comes first, though it is stored second, and it alone keeps its
  // password.
  expect(telephony?.identities).toEqual([
    { _id: '2', username: '102', userId: 'tural', secret: 'own' },
    { _id: '1', username: '101', userId: 'leyla' },
  ])
  // With the provider `sip3` not even the person's own password is handed out.
  const withDeskPhones = { ...tenant, sipSettings: { ...tenant.sipSettings!, provider: 'sip3' as const } }
  expect(userSipSettings(withDeskPhones, 'tural')?.identities[0]).toEqual({
    _id: '2',
    username: '102',
    userId: 'tural',
  })
  // What went wrong there is not for everybody.
  const apiError = { status: 'refused', details: 'SECRET' }
  // The error's details shrink to a plain true, and an error that was never stored reads false.
  const failed = userSipSettings({ ...tenant, sipSettings: { ...tenant.sipSettings!, apiError } }, 'leyla')
  expect(failed).toMatchObject({ apiError: true, databaseError: false })
})
