/*
 * Tests how a new deal is stored, mostly through addLead as a person calls it and once through
 * addDeal as a web form does. All tests share one demo backend and what they store stays there, so
 * each uses ids of its own. Several send the same form twice, because a repeated form must neither
 * double a deal nor undo what has happened to it since. The goods and the rights that a test
 * changes stay changed for those after it.
 */
import { Notifications } from 'backend/activity/kinds'
import { addContact } from 'backend/contacts/contacts'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { CompanyMe } from 'backend/platform/me'
import { Products } from 'backend/products/kinds'
import { openDemo } from 'backend/testing'
import type { CallError } from 'live/CallError'
import { NewContactRecord } from 'model/contacts/contacts'
import { NewDeal } from 'model/deals/newDeal'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { Deals, Offers } from './kinds'
import { addDeal } from './newDeal'

const { backend, callAs, personOf, publishTo, refuse } = await openDemo()
const me = personOf('demo')
const currency = me.tenant.currency!
/**
 * It has to track its stock, or the sale of a piece could not be seen in the count, and to have no
 * variants, so that its id is enough for a line.
 */
const product = me.find(Products, ({ multiVariant, trackInventory }) => !multiVariant && !!trackInventory)[0]!
/**
 * The count is read once, before anything is sold, so the test that expects count - 1 must run
 * before other tests sell this product.
 */
const { store, count } = product.stores!.find(row => row.active && row.count > 0)!

/**
 * The id serves as the name too, and whatever is passed as more replaces the defaults.
 */
const form = (_id: string, more: object = {}) => ({
  _id,
  leadname: _id,
  line: 'meeting',
  currency,
  contactSource: 'website',
  budget: 100.1,
  date: null,
  tagIds: [],
  customFields: {},
  groupId: 'none',
  responsibleUser: 'demoUserseller',
  ...more,
})
/**
 * Offer and deal share one id, so form('won') and offer('won', 1) belong together. At a price of 1
 * the total equals the number of pieces.
 */
const offer = (_id: string, pieces: number) => ({
  _id,
  lead: _id,
  name: '0001',
  currency,
  startDate: new Date(),
  validDate: new Date(),
  products: [
    { _id: product._id, type: 1, count: pieces, price: 1, total: pieces, currency, store, trackInventory: true },
  ],
})
/**
 * Hands back the error's content instead of throwing, so that answers and refusals are compared
 * alike. Where a test ignores the result, a refusal shows only in what is stored.
 */
const add = async (who: string, ...args: unknown[]) => {
  try {
    return await callAs(who, 'addLead', ...args)
  } catch (error) {
    return (error as CallError).error
  }
}

test('a new deal stands at the end of its stage, with the pipeline that this belongs to', async () => {
  // A deal without an index counts as 0. The demo needs an open deal in this stage, since the
  // maximum of nothing is -Infinity.
  const last = Math.max(...me.find(Deals, { line: 'samples', status: null }).map(({ index = 0 }) => index))
  expect(await add('demo', form('first', { line: 'samples' }))).toBe(true)
  // The form names only the stage, so the pipeline here was found from it. The budget stays 100.1
  // because no offer came along.
  expect(me.wants(Deals, 'first')).toMatchObject({
    pipe: 'wholesale',
    index: last + 1,
    status: null,
    budget: 100.1,
    author: 'demoUserdemo',
    followers: ['demoUserseller', 'demoUserdemo'],
    lineDates: [{ line_id: 'samples', eDate: null }],
  })
})

test('only root dates a deal back', async () => {
  const createdAt = new Date('2020-02-03')
  await add('demo', form('old', { createdAt }))
  // This is not refused: the date of the manager is passed over and the deal gets the present
  // time, which the check below allows a minute for.
  await add('manager', form('new', { createdAt }))
  expect(me.wants(Deals, 'old').createdAt).toEqual(createdAt)
  expect(me.wants(Deals, 'new').createdAt.getTime()).toBeGreaterThan(Date.now() - 60_000)
})

test('a deal that is won at once takes its goods, and is one deal however often the form comes', async () => {
  const won = [form('won', { status: true }), offer('won', 1)]
  // The second call starts only after the first has ended, so this is a repeated form and not two
  // at the same time.
  expect([await add('demo', ...won), await add('demo', ...won)]).toEqual([true, true])
  // The budget is the offer's total, one piece at 1, and no longer the 100.1 of the form.
  expect(me.wants(Deals, 'won')).toMatchObject({ status: true, budget: 1 })
  expect(me.lookUp(Offers, 'lead', 'won')).toHaveLength(1)
  // Two sent forms take one piece: the stock falls once.
  expect(me.wants(Products, product._id).stores!.find(row => row.store === store)!.count).toBe(count - 1)
})

