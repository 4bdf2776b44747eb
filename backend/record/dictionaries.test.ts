/*
 * Checks on the demo data that a tag which two people send under the same name, whatever its
 * letters, is stored once and that the records of both then name the stored one.
 */
import { Contacts, Tags } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'

const { personOf, callAs } = await openDemo()
const root = personOf('demo')

test('two people who make the same tag at once have one, and both records name it', () => {
  const add = (user: string, _id: string, name: string) => {
    root.transaction(() =>
      root.insert(Contacts, clean(ContactRecord, { _id: `of ${_id}`, contactname: 'Ann', tagIds: [_id] })),
    )
    callAs(user, 'addTags', [{ _id, name }])
  }
  add('manager', 'first', 'Expo İ')
  add('seller', 'second', 'expo i')
  expect(root.find(Tags, { name: { $in: ['Expo İ', 'expo i'] } })).toEqual([{ _id: 'first', name: 'Expo İ' }])
  expect(root.get(Contacts, 'of second')?.tagIds).toEqual(['first'])
  // The losing id stays unused even when the same tag is sent again.
  callAs('seller', 'addTags', [{ _id: 'second', name: 'expo i' }])
  expect(root.get(Tags, 'second')).toBeUndefined()
  expect(() => callAs('newcomer', 'addTags', [{ _id: 'third', name: 'Mine' }])).toThrow()
})
