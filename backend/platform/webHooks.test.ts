/*
 * Sends requests to a web hook on an HTTP server that is never bound to a port, and checks which
 * of them get through. The token is written into the demo company's settings first, because the
 * hook finds the company by it.
 */
import { demoTenant } from 'backend/demo/people'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import { endpointsAt } from 'model/platform/endpoints'
import { expect, test } from 'vitest'
import { Tenants } from './kinds'
import { takeWebHook } from './webHooks'

test('a message reaches the company whose token it shows, and nobody without one', async () => {
  const { backend } = await openDemo()
  const { table, database } = { table: backend.store.table(Tenants, ''), database: backend.store.database }
  const wazzupSettings = { channels: [], apiKey: 'key', endpoint: 'gateway.example', webhookToken: 'right' }
  database.transaction(() => database.put(table, { ...table.get(demoTenant)!, wazzupSettings }))
  const heard: unknown[] = []
  const http = fastify()
  takeWebHook(http, backend, {
    address: endpointsAt('').WebAPIWebHooks.Wazzup,
    token: 'wazzupSettings.webhookToken',
    // Keeps the tenant and the message, so the last check proves both who was told and how often.
    take: (_backend, ...message) => heard.push(message),
  })
  const send = (query: string) =>
    http.inject({ method: 'POST', url: `/wazzup/webhook${query}`, payload: { text: 'Salam' } })
  // A parameter given twice is parsed into an array, so even the right token is refused then: only
  // a single string counts.
  for (const wrong of ['', '?secret=', '?secret=wrong', '?secret=right&secret=right'])
    expect((await send(wrong)).statusCode).toBe(404)
  expect((await send('?secret=right')).statusCode).toBe(200)
  expect(heard).toEqual([[demoTenant, { text: 'Salam' }]])
})
