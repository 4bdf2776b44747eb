/*
 * Checks the public call-back routes over HTTP without a login, on a demo company whose settings
 * the tests alter. Settings and the counts of recent requests live on from test to test, so
 * addresses and numbers are chosen not to meet the limit too early.
 */
import { Tenants } from 'backend/platform/kinds'
import { Callbacks } from 'backend/telephony/kinds'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import { workHours } from 'model/telephony/callbackSettings'
import { type OpenWidget, openDays } from 'model/telephony/widget'
import { beforeAll, expect, test, vi } from 'vitest'
import { serveCallbackWidget } from './callbackWidget'

const { backend, personOf } = await openDemo()
const me = personOf('demo')
const http = fastify()
beforeAll(() => http.register(serveCallbackWidget, { backend }))

/**
 * All seven days have the same hours, so the outcome does not depend on the weekday of the run.
 */
const schedule = Object.fromEntries([1, 2, 3, 4, 5, 6, 7].map(day => [day, workHours]))
/**
 * Lays the changes over the settings as they are now, so earlier changes remain until they are
 * overwritten.
 */
const change = (changes: object) =>
  me.transaction(() =>
    me.change(Tenants, me.tenantId, { callbackSettings: { ...me.tenant.callbackSettings!, schedule, ...changes } }),
  )
change({ callNowTimer: 60 })

const asked = { widget: 'demoCallbackWidget', page: 'https://xezerticaret.example/cay', language: 'en' }
const open = (changes: object = {}) => http.inject({ url: '/callback/widget', query: { ...asked, ...changes } })
/**
 * Sends a form as the widget does. Only four accepted requests use the default address, which
 * stays below the limit of ten.
 */
const send = (request: Record<string, string>, address = '192.0.2.99') =>
  http.inject({
    method: 'POST',
    url: '/callback/request',
    payload: `${new URLSearchParams({ ...asked, ...request })}`,
    headers: { 'content-type': 'application/x-www-form-urlencoded;charset=UTF-8', 'x-forwarded-for': address },
  })

test('the widget opens on the pages that it was made for, on any site, while it is switched on', async () => {
  const { headers, body } = await open()
  expect(headers['access-control-allow-origin']).toBe('*')
  const widget: OpenWidget = JSON.parse(body)
  expect(widget).toMatchObject({ title: 'Shall we call you?', position: 'call_bottom_right' })
  expect(widget.days.length).toBeGreaterThan(5)
  expect((await open({ page: 'https://other.example/' })).statusCode).toBe(404)
  expect((await open({ widget: 'guessed' })).statusCode).toBe(404)
  change({ active: false })
  expect((await open()).statusCode).toBe(404)
  // Without switching it on again the later tests would find no widget.
  change({ active: true })
})

test('a request is stored once with the hour that was chosen, and nothing is stored that nobody can call', async () => {
  // The second open day is tomorrow at the earliest, so its 15:00 cannot have passed, whatever the
  // time of the run.
  const [, tomorrow] = openDays({ schedule })
  const request = {
    id: 'visitor',
    number: '+994 50 987 65 43',
    name: '<b>Aysel</b>',
    day: tomorrow!.day,
    hour: '15:00',
  }
  // The same id goes out twice, as when an answer was lost, and both times the visitor is thanked.
  for (let time = 0; time < 2; time++) expect((await send(request)).json()).toMatchObject({ done: true })
  expect(me.get(Callbacks, 'visitor')).toMatchObject({
    number: request.number,
    name: request.name,
    now: false,
    location: asked.page,
    seen: false,
    callDate: { hour: 15, minute: 0 },
  })
  const before = me.find(Callbacks).length
  // An incomplete number and a day gone by are refused before anything is counted or stored.
  expect((await send({ ...request, id: 'half', number: '050 98' })).json().text).toBe('Please check the phone number')
  expect((await send({ ...request, id: 'late', day: '2020-01-01' })).statusCode).toBe(422)
  expect(me.find(Callbacks)).toHaveLength(before)
})

test('a call at once is promised only while somebody is there', async () => {
  // Only the date is faked: the server's own timers go on running, and the time falls within the
  // working hours.
  vi.useFakeTimers({ now: new Date('2026-06-15T08:30:00Z'), toFake: ['Date'] })
  const request = { number: '050 987 65 43', now: 'yes' }
  expect((await send({ ...request, id: 'early' })).json()).toMatchObject({ done: true, isNow: true })
  change({ assigned: [{ userId: 'demoUsermanager', online: false }] })
  // The request is still taken when the only person assigned is offline; just the promise to call
  // now is dropped.
  expect((await send({ ...request, id: 'alone' })).json()).toMatchObject({ done: true, isNow: false })
  vi.useRealTimers()
})

// Each row keeps one thing fixed, the address or the number, and varies the other from 10 to 20,
// so just one of the two limits can be reached.
test.each([
  ['from one address', (time: number) => ({ number: `050 987 65 ${time + 10}`, address: '192.0.2.1' })],
  ['for one number', (time: number) => ({ number: '050 111 22 33', address: `192.0.2.${time + 10}` })],
])('no machine fills the list %s', async (_, requestAt) => {
  const codes = []
  for (let time = 0; time < 11; time++) {
    const { number, address } = requestAt(time)
    // Asking for a call at once needs no chosen hour and is accepted also with nobody online, as
    // the test before left it.
    codes.push((await send({ number, now: 'yes' }, address)).statusCode)
  }
  // The first ten pass and the eleventh is refused; each answer is awaited, so the order is
  // certain.
  expect(codes).toEqual([...Array(10).fill(200), 429])
})
