/*
 * Asks for payment links through the live method and opens the page that such a link leads to.
 * Both tests share one demo backend, whose public address is set before the first request because
 * links are built from it. The function outcome turns a refusal into its error value, so success
 * and failure are compared in the same way.
 */
import { Deals } from 'backend/deals/kinds'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import type { CallError } from 'live/CallError'
import { defaultCurrencyId } from 'model/platform/codes'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test } from 'vitest'
import { servePayments } from './standIn'

const { backend, callAs, personOf } = await openDemo()
backend.publicUrl = 'https://crm.example'
const root = personOf('demo')
/**
 * An open deal is chosen by its currency, since that decides whether a link can be made at all.
 */
const dealIn = (fits: (currency?: string) => boolean) =>
  root.find(Deals, ({ status, currency }) => status === null && fits(currency))[0]!._id

/**
 * The markup in one text lets the page test see that it is escaped.
 */
const texts = { az: '<b>Çay</b>', en: 'Tea', ru: 'Чай' }
/**
 * Zero is the lowest amount that passes; the second test goes below it with -5.
 */
const request = (paymentId: string, changes: object = {}) => ({
  paymentId,
  name: texts,
  description: texts,
  amount: 0,
  ...changes,
})
async function outcome(asked: object) {
  try {
    return await callAs('demo', 'lead.paymentLink', asked)
  } catch (error) {
    return (error as CallError).error
  }
}

test('a deal gets a link of our own making, whose page says what is to be paid', async () => {
  const id = dealIn(currency => currency === defaultCurrencyId)
  expect(await outcome(request(id, { link: 'https://elsewhere.example' }))).toBe(true)
  const { link = '' } = root.get(Deals, id)!.paymentLink!
  expect(link).toMatch(/^https:\/\/crm\.example\/pay\/.{20,}/)

  const http = fastify()
  await http.register(servePayments, { backend })
  // Only the path is asked for, as inject reaches the routes without a network.
  const page = await http.inject(new URL(link).pathname)
  expect(page.body).toContain('&lt;b&gt;Çay')
  expect((await http.inject('/pay/guessed')).statusCode).toBe(404)
})

test('less than nothing, a missing text and other money are refused', async () => {
  const id = dealIn(currency => currency === defaultCurrencyId)
  expect(await outcome(request(id, { amount: -5 }))).toBe(TolvanErrorReasons.invalidObject)
  expect(await outcome(request(id, { name: { ...texts, ru: ' ' } }))).toBe(TolvanErrorReasons.invalidObject)
  expect(await outcome(request(dealIn(currency => currency !== defaultCurrencyId)))).toBe(
    TolvanErrorReasons.paymentError,
  )
})
