/*
 * Calls happened inside a transaction, as a change to records would, and then reads what it left
 * in the journal and the notifications. Both tests use one backend, so their lookups are narrowed
 * to the records they made themselves.
 */
import { Journal, Notifications } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { Users } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { happened } from './happened'

const { backend, personOf } = await openDemo()
const { store } = backend
const [demo, seller, manager] = [personOf('demo'), personOf('seller'), personOf('manager')]

test('the journal and those whom a record concerns hear of a change, but not the one who made it', () => {
  // The one who acts is among the followers on purpose, and the seller is responsible as well as a
  // follower: the first must hear nothing, the second only once.
  const followers = [seller.id, demo.id, manager.id]
  const record = clean(ContactRecord, { _id: 'aysel', contactname: 'Aysel', responsibleUser: seller.id, followers })
  store.database.transaction(() => {
    store.database.put(store.table(Contacts, demoTenant), record)
    happened(demo, { type: 'contact', action: 'edit', record })
  })
  expect(demo.entries(Journal).lookUp(record._id)).toMatchObject([
    { action_user: demo.id, action_object_name: 'Aysel' },
  ])
  const told = store.table(Notifications, demoTenant).lookUp('main_link', record._id)
  expect(told.map(({ userId }) => userId).sort()).toEqual([manager.id, seller.id].sort())
  expect(told[0]).toMatchObject({
    lng_key: 'actions.contact.edit',
    object: 'Aysel',
    read: false,
    type: 'contact',
    action: 'edit',
    kind: 'contact',
    main_link: 'aysel',
  })
})

test('of several that go at once, each person hears of those that he follows and may see, in one notification', () => {
  const follows = (_id: string, ...people: string[]) =>
    clean(ContactRecord, { _id, contactname: _id, followers: people, groupId: 'managers' })
  demo.transaction(() => {
    const records = [follows('Kamran', seller.id, manager.id), follows('Leyla', manager.id)]
    const user = store.table(Users, '').get('demoUsermurad')!
    // Following the one who acts is a second way to be told, apart from following a record.
    store.database.put(store.table(Users, ''), { ...user, following: [demo.id] })
    happened(demo, { type: 'contact', action: 'bulk_del', records })
  })
  // The manager and the seller already have a notification about Aysel from the test above, so
  // only these two names are looked at.
  const told = (userId: string) =>
    store
      .table(Notifications, demoTenant)
      .lookUp('userId', userId)
      .filter(({ object = '' }) => /Kamran|Leyla/.test(object))
      .map(({ lng_key, object }) => [lng_key, object])
  expect(told(manager.id)).toEqual([['actions.contact.bulk_del', 'Kamran, Leyla']])
  // Only one of the two contacts concerns the seller, so the text is that of a single deletion and
  // Leyla's name is not given away.
  expect(told(seller.id)).toEqual([['actions.contact.del', 'Kamran']])
  // He follows the person that acted, but sees none of the contacts.
  expect(told('demoUsermurad')).toEqual([])
})
