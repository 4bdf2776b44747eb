/*
 * Checks the calls for user groups and own fields against one demo company. The tests share that
 * backend and run in order, so each one finds what the earlier ones left: the last test deletes
 * the sellers group that the first ones work on. Calls go through callAs under a person's name,
 * while most results are read straight from the store, past the rights of any person.
 */
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { UserGroups, Users } from 'backend/platform/kinds'
import { CustomFieldsOf } from 'backend/record/kinds'
import { openDemo } from 'backend/testing'
import { customFieldRight } from 'model/accounts/rights'
import type { CustomFieldSettings } from 'model/record/customFields'
import { customFieldLines, offeredOptions } from 'model/record/customFieldValues'
import { accessRows, changedAccess, withChanges } from 'model/salesSettings/accessRows'
import { expect, test } from 'vitest'

const { backend, callAs, publishTo } = await openDemo()
const { store } = backend
const groups = store.table(UserGroups, demoTenant)
/**
 * Read once, before the test further down adds a field of its own, so the access rows built from
 * it do not know that field.
 */
const ownFields = store.table(CustomFieldsOf, demoTenant).find()
/**
 * Relies on the first access row being the one for contacts.
 */
const contactFlags = (id: string) => groups.get(id)!.access[0]!.fields!

test('two people who change different rights of a group both have their way', () => {
  // What both people had on their screens: the two changes below are worked out from this same
  // state, before either is saved.
  const seen = accessRows(ownFields, groups.get('sellers')!.access)
  // Only the difference from the seen rows is sent. Were whole rows sent, the second call would
  // carry emails as still allowed and undo the first.
  const untick = (field: string) =>
    changedAccess(seen, withChanges(seen, [{ ...seen[0]!, actions: {}, fields: { [field]: 0 } }]))
  callAs('demo', 'editUserGroup', 'sellers', 'Satış', untick('emails'))
  callAs('demo', 'editUserGroup', 'sellers', 'Satış', untick('birthday'))
  expect(contactFlags('sellers')).toMatchObject({ emails: 0, birthday: 0, gender: 1 })
})

test('a group that sees nothing for a while may do afterwards what it could before', () => {
  const deals = () => groups.get('sellers')!.access.find(({ type }) => type === 'leads')!
  const before = deals()
  expect(before.actions).toMatchObject({ show: 1, edit: 1 })
  // Only show is sent, off and then on again. The right to edit is never mentioned, and yet has to
  // be there at the end.
  for (const show of [0, 1] as const)
    callAs('demo', 'editUserGroup', 'sellers', 'Satış', [{ ...before, actions: { show }, fields: {} }])
  expect(deals()).toEqual(before)
})

test('a name may stand once, in whatever letters', () => {
  const access = accessRows(ownFields)
  expect(callAs('demo', 'existGroupName', ' SATIŞ ')).toBe(true)
  // The third argument leaves out the group with that id, so a group does not clash with its own
  // name.
  expect(callAs('demo', 'existGroupName', 'satış', 'sellers')).toBe(false)
  expect(() => callAs('demo', 'addNewGroup', 'satış', access, 'second')).toThrow()
  // The next line succeeds with the same arguments under another person, so it is the person that
  // is refused here and not the data.
  expect(() => callAs('manager', 'addNewGroup', 'Anbar', access, 'stock')).toThrow()
  callAs('demo', 'addNewGroup', 'Anbar', access, 'stock')
  expect(groups.get('stock')?.name).toBe('Anbar')
})

test('an own field is seen by the groups that it was given to, and goes with all that was written into it', () => {
  const visibility = { group_data: [{ _id: 'managers', status: 1 }], groups_id: ['managers'] }
  const options = ['Telefon', 'Şəbəkə'].map(name => ({ _id: name, name }))
  const field = { _id: 'channel', type: 'select', name: 'Kanal', multi: false, selects: options }
  callAs('manager', 'addCustomField', 'contact', field, visibility)
  const seenBy = (username: string) => {
    // The publication answers with lists by name; the first document of the first list holds the
    // fields.
    const [settings] = Object.values(publishTo(username, 'fieldsSettingsData', 'contact'))[0] as CustomFieldSettings[]
    return settings!.settings.map(({ _id }) => _id)
  }
  expect(seenBy('manager')).toContain('channel')
  expect(seenBy('seller')).not.toContain('channel')

  const [contact] = store.table(Contacts, demoTenant).find()
  const value = { _id: 'channel', type: 'select', multi: false, selected: 'Telefon' }
  callAs('demo', 'editContactProfileOther', contact!._id, { customFields: { select: [value] } })
  const change = (options: object[], removed: string[] = []) => {
    callAs('manager', 'editCustomField', 'contact', 'channel', { name: 'Kanal', options, removed }, visibility)
    // The field was added last, so it is the last of the settings.
    return store.table(CustomFieldsOf, demoTenant).lookUp('type', 'contact')[0]!.settings.at(-1)!
  }
  const removed = change([{ _id: 'Sayt', name: 'Sayt' }], ['Telefon'])
  expect(offeredOptions(removed).map(({ name }) => name)).toEqual(['Şəbəkə', 'Sayt'])
  const { customFields } = store.table(Contacts, demoTenant).get(contact!._id)!
  // The removed option is no longer offered, but the contact that had chosen it still shows its
  // text.
  expect(customFieldLines([removed], customFields)).toMatchObject([{ text: 'Telefon' }])
  // It is the same one when somebody types it again.
  expect(offeredOptions(change([{ _id: 'again', name: 'telefon' }]))).toMatchObject([{ _id: 'Telefon' }, {}, {}])

  callAs('manager', 'delete_user_custom_field', 'channel', 'contact')
  // Searching the whole record as text finds the field's id wherever it may be left, not just
  // under customFields.
  expect(JSON.stringify(store.table(Contacts, demoTenant).get(contact!._id))).not.toContain('channel')
  expect(contactFlags('managers')).not.toHaveProperty(customFieldRight('channel'))
})

test('a deleted group leaves its people and records to another one', async () => {
  const [contact] = store.table(Contacts, demoTenant).find()
  // Puts a contact into the group directly, so that there is surely a record to hand over.
  store.database.transaction(() =>
    store.database.put(store.table(Contacts, demoTenant), { ...contact!, groupId: 'sellers' }),
  )
  // A group cannot be its own successor.
  await expect(callAs('demo', 'delete_user_group', 'sellers', 'sellers')).rejects.toThrow()
  await callAs('demo', 'delete_user_group', 'sellers', 'managers')
  expect(store.table(Users, '').get('demoUserseller')?.profile.groupId).toBe('managers')
  expect(store.table(Contacts, demoTenant).get(contact!._id)?.groupId).toBe('managers')
})
