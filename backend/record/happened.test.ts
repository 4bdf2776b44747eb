import { demoTenant } from 'backend/demo/people'
import { Contacts, Journal, Notifications } from 'backend/platform/kinds'
import { openDemo } from 'backend/testing'
import { ContactRecord } from 'model/contacts/contacts'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { happened } from './happened'

const { backend, personOf } = await openDemo()
const { store } = backend
const [demo, seller, manager] = [personOf('demo'), personOf('seller'), personOf('manager')]

test('the journal and those whom a record concerns hear of a change, but not the one who made it', () => {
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
  expect(told[0]).toMatchObject({ lng_key: 'actions.contact.edit', object: 'Aysel', read: false })
})
