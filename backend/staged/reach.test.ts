/*
 * Checks in both directions how numbers and records belong together: which customers and open
 * deals a number leads to, and by which numbers and addresses a record's customer is reached. The
 * rest is about what is kept from people without the rights. The shop, Ann and the three deals are
 * stored once and shared by the tests, and nothing resets them: rights refused and groups changed
 * in one test still hold in the next.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { prepareReachable } from 'backend/platform/reachable'
import { openDemo } from 'backend/testing'
import { fillSms } from 'model/platform/mergeCodes'
import { expect, test } from 'vitest'
import { callerOf, reachOf } from './reach'

const { callAs, personOf, refuse } = await openDemo()
const root = personOf('demo')

/**
 * Copies the first demo record of the kind and lays the changes over it. Whatever is not named is
 * inherited, so a field that must be empty has to be given as undefined.
 */
function stored<Doc extends { _id: string }>(kind: Parameters<typeof root.insert<Doc>>[0], changes: Partial<Doc>): Doc {
  const { _id, ...like } = root.find(kind)[0]!
  return root.transaction(() => root.insert(kind, { ...like, groupId: 'none', ...changes } as unknown as Doc))
}
const phones = (...numbers: string[]) =>
  prepareReachable({ phones: numbers.map(number => ({ type: 'mobile' as const, number })) })
const emails = (...values: string[]) => ({ emails: values.map(value => ({ type: 'company' as const, value })) })

const shop = stored(ClientCompanies, {
  _id: 'shop',
  companyname: 'Çay evi',
  ...phones('012 404 77 01'),
  ...emails('shop@tea.example'),
})
const ann = stored(Contacts, {
  _id: 'ann',
  contactname: 'Aysel',
  company: shop._id,
  ...phones('+994 50 777 01 02'),
  ...emails(),
})
/**
 * People are cleared, since the copied deal may bring its own owner, author or followers.
 */
const deal = (_id: string, changes: object) =>
  stored(Deals, {
    _id,
    leadname: _id,
    status: null,
    followers: [],
    responsibleUser: undefined,
    author: undefined,
    ...changes,
  })
// Belongs to Ann and to the shop, so it is found by both ways and must still be listed once.
deal('older', { contacts: ann._id, company: shop._id, createdAt: new Date(2020, 1) })
deal('newer', { contacts: undefined, company: shop._id, createdAt: new Date(2021, 1) })
// Closed, so it must be missing from what she is about to buy.
deal('won', { contacts: ann._id, company: undefined, status: true })

test('a number leads to its owners in any spelling, to their company and to what they are about to buy', () => {
  expect(callerOf(root, '0507770102')).toEqual({
    contacts: [{ _id: 'ann', contactname: 'Aysel' }],
    companies: [{ _id: 'shop', companyname: 'Çay evi' }],
    leads: [
      { _id: 'newer', leadname: 'newer' },
      { _id: 'older', leadname: 'older' },
    ],
  })
  // Even without the area code the shop's number is recognised.
  expect(callerOf(root, '4047701').companies).toHaveLength(1)
  // Neither a foreign number that ends alike nor no number at all is hers.
  for (const other of ['+7 950 777 01 02', '', '*21#']) expect(callerOf(root, other).contacts).toEqual([])
})

test('a deal reaches its contact, else its company, way by way, and its texts name them', () => {
  // Repeated ids are answered once, and 'gone' matches no record and gives nothing.
  const [reach] = reachOf(root, 'deal', ['older', 'older', 'gone'])
  // Ann has a phone but no address, so the phone is hers and the address comes from her company.
  expect(reach).toMatchObject({ phones: ['+994 50 777 01 02'], emails: ['shop@tea.example'] })
  expect(fillSms('!deal.contact.name, !deal.company.name', reach!.receiver)).toBe('Aysel, Cay evi')
  expect(reachOf(root, 'deal', ['newer'])[0]!.phones).toEqual(['012 404 77 01'])
  expect(reachOf(root, 'contact', ['ann'])[0]).toMatchObject({ phones: ['+994 50 777 01 02'], emails: [] })
  // One entry that holds two numbers must come out as two.
  stored(Contacts, { _id: 'two', ...phones('012 404 77 08, 050 777 01 08') })
  expect(reachOf(root, 'contact', ['two'])[0]!.phones).toEqual(['012 404 77 08', '050 777 01 08'])
})

test('nobody learns a number, an owner or a record that he may not see', () => {
  const seller = personOf('seller')
  refuse(seller.groupId!, 'companies', 'phones')
  expect(reachOf(seller, 'deal', ['older'])[0]!.phones).toEqual([])
  // First only the numbers were missing from the answer; in a group that is not the seller's, the
  // whole deal is.
  root.transaction(() => root.change(Deals, 'older', { groupId: 'somebody else' }))
  expect(reachOf(seller, 'deal', ['older'])).toEqual([])
  expect(callerOf(personOf('neighbour'), '0507770102').contacts).toEqual([])
})

test('a number or an address of a customer out of sight is known, and nothing more is told', () => {
  // `isKnown` is set when the number has owners but the person sees neither a contact nor a
  // company among them.
  const nobody = { contacts: [], companies: [], leads: [] }
  const known = { ...nobody, isKnown: true }
  const isHidden = (user: string, typed: string) => callAs(user, 'isOfHiddenCustomer', typed)
  const bob = stored(Contacts, {
    _id: 'bob',
    contactname: 'Rauf',
    company: undefined,
    groupId: 'somebody else',
    responsibleUser: undefined,
    author: undefined,
    followers: [],
    ...phones('+994 50 777 03 04'),
    ...emails('Rauf@tea.example'),
  })
  // The sellers may not see numbers of contacts, the managers not this contact.
  for (const user of ['seller', 'manager']) {
    expect(callerOf(personOf(user), '0507770304')).toEqual(known)
    expect(callerOf(personOf(user), '0507770305')).toEqual(nobody)
    // Only a whole number or address counts, yet capitals and spaces around it do not matter.
    for (const whole of ['050 777 03 04', 'rauf@tea.example ']) expect(isHidden(user, whole)).toBe(true)
    // Digit by digit one would find them all.
    for (const part of ['', '050 777 03', '777 03 04', 'rauf@tea']) expect(isHidden(user, part)).toBe(false)
  }
  // Whoever sees the contact himself is not told that it is hidden.
  expect(isHidden('demo', '0507770304')).toBe(false)
  expect(isHidden('neighbour', '0507770304')).toBe(false)
  expect(() => isHidden('newcomer', '0507770304')).toThrow()
  // Here the newcomer gets an empty answer, where the question before throws.
  const phoneOf = (user: string) => callAs(user, 'get.CallingUserInfo', '0507770304')
  expect([phoneOf('seller'), phoneOf('newcomer')]).toEqual([known, nobody])
  // What was said with him stays his, also without the number.
  const customers = [{ _id: bob._id, at: '507770304' }]
  // This number is nobody's; the customers handed over are asked instead of it.
  expect(callerOf(personOf('manager'), '0507770305', customers)).toEqual(known)
})
