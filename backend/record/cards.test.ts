/*
 * Tests what people with different rights read and change on the cards of contacts and companies.
 * One demo backend serves the whole file, and a few known contacts and companies are written again
 * before each test. Fixtures go straight into the database, while the actions under test go
 * through `callAs` and `publishTo` as a certain user. Rights are narrowed with `refuse` in the
 * middle of a test, to compare the answers before and after.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import type { Kind } from 'backend/platform/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { clean } from 'model/platform/schema'
import { beforeEach, expect, test } from 'vitest'

const { backend, personOf, callAs, publishTo, refuse } = await openDemo()
const root = personOf('demo')

/** The seller's group may not see the phones of contacts, nor the pipelines of deals. */
const cardOf = (user: 'demo' | 'seller', id: string) => publishTo(user, 'thisContact', id)

/**
 * Writes past the methods, so neither rights nor linking apply: a fixture has to name both sides,
 * the company in the contact and the contact in the company.
 */
const put = <Doc extends Document>(kind: Kind<Doc>, document: Doc) =>
  root.transaction(() => backend.store.database.put(root.table(kind), document))
const contact = (_id: string) => root.get(Contacts, _id)
const staffOf = (_id: string) => root.get(ClientCompanies, _id)?.contacts

// The same ids are put again, so links and fields changed by an earlier test start afresh.
beforeEach(() => {
  const phones = [{ type: 'work', number: '012 555 00 01' }]
  for (const _id of ['ann', 'bob', 'eve'])
    put(Contacts, clean(ContactRecord, { _id, contactname: _id, phones, post: 'Cook', company: 'cafe' }))
  // The group `managers` keeps this contact from the seller, though it works for the same company
  // as the others.
  put(Contacts, clean(ContactRecord, { _id: 'hidden', contactname: 'hidden', groupId: 'managers', company: 'cafe' }))
  put(Contacts, clean(ContactRecord, { _id: 'dan', contactname: 'dan', company: 'bar' }))
  // The hidden one stands between visible ones on purpose, to show that edits by the seller leave
  // it in the list.
  const contacts = ['ann', 'hidden', 'bob', 'eve']
  put(ClientCompanies, clean(CompanyRecord, { _id: 'cafe', companyname: 'Cafe', contacts }))
  put(ClientCompanies, clean(CompanyRecord, { _id: 'bar', companyname: 'Bar', contacts: ['dan'] }))
})

test('an edit changes what was sent, less the fields that the person does not see', () => {
  const emails = [{ type: 'private', value: 'ann@cafe.example' }]
  // The seller does not see the phones, so his empty list must not wipe them, while the emails
  // sent along are saved.
  callAs('seller', 'editContactPhones', 'ann', { phones: [], emails })
  expect(contact('ann')).toMatchObject({ phones: [{ number: '012 555 00 01' }], emails, post: 'Cook' })

  callAs('demo', 'editContactPhones', 'ann', { phones: [{ type: 'mobile', number: '+994 (50) 111-22-33' }] })
  // The key holds the last nine digits of the number, without country code, brackets or dashes.
  // The emails stay, as this edit did not send them.
  expect(contact('ann')).toMatchObject({ phoneKeys: ['501112233'], emails })
  callAs('seller', 'editContactProfileOther', 'ann', { groupId: 'sellers' })
  // A group other than `'none'` makes the record not public. The next edit sends no group and must
  // leave both fields alone.
  expect(contact('ann')).toMatchObject({ groupId: 'sellers', publicData: false })
  callAs('seller', 'editContactProfileOther', 'ann', { post: '' })
  expect(contact('ann')).toMatchObject({ groupId: 'sellers', publicData: false, post: '' })
  // A custom field sent as `undefined` is emptied, not skipped.
  callAs('seller', 'editContactProfileOther', 'ann', { customFields: { input: undefined } })
  expect(contact('ann')?.customFields.input).toEqual([])
  // A name of nothing but spaces is refused.
  expect(() => callAs('seller', 'editContactName', 'ann', '  ')).toThrow()
})

test('a contact of another group has no card, and nobody can change it; its followers see it', () => {
  expect(cardOf('demo', 'hidden').this_contact).toHaveLength(1)
  // Flattening all lists of the card at once shows that nothing hanging on the contact gets
  // through either.
  expect(Object.values(cardOf('seller', 'hidden')).flat()).toEqual([])
  expect(() => callAs('seller', 'editContactName', 'hidden', 'Mine')).toThrow()
  expect(() => callAs('seller', 'followThisContact', 'hidden')).toThrow()
  // The group stays the same; being a follower is enough to open the card.
  put(Contacts, { ...contact('hidden')!, followers: ['demoUserseller'] })
  expect(cardOf('seller', 'hidden').this_contact).toHaveLength(1)
})

test('who may not see the followers of a record still knows whether he is one', () => {
  refuse('sellers', 'contacts', 'followers')
  const shown = () => cardOf('seller', 'ann').this_contact
  put(Contacts, { ...contact('ann')!, followers: ['demoUserdemo'] })
  // Another follower is stored, yet the list is empty for the seller. After he follows, he finds
  // himself alone in it.
  expect(shown()).toMatchObject([{ followers: [] }])
  callAs('seller', 'followThisContact', 'ann')
  expect(shown()).toMatchObject([{ followers: ['demoUserseller'] }])
})

