/*
 * Posts payment results to the web hook and looks at the incomes and project payments they lead
 * to. The tests run on one demo backend and in order: the first stores the merchant settings with
 * which the other two sign and deliver their results. Requests pass through a real route, so
 * token, signature and booking are tried together.
 */
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { Incomes } from 'backend/finance/kinds'
import { Currencies, Tenants } from 'backend/platform/kinds'
import { takeWebHook } from 'backend/platform/webHooks'
import { Projects } from 'backend/projects/kinds'
import { SentForms } from 'backend/record/kinds'
import { paidByProject } from 'backend/record/payments'
import { openDemo } from 'backend/testing'
import fastify from 'fastify'
import { expect, test } from 'vitest'
import { pulpalResults, signatureOf } from './results'

const { backend, callAs, personOf } = await openDemo()
const me = personOf('demo')
const http = fastify()
takeWebHook(http, backend, pulpalResults)
const secrets = { key: 'key', salt: 'salt', deliveryToken: 'token' }

test('a merchant account is set up once; later saves keep what the gateway knows', () => {
  const save = (fields: object) => callAs('demo', 'save.pulpalSettings', fields)
  // Without this the first save below would count as a later one, for which merchantId may be left
  // out.
  callAs('demo', 'delete.pulpalSettings')
  expect(() => save({ ...secrets, merchantName: 'Xəzər' })).toThrow('merchantId')
  save({ ...secrets, merchantId: '17' })
  save({ ...secrets, merchantId: '17' })
  // The secrets are left out here, and those stored before must remain.
  save({ merchantId: '18', merchantName: 'Xəzər' })
  expect(() => save({ ...secrets, deliveryToken: 'of a colleague', merchantId: '19' })).toThrow()
  expect(me.get(Tenants, demoTenant)?.pulpalSettings).toEqual({ ...secrets, merchantId: '18', merchantName: 'Xəzər' })
})

/**
 * The secret in the address has to equal the stored deliveryToken; the signature is checked
 * separately.
 */
const tell = async (payload: object) =>
  (await http.inject({ method: 'POST', url: '/pulpal/result?secret=token', payload })).statusCode
const signed = (result: { _id: string; paymentId: string; amount: number }) => ({
  ...result,
  signature: signatureOf(result, secrets),
})

test('a paid link becomes one income, however often it is told, and only with the key of the company', async () => {
  const open = me.find(Deals, { status: null })
  // The deal needs a contact, which the income is expected to take over.
  const deal = open.find(({ contacts, responsibleUser }) => contacts && responsibleUser !== 'none')!
  const result = { _id: '4711', paymentId: deal._id, amount: 120.5 }
  // The signature covers 120.50, so the same signature with 1205.00 does not fit.
  expect(await tell({ ...signed(result), amount: 1205 })).toBe(400)
  // The repeated result is answered with 200 as well, although it books nothing.
  expect([await tell(signed(result)), await tell(signed(result))]).toEqual([200, 200])
  const booked = me.find(Incomes).filter(({ pulpalPaymentResult }) => pulpalPaymentResult?.paymentId === deal._id)
  const currency = me.table(Currencies).find({ name: 'AZN' })[0]!._id
  expect(booked).toMatchObject([{ amount: 120.5, currency, contact: deal.contacts, type: 'income' }])
  // Days later, when a colleague has deleted it.
  me.transaction(() => {
    // Without the sent forms, the journal is what still recognises the result.
    for (const { _id } of me.find(SentForms)) me.remove(SentForms, _id)
  })
  expect(await tell(signed(result))).toBe(200)
  me.transaction(() => me.remove(Incomes, booked[0]!._id))
  expect([await tell(signed(result)), me.get(Incomes, booked[0]!._id)]).toEqual([200, undefined])
})

test('what a customer pays by the link of his deal counts for it, whether it is won by then or later', async () => {
  const currency = me.table(Currencies).find({ name: 'AZN' })[0]!._id
  const [deal] = me.find(Deals, { status: null, currency })
  const { line } = me.find(Projects)[0]!
  expect(await tell(signed({ _id: 'before', paymentId: deal!._id, amount: 10 }))).toBe(200)
  // Winning the deal makes the project. The second result still names the deal, and book finds the
  // project through it.
  await callAs('demo', 'changeLeadStatusCompleted', deal!._id, new Date(), { _id: 'itsProject', line })
  expect(await tell(signed({ _id: 'after', paymentId: deal!._id, amount: 20 }))).toBe(200)
  // The 10 paid before the project existed and the 20 paid after it add up to 30.
  expect(paidByProject(me).get('itsProject')).toEqual({ [currency]: 30 })
})
