/*
 * Tries the suggestions and the check of an id against its name, as root and as a seller of the
 * demo company. The contacts are stored once, before the tests run, and the tests only read them.
 */
import { ContactRecord } from 'model/contacts'
import { clean } from 'model/schema'
import { expect, test } from 'vitest'
import { Backend } from './backend'
import { foundDemoCompany } from './demo/company'
import { Contacts } from './kinds'
import { Me } from './me'
import { pickerAnswers, pickerFeeds } from './pickers'

const backend = new Backend({ port: 0, host: '', clientDir: '', demoPassword: 'unused', mailFrom: '' })
const root = new Me(backend, 'demoUserdemo')
const seller = new Me(backend, 'demoUserseller')

/**
 * For "zz ilqar" there is one contact for each rank: "ilqar" begins with it, "zeyni" has it as a
 * later word, "inside" holds it within "Bzz". "secret" begins with it too, but belongs to a group
 * that the seller does not see.
 */
const people = [
  { _id: 'ilqar', contactname: 'Zz İlqar (Şəki)', phones: [{ type: 'work', number: '0125550001' }] },
  { _id: 'zeyni', contactname: 'Aytac Zz İlqarlı' },
  { _id: 'inside', contactname: 'Ab Bzz İlqar' },
  { _id: 'secret', contactname: 'Zz İlqar Gizli', groupId: 'managers' },
]

await foundDemoCompany(backend)
root.transaction(() =>
  root.insertMissing(
    Contacts,
    people.map(person => clean(ContactRecord, person)),
  ),
)

const found = (me: Me, typed: string) => pickerFeeds.contactNamesOnly(me, typed).contact_names

// Dotted and dotless i count as the same letter, ".*" is plain text and no pattern, and blanks
// alone suggest nothing.
test.each([
  ['zz ILQAR', ['ilqar', 'secret', 'zeyni', 'inside']],
  [' zz ılqar ', ['ilqar', 'secret', 'zeyni', 'inside']],
  ['(şəkİ)', ['ilqar']],
  ['.*', []],
  ['  ', []],
])('"%s" suggests names that begin with it, then words, then the rest', (typed, ids) =>
  expect(found(root, typed).map(({ _id }) => _id)).toEqual(ids),
)

test('suggestions hide what the group may not see', () => {
  expect(found(seller, 'zz ilqar').map(({ _id }) => _id)).toEqual(['ilqar', 'zeyni', 'inside'])
  expect(found(root, '(şəki)')[0]?.phones).toHaveLength(1)
  expect(found(seller, '(şəki)')[0]).not.toHaveProperty('phones')
})

const isNameOf = pickerAnswers.checkContactIdandName as (me: Me, id: string, text: string) => boolean

// Case and outer blanks are forgiven, a mere beginning is not. The seller hears the same about a
// hidden contact as about an unknown id.
test.each([
  ['ilqar', ' zz ilqar (şəki)', true],
  ['ilqar', 'Zz İlqar', false],
  ['ilqar', '', false],
  ['secret', 'Zz İlqar Gizli', false],
  ['nobody', 'Zz İlqar', false],
])('%s is called "%s": %s', (id, text, answer) => expect(isNameOf(seller, id, text)).toBe(answer))