test('a card names deals and the company only as far as the person may see them', () => {
  put(Deals, clean(DealRecord, { _id: 'deal', leadname: 'Tea', contacts: 'ann', pipe: 'sale', budget: 5 }))
  expect(cardOf('demo', 'ann')).toMatchObject({
    this_contact_leads: [{ pipe: 'sale' }],
    this_contact_company: [{ companyname: 'Cafe' }],
  })
  // Moving the company to `managers` takes it off the seller's card, while the deal stays with its
  // name and budget but without its pipeline.
  put(ClientCompanies, { ...root.get(ClientCompanies, 'cafe')!, groupId: 'managers' })
  const { this_contact_leads: deals, this_contact_company: companies } = cardOf('seller', 'ann')
  expect(deals).toMatchObject([{ leadname: 'Tea', budget: 5 }])
  expect(deals?.[0]).not.toHaveProperty('pipe')
  expect(companies).toEqual([])
})

test('a card has no deals and projects whose customer the person may not see, and their order tells no status', () => {
  const project = root.find(Projects)[0]!
  // The ids are the statuses as text, and the dates rise by a millisecond: `false` is the oldest,
  // `true` the newest.
  for (const [day, status] of [false, null, true].entries())
    put(Projects, { ...project, _id: `${status}`, contacts: 'eve', status, groupId: 'none', createdAt: new Date(day) })
  put(Deals, clean(DealRecord, { _id: 'ofEve', leadname: 'Tea', contacts: 'eve' }))
  const found = () => {
    const { this_project_contact: projects, this_contact_leads: deals } = publishTo('murad', 'thisContact', 'eve')
    return [projects, deals].map(list => list!.map(({ _id }) => _id))
  }
  // Open first, then won, then lost, although the won one is newer than the open one.
  expect(found()).toEqual([['null', 'true', 'false'], ['ofEve']])
  refuse('sellers', 'projects', 'status')
  // Once the status is hidden only the date counts, newest first, so the order gives nothing away.
  expect(found()).toEqual([['true', 'null', 'false'], ['ofEve']])
  refuse('sellers', 'projects', 'contacts')
  refuse('sellers', 'deals', 'contacts')
  // With the customer field hidden, finding records by customer would reveal the link, so both
  // lists are empty.
  expect(found()).toEqual([[], []])
})

test('who works for a company is changed on both sides; people whom the person does not see keep their places', () => {
  // The new list is followed by those taken out and those added. It lacks the hidden contact,
  // which the seller cannot know of.
  callAs('seller', 'editCompanyContactsArray', 'cafe', ['dan', 'eve'], ['ann', 'bob'], ['dan'])
  // The hidden contact survives and keeps its place before those who stay. Dan leaves his former
  // company, as a contact has one company at a time.
  expect(staffOf('cafe')).toEqual(['hidden', 'dan', 'eve'])
  expect(staffOf('bar')).toEqual([])
  expect(['ann', 'bob', 'dan', 'hidden'].map(id => contact(id)?.company)).toEqual([null, null, 'cafe', 'cafe'])
})

test('whoever has moved to another company meanwhile is not taken out of that one', () => {
  callAs('demo', 'editContactCompanyName', 'bob', 'bar', 'cafe')
  // The last argument is the company that the seller saw. Bob is at `bar` by now, so there is
  // nothing to take away.
  callAs('seller', 'editContactCompanyName', 'bob', null, 'cafe')
  // The same stale view from the company's side: Bob is named as taken out of `cafe` but must stay
  // at `bar`.
  callAs('seller', 'editCompanyContactsArray', 'cafe', ['ann', 'eve'], ['bob'], [])
  expect([staffOf('cafe'), staffOf('bar')]).toEqual([
    ['ann', 'hidden', 'eve'],
    ['dan', 'bob'],
  ])
  // Now the seller has seen the present company, so the removal goes through on both sides.
  callAs('seller', 'editContactCompanyName', 'bob', null, 'bar')
  expect([contact('bob')?.company, staffOf('bar')]).toEqual([null, ['dan']])
})

test('whoever may not see companies reads of none among contacts, and the other way round', () => {
  // A tax number of its own lets the search below notice a leak by number as well as by name.
  put(ClientCompanies, { ...root.get(ClientCompanies, 'cafe')!, voen: '1700700171' })
  const fields = (...fieldM: string[]) => ({ fieldM, customFields: [], limit: 500, sort: { createdAt: -1 } })
  const read = () => {
    // Answers are searched as text, so a name counts wherever it stands, in a list, a picker or an
    // export.
    const [ofCompanies, ofContacts] = [
      [
        publishTo('manager', 'getContacts', 50, 0, {}, {}),
        publishTo('manager', 'contactNamesOnly', 'ann'),
        callAs('manager', 'prepareExportData', fields('contactname', 'company')),
      ],
      [publishTo('seller', 'getCompanies', 50, 0, {}, {})],
    ].map(answers => JSON.stringify(answers))
    return [ofCompanies!.match(/Cafe|1700700171/g) ?? [], ofContacts!.match(/"ann"/g) ?? []].map(
      ({ length }) => length > 0,
    )
  }
  // Checked first with full rights, since otherwise a search that finds nothing would pass the
  // last check for the wrong reason.
  expect(read()).toEqual([true, true])
  refuse('managers', 'companies', 'show')
  refuse('sellers', 'contacts', 'show')
  expect(read()).toEqual([false, false])
})
