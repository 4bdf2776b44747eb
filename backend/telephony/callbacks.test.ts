/*
 * Sends call-back requests as the company's site does, and reads from the notifications who was
 * told of them. The tests share one demo company, set up here with one person online, one not, and
 * a reminder 15 minutes ahead.
 */
import { Notifications } from 'backend/activity/kinds'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import { clean } from 'model/platform/schema'
import { CallbackRecord } from 'model/telephony/calls'
import { expect, test } from 'vitest'
import { newCallback, remindOfCallbacks } from './callbacks'
import { Callbacks } from './kinds'

const { backend, personOf } = await openDemo()
const root = personOf('demo')
const site = new CompanyMe(backend, root.tenantId, 'Sayt')
const { callbackSettings } = root.tenant
const assigned = [{ userId: 'demoUsermanager', online: true }, { userId: 'demoUserseller' }]
root.transaction(() =>
  root.change(Tenants, root.tenantId, { callbackSettings: { ...callbackSettings!, assigned, remindTime: 15 } }),
)

const ask = (request: object) =>
  site.transaction(() =>
    newCallback(site, clean(CallbackRecord, { number: '050 014 98 99', name: 'Aysel', ...request })),
  )
/**
 * Gives one entry for each notification about the request, as the person and the last part of the
 * text key, such as "demoUsermanager new".
 */
const told = (id: string) =>
  root.lookUp(Notifications, 'main_link', id).map(({ userId, lng_key }) => `${userId} ${lng_key.split('.').at(-1)}`)

test('those who answer call-backs hear of each once: of one at once those who take calls now', () => {
  // The second round sends the same id, which `newCallback` takes as already known, so nobody is
  // told twice.
  for (let time = 0; time < 2; time++) ask({ _id: 'now', now: true })
  ask({ _id: 'later', callDate: { date: new Date(Date.now() + 3_600_000), hour: 12, minute: 0 } })
  expect(told('now')).toEqual(['demoUsermanager new'])
  expect(told('later').sort()).toEqual(['demoUsermanager new', 'demoUserseller new'])
})

test('they are reminded once, unless somebody has called already', async () => {
  const date = new Date(Date.now() + 7_200_000)
  for (const _id of ['waits', 'done']) ask({ _id, callDate: { date, hour: 12, minute: 0 } })
  root.transaction(() => root.change(Callbacks, 'done', { resolution: 'answered' }))
  const reminders = (id: string) => told(id).filter(one => one.endsWith('remind')).length
  // Sixteen minutes before, the window of 15 minutes ends one minute short of the call.
  await remindOfCallbacks(backend, date.getTime() - 16 * 60_000)
  expect(reminders('waits')).toBe(0)
  // At 14 and at 13 minutes the call is within the window, but the first round marks it as
  // reminded. The 2 expected below is thus one reminder for each of the two people, not one for
  // each round.
  for (let minute = 14; minute > 12; minute--) await remindOfCallbacks(backend, date.getTime() - minute * 60_000)
  expect([reminders('waits'), reminders('done')]).toEqual([2, 0])
})
