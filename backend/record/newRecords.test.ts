/*
 * Sends forms through the called methods as several people of the demo data and reads back what
 * was stored. One store serves all tests, so they use ids of their own. Many send the same `_id`
 * twice, as a repeated save does: from the same person it corrects the record, as far as others
 * have not changed it, and from anybody else it is refused. The last tests look at links between
 * contacts and companies and at hints while typing.
 */
import { companyFeeds } from 'backend/companies/companies'
import { ClientCompanies } from 'backend/companies/kinds'
import { contactFeeds } from 'backend/contacts/contacts'
import { Contacts } from 'backend/contacts/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { ExpenseCategories, Incomes } from 'backend/finance/kinds'
import { ContactCategories, Currencies } from 'backend/platform/kinds'
import { Projects } from 'backend/projects/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import { expect, test } from 'vitest'
import { ContactSources } from './kinds'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')

const [source] = root.find(ContactSources)
const [category] = root.find(ContactCategories)
/**
 * Ids that exist in the demo data, since a record that names a missing one is refused. They are
 * spread before the fields of a test, so that a test can replace them.
 */
const chosen = { contactCategory: category!._id, contactSource: source!._id, responsibleUser: 'demoUsermurad' }
const addContact = (user: string, fields: object) => callAs(user, 'addContact', { ...chosen, ...fields })
const addCompany = (user: string, fields: object) => callAs(user, 'addCompanies', { ...chosen, ...fields })

test('the back-end says who made a contact, who follows it and how it is found', () => {
  const phones = [{ type: 'mobile', number: '+994 (70) 999 88 77' }]
  // Midnight at +04:00 is still 20:00 of 4 March in UTC. The expected 05.03 therefore holds only
  // if the day is not taken in UTC.
  addContact('seller', { _id: 'new', contactname: 'Aysel', phones, birthday: new Date('1990-03-05T00:00+04:00') })
  // Followers are the responsible person and the author. The key of the phone is the number
  // without country code, brackets and spaces: 709998877.
  expect(root.get(Contacts, 'new')).toMatchObject({
    author: 'demoUserseller',
    followers: ['demoUsermurad', 'demoUserseller'],
    groupId: 'none',
    publicData: true,
    phoneKeys: ['709998877'],
    birthdayString: '05.03',
  })
  // Author and responsible person are the same here, and he must follow only once. A group other
  // than `none` makes the contact not public.
  addContact('seller', { _id: 'own', contactname: 'Own', responsibleUser: 'demoUserseller', groupId: 'sellers' })
  expect(root.get(Contacts, 'own')).toMatchObject({ followers: ['demoUserseller'], publicData: false })
})

test('a form that is sent again stores one record, as it was corrected; the id of somebody else’s is refused', () => {
  expect(addContact('seller', { _id: 'twice', contactname: 'First' })).toBe(true)
  expect(addContact('seller', { _id: 'twice', contactname: 'Second' })).toBe(true)
  expect(root.get(Contacts, 'twice')?.contactname).toBe('Second')
  // The id belongs to a form of the seller, so this is no repeat but a clash.
  expect(() => addContact('demo', { _id: 'twice', contactname: 'Third' })).toThrow()
  expect(() => addContact('newcomer', { contactname: 'Without the right' })).toThrow()
})

test('a form that comes again after others have changed its record takes nothing back from them', () => {
  const phones = [{ type: 'work', number: '0125550001' }]
  const form = { _id: 'changed', contactname: 'Aysel', post: 'Müdir', createdAt: undefined }
  addContact('seller', form)
  callAs('demo', 'editContactPhones', 'changed', { phones })
  callAs('demo', 'editContactName', 'changed', 'Aysel Quliyeva')
  // The second form corrects two fields. The name was changed by somebody else since, so his
  // stays; `post` still stands as it was first sent, so the correction is taken. The phones are
  // not in the form and stay too.
  addContact('seller', { ...form, contactname: 'Aysəl', post: 'Direktor' })
  expect(root.get(Contacts, 'changed')).toMatchObject({ contactname: 'Aysel Quliyeva', phones, post: 'Direktor' })
})

test('the id of a record that somebody else has made is refused, also to whoever has used it for another kind', () => {
  const fields = { name: 'Rent', amount: 100, currency: root.tenant.currency, date: new Date() }
  callAs('demo', 'addExpense', { ...fields, _id: 'rent', category: root.find(ExpenseCategories)[0]!._id })
  // The same id is free for another kind of record, so this succeeds, and the manager now has a
  // sent form with the id `rent`. That form must not count as his when he sends an expense with
  // this id.
  callAs('manager', 'addIncome', { ...fields, _id: 'rent' })
  const changed = { ...fields, _id: 'rent', amount: 1, category: root.find(ExpenseCategories)[0]!._id }
  expect(() => callAs('manager', 'addExpense', changed)).toThrow('Unique key violation')
})

