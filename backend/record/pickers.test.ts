/*
 * Runs contact suggestions, duplicate hints and the check of an id against a name on one demo
 * company, as root and as a seller with fewer rights. The contacts are stored once, before the
 * tests, which only read them. Expected ids are exact and in order, so another contact with a
 * similar name can break several cases.
 */
import { contactFeeds } from 'backend/contacts/contacts'
import { Contacts } from 'backend/contacts/kinds'
import type { Me } from 'backend/platform/me'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')
const seller = personOf('seller')

const people = [
  { _id: 'ilqar', contactname: 'Zz İlqar (Şəki)', phones: [{ type: 'work', number: '0125550001' }] },
  { _id: 'zeyni', contactname: 'Aytac Zz İlqarlı' },
  { _id: 'inside', contactname: 'Ab Bzz İlqar' },
  {
    _id: 'scattered',
    contactname: 'Bb Yy',
    phones: [
      { type: 'work', number: '0775550129' },
      { type: 'work', number: '0129990001' },
    ],
  },
  { _id: 'secret', contactname: 'Zz İlqar Gizli', groupId: 'managers' },
]

root.transaction(() =>
  root.insertMissing(
    Contacts,
    people.map(person => clean(ContactRecord, person)),
  ),
)

const found = (me: Me, typed: string) => contactFeeds.contactNamesOnly(me, typed).contact_names

// "12 555 00" is first sought as 1255500, which stands in 0125550001; "scattered" has the parts
// only across two numbers, so it comes second.
test.each([
  ['zz ILQAR', ['ilqar', 'secret', 'zeyni', 'inside']],
  [' zz ılqar ', ['ilqar', 'secret', 'zeyni', 'inside']],
  ['ilqar zz', ['zeyni', 'ilqar', 'secret', 'inside']],
  ['gizli zz', ['secret']],
  ['(şəkİ)', ['ilqar']],
  ['seki zz', ['ilqar']],
  ['012 555-00-01', ['ilqar']],
  ['ilqar +994 12 555', ['ilqar']],
  ['12 555 00', ['ilqar', 'scattered']],
  ['.*', []],
  ['  ', []],
])('"%s" suggests names that begin with it, then words, then the rest', (typed, ids) =>
  expect(found(root, typed).map(({ _id }) => _id)).toEqual(ids),
)

test('suggestions hide what the group may not see', () => {
  expect(found(seller, 'zz ilqar').map(({ _id }) => _id)).toEqual(['ilqar', 'zeyni', 'inside'])
  // Root gets the phone, so its absence for the seller comes from his rights.
  expect(found(root, '(şəki)')[0]?.phones).toHaveLength(1)
  expect(found(seller, '(şəki)')[0]).not.toHaveProperty('phones')
  // A hidden number must not find its owner either, or typing would reveal it.
  expect(found(seller, '0125550001')).toEqual([])
})

test('a name that is there already is hinted at by the name alone', () => {
  const hints = (typed: string) => contactFeeds.existContactName(root, typed).contact_dublicate.map(({ _id }) => _id)
  expect(hints('gizli ilqar')).toEqual(['secret'])
  // Here numbers are not searched, though the same one finds "ilqar" among suggestions.
  expect(hints('0125550001')).toEqual([])
})

// The whole name must match, apart from case and outer spaces; an unseen contact answers like an
// unknown id.
test.each([
  ['ilqar', ' zz ilqar (şəki)', true],
  ['ilqar', 'Zz İlqar', false],
  ['ilqar', '', false],
  ['secret', 'Zz İlqar Gizli', false],
  ['nobody', 'Zz İlqar', false],
])('%s is called "%s": %s', (id, text, answer) =>
  expect(callAs('seller', 'checkContactIdandName', id, text)).toBe(answer),
)
