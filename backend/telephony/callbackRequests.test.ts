/*
 * Checks who finds which callback requests, who may work on them and which widget settings are
 * accepted. Four requests replace those of the demo and serve all tests, which run in order:
 * requests marked as done and settings saved in one test remain so in the next. The seller starts
 * without the right to see requests and gains access only by being assigned in the settings.
 */
import { Tenants } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { clean } from 'model/platform/schema'
import type { CallbackRow, CallbackSearch } from 'model/telephony/callbackMethods'
import { CallbackRecord } from 'model/telephony/calls'
import { expect, test } from 'vitest'
import { Callbacks } from './kinds'

const { personOf, callAs, publishTo, refuse } = await openDemo()
const root = personOf('demo')
refuse('sellers', 'callbacks', 'show')

/**
 * Whole days and parts of days are both allowed; 50.5 lies between the requests wanted 50 and 51
 * days ago.
 */
const ago = (days: number) => new Date(Date.now() - days * 86_400_000)
const wanted = (days: number, hour: number, minute = 0) => ({ callDate: { date: ago(days), hour, minute } })
/**
 * The creation times go back by one day each, so the newest-first order is the order written here.
 * When a request is wanted is independent of when it came: 'today' came 54 days ago.
 */
const requests = [
  { _id: 'now', number: '077 014 99 11', name: 'Aysel', now: true, createdAt: ago(50) },
  { _id: 'noon', number: '077 014 99 22', name: 'Rəşad', ...wanted(51, 12), createdAt: ago(52) },
  { _id: 'half', number: '077 014 99 33', name: 'Aysu', ...wanted(50, 12, 30), createdAt: ago(53) },
  { _id: 'today', number: '077 014 99 44', name: 'Orxan', ...wanted(0, 9), createdAt: ago(54) },
]
root.transaction(() => {
  for (const { _id } of root.find(Callbacks)) root.remove(Callbacks, _id)
  for (const request of requests) root.insert(Callbacks, clean(CallbackRecord, request))
})

const found = (username: string, searchQuery: CallbackSearch, { callId = '', today = false } = {}) =>
  (
    publishTo(username, 'callbackHistory', { searchQuery, pageNum: 1, limit: 30, callId, today })
      .callbacks as unknown as CallbackRow[]
  ).map(({ _id }) => _id)

// The digits 149922 are found although the number is stored with spaces. Between 09:00 and 12:00
// both ends count, so 12:30 is out, and so is 'now', which has no hour. 'now' came 50 days ago and
// is the only one later than 51 days.
test.each<[string, CallbackSearch, string[]]>([
  ['nothing', {}, ['now', 'noon', 'half', 'today']],
  ['a part of the number', { number: '149922' }, ['noon']],
  ['a whole number, not its digits in any order', { number: '077 014 99 01' }, []],
  ['a name', { name: 'ays' }, ['now', 'half']],
  ['a time of the day, to the minute', { callTimeS: '09:00', callTimeE: '12:00' }, ['noon', 'today']],
  ['the day of the call', { callDate: { $lte: ago(50.5) } }, ['noon']],
  ['when it came', { createdAt: { $gte: ago(51) } }, ['now']],
  ['a contact without a number', { contact: 'gone' }, []],
])('requests are found by %s', (_, search, ids) => expect(found('demo', search)).toEqual(ids))

test('today has what came today or is wanted today; a link finds its request on any day', () => {
  expect(found('demo', {}, { today: true })).toEqual(['today'])
  // The id wins over both the name and the limit to today, neither of which fits 'noon'.
  expect(found('demo', { name: 'Orxan' }, { today: true, callId: 'noon' })).toEqual(['noon'])
})

test('what one has done is seen for all, and gone from their counters', () => {
  const waiting = () => publishTo('manager', 'totalMissedCallbacks').totalMissedCallbacks
  expect(waiting()).toMatchObject([{ count: 4 }])
  // Two requests are seen and a third gets an outcome, so the manager's counter falls from 4 to 1,
  // though somebody else did the work.
  callAs('demo', 'callback.seen', ['now', 'noon'])
  callAs('demo', 'callback.status', 'half', 'noAnswer')
  expect(waiting()).toMatchObject([{ count: 1 }])
  expect(found('manager', { nonRead: true })).toEqual(['today'])
  expect(found('manager', { resolution: 'noAnswer' })).toEqual(['half'])
})

test('only whoever answers requests, or has the right, sees them; each says for himself whether he is there', () => {
  expect(() => found('seller', {})).toThrow()
  expect(() => callAs('seller', 'callback.status', 'now', 'answered')).toThrow()
  expect(() => callAs('seller', 'change.callbackSettingsOnline', true)).toThrow()
  // The settings name another widgetId and say nothing of whether the manager is online. After
  // both saves the stored widgetId is still the old one, and the manager counts as online.
  const settings = {
    pageUrls: ['https://shop.example/'],
    schedule: { 1: ['09:00'] },
    widgetId: 'another',
    active: true,
    assigned: [{ userId: 'demoUsermanager' }, { userId: 'demoUserseller', online: true }],
  }
  const { widgetId } = root.tenant.callbackSettings!
  expect(() => callAs('manager', 'save.callbackSettings', settings)).toThrow()
  callAs('demo', 'save.callbackSettings', settings)
  // This threw before the save. Being assigned is enough for the seller to say that he is there
  // and to see all four requests, also those done.
  callAs('seller', 'change.callbackSettingsOnline', true)
  expect(found('seller', {})).toHaveLength(4)
  callAs('demo', 'save.callbackSettings', settings)
  expect(root.get(Tenants, root.tenantId)!.callbackSettings).toEqual({
    ...settings,
    widgetId,
    assigned: [
      { userId: 'demoUsermanager', online: true },
      { userId: 'demoUserseller', online: true },
    ],
  })
})

test.each([
  ['no page', { pageUrls: [] }],
  ['a page that is a script', { pageUrls: ['javascript:alert(1)'] }],
  ['a colour that is a style', { mainColor: 'red;background:url(//x)' }],
  ['nobody who answers', { assigned: [] }],
  ['no hours', { schedule: {} }],
  ['somebody who is gone', { assigned: [{ userId: 'gone' }] }],
])('the widget is not saved with %s', (_, wrong) => {
  // Each row replaces one field of these settings. They are sent by 'demo', who may save them, so
  // it is not a lack of rights that makes them fail.
  const settings = {
    pageUrls: ['https://a.example'],
    schedule: { 1: ['09:00'] },
    assigned: [{ userId: 'demoUserdemo' }],
  }
  expect(() => callAs('demo', 'save.callbackSettings', { ...settings, ...wrong })).toThrow()
})