test('corrections never mix with what others have made of the same money or stage meanwhile', async () => {
  const [AZN, USD] = ['AZN', 'USD'].map(name => root.find(Currencies, { name })[0]!._id)
  const [sales, service] = root.find(Pipelines, ({ archive }) => !archive)
  const [first, second] = sales!.lines.filter(({ archive }) => !archive)
  const deal = { _id: 'sentTwice', leadname: 'Twice', line: first!._id, contactSource: source!._id, currency: AZN }
  const whole = { ...deal, date: null, groupId: 'none', tagIds: [], customFields: {} }
  await callAs('demo', 'addLead', whole)
  callAs('manager', 'editPipelineWithClick', 'sentTwice', second!._id)
  // The repeated form asks for a stage of another pipeline, while the manager has moved the deal
  // within the first one. Pipeline and stage belong together: taking only one of them from the
  // form would leave a stage that its pipeline does not have.
  await callAs('demo', 'addLead', { ...whole, line: service!.lines.find(({ archive }) => !archive)!._id })
  expect(root.get(Deals, 'sentTwice')).toMatchObject({ pipe: sales!._id, line: second!._id })

  const line = { name: 'Tea', count: 1, price: 100, total: 100 }
  const offer = { _id: 'sentTwice', name: '0001', lead: 'sentTwice', currency: AZN, products: [line] }
  callAs('demo', 'add.offer', offer)
  callAs('manager', 'edit.offer', 'sentTwice', { products: [{ ...line, name: 'Coffee' }] })
  // The manager has changed the products, so their total and the currency stay as well: 150 or USD
  // from this form would not fit the line of 100 AZN that is stored. The name has nothing to do
  // with the money and is corrected.
  callAs('demo', 'add.offer', { ...offer, name: '0002', currency: USD, products: [{ ...line, total: 150 }] })
  expect(root.get(Offers, 'sentTwice')).toMatchObject({ name: '0002', total: 100, currency: AZN })

  const income = { _id: 'sentTwice', name: 'Paid', amount: 5, currency: AZN, date: new Date() }
  callAs('demo', 'addIncome', income)
  callAs('manager', 'editIncome', 'sentTwice', { currency: USD })
  const project = root.find(Projects, { currency: AZN })[0]!._id
  // The form turns the income into a payment for a project in AZN, but the money is in USD by now.
  // So the type stays as it was, together with the currency.
  callAs('demo', 'addIncome', { ...income, type: 'payment', project })
  expect(root.get(Incomes, 'sentTwice')).toMatchObject({ type: 'income', currency: USD })
})

test.each([
  ['a deleted group', { groupId: 'goneGroup' }],
  ['a source that is gone', { contactSource: 'goneSource' }],
  ['a person of another company', { responsibleUser: 'demoUserneighbour' }],
])('a record that names %s is refused, new or edited', (_, fields) => {
  expect(() => addContact('demo', { contactname: 'Lost', ...fields })).toThrow('No object found')
  // This runs for each row of the table; from the second one on it is a repeat by the same person,
  // which is accepted.
  addContact('demo', { _id: 'kept', contactname: 'Kept' })
  expect(() => callAs('demo', 'editContactProfileOther', 'kept', fields)).toThrow('No object found')
})

test('a contact works for one company, and both sides know it', () => {
  const staff = (id: string) => root.get(ClientCompanies, id)?.contacts
  addCompany('demo', { _id: 'old', companyname: 'Old' })
  addContact('demo', { _id: 'worker', contactname: 'Worker', company: 'old' })
  expect(staff('old')).toEqual(['worker'])

  addContact('demo', { _id: 'jobless', contactname: 'Jobless' })
  // `worker` already has a company and must stay there; `jobless` is named twice and must be
  // listed once.
  const next = { _id: 'next', companyname: 'Next', contacts: ['worker', 'jobless', 'jobless'] }
  // A new company takes nobody away from another one, also when its form comes again.
  for (const form of [next, next]) addCompany('demo', form)
  expect([staff('old'), staff('next')]).toEqual([['worker'], ['jobless']])
  expect(['worker', 'jobless'].map(id => root.get(Contacts, id)?.company)).toEqual(['old', 'next'])

  expect(() => addContact('demo', { _id: 'lost', contactname: 'Lost', company: 'nowhere' })).toThrow()
  // The refusal leaves nothing behind: the contact is not stored without its company either.
  expect(root.get(Contacts, 'lost')).toBeUndefined()
})

test('hints name records like the typed one, and only those that the person may see', () => {
  const emails = [{ type: 'private', value: 'Zara@zz.example' }]
  const phones = [{ type: 'mobile', number: '077 777 66 55' }]
  addContact('demo', { _id: 'hinted', contactname: 'Zara Zz', phones, emails })
  addCompany('demo', { _id: 'hintedToo', companyname: 'Zz Zavod', phones, emails })

  // Typed with the country code, stored with a leading zero: both forms have to meet, as 77777 is
  // how 777776655 begins.
  const byNumber = (user: string) => callAs(user, 'checkContactNumber', '+994 77 777')
  const byAddress = (user: string) => callAs(user, 'checkCompanyEmail', 'zara@zz')
  expect(byNumber('demo')).toMatchObject([{ _id: 'hinted' }])
  expect(byAddress('demo')).toEqual(['hintedToo'])
  expect(contactFeeds.existContactName(root, 'zara').contact_dublicate).toMatchObject([{ _id: 'hinted', phones }])
  // An id without a company is left out instead of failing the whole answer.
  expect(companyFeeds.subscribeExistCompanyName(root, ['hintedToo', 'gone']).organization).toHaveLength(1)

  // The sellers' group may not see the numbers of contacts.
  expect(byNumber('seller')).toEqual([])
  // The name still finds the contact for the seller, but the hint comes without the phones.
  expect(contactFeeds.existContactName(personOf('seller'), 'zara').contact_dublicate).toEqual([
    { _id: 'hinted', contactname: 'Zara Zz', emails },
  ])
  expect(byNumber('neighbour')).toEqual([])
  // Somebody without the right gets an empty answer here, not an error as when he adds a contact.
  expect(byAddress('newcomer')).toEqual([])
})