test('what is closed keeps its amount, stage and offer when a changed form comes again', async () => {
  await add('demo', form('sold', { status: true }), offer('sold', 1))
  await add('demo', form('bare', { status: true }))
  await add('demo', form('other'))
  // A function, so that the records are read afresh after the attempts and compared with those
  // from before.
  const closed = () => [me.wants(Deals, 'sold'), me.wants(Deals, 'bare'), me.wants(Offers, 'sold')]
  const before = closed()
  await add('demo', form('bare', { status: true, budget: 1e6, line: 'samples' }))
  // The deal 'other' is open, so the refusal comes from the offer itself, which is known already
  // and belongs to 'sold'.
  const moved = { ...offer('sold', 2), lead: 'other' }
  // callAs may throw at once instead of returning a promise; the async function turns both into a
  // rejection.
  await expect(async () => callAs('demo', 'add.offer', moved)).rejects.toThrow()
  expect(closed()).toEqual(before)
})

test('what a colleague has reopened stays open, and its payment link the same, when the form comes again', async () => {
  const texts = { az: 'Çay', en: 'Tea', ru: 'Чай' }
  const sent = form('reopened', { status: true, paymentLink: { name: texts, description: texts, amount: 5 } })
  await add('demo', sent)
  // The form below still says that the deal is won, and only a status that was newly taken lets
  // addDeal close it.
  await callAs('manager', 'changeLeadStatusBack', 'reopened', true)
  const before = me.wants(Deals, 'reopened')
  await add('demo', sent)
  // The whole record is compared, so a payment link made anew for the second form would show here.
  expect(me.wants(Deals, 'reopened')).toEqual(before)
})

test('without enough goods there is neither deal nor offer', async () => {
  // One piece more than there was at the start. The deal and its offer are already written when
  // the goods turn out to be short, so the transaction has to take both back.
  expect(await add('demo', form('short', { status: true }), offer('short', count + 1))).toMatchObject({ reason: 1 })
  expect([me.get(Deals, 'short'), me.get(Offers, 'short')]).toEqual([undefined, undefined])
})

test('a form on a web site stores a customer and his deal together, or neither', () => {
  // The web site has only these rights: it may see and add contacts, but only add deals.
  const site = new CompanyMe(backend, demoTenant, 'Sayt', { contacts: ['show', 'add'], deals: ['add'] })
  // Gives back a function, so that expect can run it and catch what it throws; the direct use
  // below needs a second pair of brackets.
  const answer = (_id: string, line: string) => () =>
    site.transaction(() => {
      addContact(site, clean(NewContactRecord, { _id, contactname: 'Aysel' }))
      const deal = clean(NewDeal, form(_id, { line, contacts: _id, responsibleUser: 'none' }))
      return addDeal(site, deal, { webform: 'siteForm', tell: ['demoUsermanager'] })
    })
  expect(answer('gone', 'archived')).toThrow(TolvanErrorReasons.noObjectFound)
  // The contact was added before the deal failed, so its absence shows that the whole transaction
  // was undone.
  expect([me.get(Contacts, 'gone'), me.get(Deals, 'gone')]).toEqual([undefined, undefined])

  answer('answered', 'meeting')()
  expect(me.get(Deals, 'answered')).toMatchObject({ contacts: 'answered', webform: 'siteForm', line: 'meeting' })
  // The list must match in length as well, so exactly one person is told, the one named in tell.
  expect(me.lookUp(Notifications, 'main_link', 'answered')).toMatchObject([
    { userId: 'demoUsermanager', user: 'Sayt', object: 'answered' },
  ])
})

// Each row holds the title, the wrong part of the form and the expected reason: unusable values
// are invalid, ids that lead nowhere are not found.
test.each([
  ['a source that nobody chose', { contactSource: 'none' }, TolvanErrorReasons.invalidObject],
  ['a budget below nothing', { budget: -5 }, TolvanErrorReasons.invalidObject],
  ['a date that no calendar has', { date: new Date(Number.NaN) }, TolvanErrorReasons.invalidObject],
  ['a stage that is gone', { line: 'gone' }, TolvanErrorReasons.noObjectFound],
  ['a customer that is gone', { contacts: 'gone' }, TolvanErrorReasons.noObjectFound],
])('%s is refused', async (_, wrong, reason) => {
  // All rows use the same id, which works only as long as none of them is stored.
  expect(await add('demo', form('wrong', wrong))).toEqual(reason)
  expect(me.get(Deals, 'wrong')).toBe(undefined)
})

test('what a card shows of the customer goes by the rights to customers', async () => {
  // The contact needs a phone, or there would be nothing to hide.
  const contact = me.find(Contacts).find(({ phones, groupId }) => phones.length > 0 && groupId === 'none')!
  await add('demo', form('open', { contacts: contact._id }))
  // Publishes the card anew at each call, so the second one goes by the changed rights.
  const seen = () => publishTo('manager', 'thisLead', 'open').this_lead_contact![0]
  expect(seen()).toHaveProperty('phones')
  // Nothing gives this right back, so a later test could not count on managers seeing phones.
  refuse('managers', 'contacts', 'phones')
  expect(seen()).not.toHaveProperty('phones')
})
