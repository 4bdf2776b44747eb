import { NewCompanyRecord } from 'model/companies'
import { NewContactRecord } from 'model/contacts'
import { clean } from 'model/schema'
import { expect, test } from 'vitest'
import { Backend } from './backend'
import { companyAnswers, companyFeeds } from './companies'
import { contactAnswers, contactFeeds } from './contacts'
import { foundDemoCompany } from './demo/company'
import { ClientCompanies, Contacts } from './kinds'
import { Me } from './me'

const backend = new Backend({ port: 0, host: '', clientDir: '', demoPassword: 'unused', mailFrom: '' })
const root = new Me(backend, 'demoUserdemo')
const seller = new Me(backend, 'demoUserseller')
const newcomer = new Me(backend, 'demoUsernewcomer')
const neighbour = new Me(backend, 'demoUserneighbour')
await foundDemoCompany(backend)

const chosen = { contactCategory: 'any', contactSource: 'any', responsibleUser: 'demoUsermurad' }
type Add = (me: Me, document: object) => boolean
const addContact = (me: Me, fields: object) =>
  me.transaction(() => (contactAnswers.addContact as Add)(me, clean(NewContactRecord, { ...chosen, ...fields })))
const addCompany = (me: Me, fields: object) =>
  me.transaction(() => (companyAnswers.addCompanies as Add)(me, clean(NewCompanyRecord, { ...chosen, ...fields })))

test('the back-end says who made a contact, who follows it and how it is found', () => {
  const phones = [{ type: 'mobile', number: '+994 (70) 999 88 77' }]
  addContact(seller, { _id: 'new', contactname: 'Aysel', phones, birthday: new Date('1990-03-05T00:00+04:00') })
  expect(root.get(Contacts, 'new')).toMatchObject({
    author: 'demoUserseller',
    followers: ['demoUsermurad', 'demoUserseller'],
    groupId: 'none',
    publicData: true,
    phoneKeys: ['709998877'],
    birthdayString: '05.03',
  })
  addContact(seller, { _id: 'own', contactname: 'Own', responsibleUser: 'demoUserseller', groupId: 'sellers' })
  expect(root.get(Contacts, 'own')).toMatchObject({ followers: ['demoUserseller'], publicData: false })
})

test('a form that is sent again stores one record, as it was corrected; the id of somebody else’s is refused', () => {
  expect(addContact(seller, { _id: 'twice', contactname: 'First' })).toBe(true)
  expect(addContact(seller, { _id: 'twice', contactname: 'Second' })).toBe(true)
  expect(root.get(Contacts, 'twice')?.contactname).toBe('Second')
  expect(() => addContact(root, { _id: 'twice', contactname: 'Third' })).toThrow()
  expect(() => addContact(newcomer, { contactname: 'Without the right' })).toThrow()
})

test('a contact works for one company, and both sides know it', () => {
  const staff = (id: string) => root.get(ClientCompanies, id)?.contacts
  addCompany(root, { _id: 'old', companyname: 'Old' })
  addContact(root, { _id: 'worker', contactname: 'Worker', company: 'old' })
  expect(staff('old')).toEqual(['worker'])

  addCompany(root, { _id: 'next', companyname: 'Next', contacts: ['worker', 'worker'] })
  expect([staff('old'), staff('next')]).toEqual([[], ['worker']])
  expect(root.get(Contacts, 'worker')?.company).toBe('next')

  expect(() => addContact(root, { _id: 'lost', contactname: 'Lost', company: 'nowhere' })).toThrow()
  expect(root.get(Contacts, 'lost')).toBeUndefined()
})

test('hints name records like the typed one, and only those that the person may see', () => {
  const emails = [{ type: 'private', value: 'Zara@zz.example' }]
  const phones = [{ type: 'mobile', number: '077 777 66 55' }]
  addContact(root, { _id: 'hinted', contactname: 'Zara Zz', phones, emails })
  addCompany(root, { _id: 'hintedToo', companyname: 'Zz Zavod', phones, emails })

  const byNumber = contactAnswers.checkContactNumber as (me: Me, typed: string) => { _id: string }[]
  const byAddress = companyAnswers.checkCompanyEmail as (me: Me, typed: string) => string[]
  expect(byNumber(root, '+994 77 777').map(({ _id }) => _id)).toEqual(['hinted'])
  expect(byAddress(root, 'zara@zz')).toEqual(['hintedToo'])
  expect(contactFeeds.existContactName(root, 'zara').contact_dublicate).toMatchObject([{ _id: 'hinted', phones }])
  expect(companyFeeds.subscribeExistCompanyName(root, ['hintedToo', 'gone']).organization).toHaveLength(1)

  // The sellers' group may not see the numbers of contacts.
  expect(byNumber(seller, '+994 77 777')).toEqual([])
  expect(contactFeeds.existContactName(seller, 'zara').contact_dublicate).toEqual([
    { _id: 'hinted', contactname: 'Zara Zz', emails },
  ])
  expect(byNumber(neighbour, '+994 77 777')).toEqual([])
  expect(byAddress(newcomer, 'zara@zz')).toEqual([])
})
