/*
 * Checks what the journal and the notifications tell different people about the same events.
 * Events are made either by calling a method as somebody or by handing them to happened directly,
 * and are then read back through the feeds, so differences between readers come from their rights.
 * All tests share one backend: before each, the journal is emptied and two contacts are put back,
 * while other changes stay.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { demoTenant } from 'backend/demo/people'
import { happened } from 'backend/record/happened'
import { FailReasons } from 'backend/record/kinds'
import { Pipelines } from 'backend/staged/kinds'
import { openDemo } from 'backend/testing'
import type { JournalEntry } from 'model/activity/journal'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { ExpenseRecord } from 'model/finance/finance'
import { clean } from 'model/platform/schema'
import { TaskRecord } from 'model/tasks/tasks'
import { beforeEach, expect, test } from 'vitest'
import { Journal } from './kinds'

const { backend, personOf, callAs, publishTo, refuse } = await openDemo()
const { store } = backend
const [demo, manager, _seller] = [personOf('demo'), personOf('manager'), personOf('seller')]
const journal = demo.entries(Journal)

type Line = Partial<Record<'action_object_name' | 'action_object' | 'main_object' | 'place', string>> & {
  object_type: string
  action: string
}
/**
 * The feed takes its filters in another order than this helper: limit, user, days, record. 'none'
 * and an empty range of days leave a filter out. Entries come newest first.
 */
const lines = (username: string, record = 'none', user = 'none', days = '') =>
  (publishTo(username, 'journal', 100, user, days, record) as unknown as { journal: Line[] }).journal
const told = (username: string) => lines(username).map(({ object_type, action }) => `${object_type} ${action}`)

/**
 * With the group 'managers' a contact is hidden from the seller, while demo and the manager still
 * see it.
 */
const contact = (_id: string, groupId = 'none') => clean(ContactRecord, { _id, contactname: _id, groupId })

beforeEach(() =>
  store.database.transaction(() => {
    for (const { _id } of journal.newest({}, 0, 10_000)) store.database.remove(journal, _id)
    // Put straight into the store, so that the preparation itself leaves no entry in the journal.
    for (const record of [contact('open'), contact('theirs', 'managers')])
      store.database.put(store.table(Contacts, demoTenant), record)
  }),
)

test('what was hidden before it was deleted stays hidden, also in what was told of it earlier', () => {
  demo.transaction(() => happened(demo, { type: 'contact', action: 'edit', record: contact('open') }))
  callAs('demo', 'addNoteContact', { _id: 'early', contact_id: 'open', text: 'Salam' })
  expect(told('seller')).toHaveLength(2)
  // Moved behind the journal's back: the manager's three entries below are the edit, the note and
  // the removal.
  demo.transaction(() => store.database.put(store.table(Contacts, demoTenant), contact('open', 'managers')))
  callAs('demo', 'removeContact', 'open')
  // The seller could read two of these a moment ago. The group that the contact had last also
  // decides about entries written before.
  expect(told('seller')).toEqual([])
  expect(told('manager')).toHaveLength(3)
})

test('people read of what they may see, also when it is gone', () => {
  const record = contact('theirs', 'managers')
  manager.transaction(() => {
    happened(manager, { type: 'contact', action: 'edit', record })
    // This contact is not in the store, as if it had been deleted since, so its group can only
    // come from what was handed over here.
    happened(manager, { type: 'contact', action: 'add', record: contact('wasTheirs', 'managers') })
    happened(manager, {
      type: 'contact',
      action: 'bulk_del',
      records: [contact('gone'), contact('hidden', 'managers')],
    })
    happened(manager, { type: 'expense', action: 'add', record: clean(ExpenseRecord, expense) })
    // The task itself is in no group; the seller misses it because it belongs to a contact that he
    // may not see.
    happened(manager, { type: 'task', action: 'add', record: clean(TaskRecord, { ...task, contact_id: 'theirs' }) })
    happened(manager, { type: 'sms', action: 'send', action_data_phones: ['0501112233'] })
  })
  expect(told('demo')).toHaveLength(6)
  expect(told('seller')).toEqual(['sms send', 'contact bulk_del'])
  // One entry covers a visible and a hidden contact. It is shown, but with the visible name alone,
  // since toMatchObject also compares the length of a list.
  expect(lines('seller')[1]).toMatchObject({ action_object_names: [{ contactname: 'gone' }] })
  expect(lines('manager')[0]).toHaveProperty('action_data_phones', ['0501112233'])
  refuse('managers', 'companies', 'phones')
  // The entry stays readable; only the numbers are withheld.
  for (const who of ['seller', 'manager'])
    expect(lines(who)[0]).not.toHaveProperty('action_data_phones', ['0501112233'])
  // The count for the pages has to follow the same rights as the list, or it would give away that
  // there are six entries.
  expect(callAs('seller', 'journalPaginatCount', 'none', '', 'none')).toBe(2)

  // A kind of record that a later version has.
  const unknown = { _id: 'later', object_type: 'ship', action: 'add', createdAt: new Date() } as unknown as JournalEntry
  // An unknown kind must neither break the feed nor show up in it.
  store.database.transaction(() => store.database.put(journal, unknown))
  expect(told('seller')).toHaveLength(2)

  refuse('sellers', 'journal', 'show')
  expect(() => lines('seller')).toThrow()
})
const expense = { _id: 'taxi', name: 'Taksi', amount: 5, date: new Date(), category: 'travel', currency: 'AZN' }
const task = { mission: 'Zəng', deadline: new Date(), responsibleUser: manager.id }

test('of fields that somebody may not see he reads and is told only that the record was edited', async () => {
  // An open deal without a group, so that only the rights to its fields can hide anything from the
  // manager.
  const { _id, line } = demo.find(Deals, { status: null, pipe: 'sales', groupId: 'none' })[0]!
  const read = () => [lines('manager')[0], newestFor('manager')]
  const newestFor = (who: string) => publishTo(who, 'allNotify', 1).notify![0]
  // Without the present stage and archived ones, so that each move below really changes something.
  const stages = demo.get(Pipelines, 'sales')!.lines.filter(({ _id, archive }) => _id !== line && !archive)
  // Whoever follows the deal is notified of it, which gives the manager a notification to compare
  // with the journal.
  callAs('manager', 'followThisLead', _id)
  callAs('demo', 'editPipelineWithClick', _id, stages[0]!._id)
  const moved = { new_line: stages[0]!.name }
  // Before the right is taken away, both places tell of the move, so the later checks cannot pass
  // for another reason.
  expect(read()).toMatchObject([{ action: 'change_stage', ...moved }, { lng_key: 'actions.lead.change_stage' }])
  refuse('managers', 'deals', 'line', 'status')
  // A stage other than the first, whose name the manager was allowed to read.
  callAs('demo', 'editPipelineWithClick', _id, stages[1]!._id)
  for (const what of ['moved', 'failed']) {
    if (what === 'failed') await callAs('demo', 'changeLeadStatusFailed', _id, demo.find(FailReasons)[0]!._id, '')
    expect(read(), what).toMatchObject([{ action: 'edit' }, { lng_key: 'actions.lead.edit' }])
    // Searches the whole answer, since a name left in any field would reach the browser even if no
    // page showed it.
    expect(JSON.stringify(read()), what).not.toContain(stages[1]!.name)
  }
})

test('one entry for each thing that somebody did, and none where nothing changed', () => {
  const add = (name: string) =>
    callAs(
      'demo',
      'addContact',
      clean(ContactRecord, { _id: 'aysel', contactname: name, contactCategory: 'client', contactSource: 'website' }),
    )
  add('Aysel')
  add('Aysel')
  callAs('demo', 'editContactName', 'aysel', 'Aysel')
  callAs('demo', 'editContactName', 'aysel', 'Aysel Quliyeva')
  callAs('demo', 'followThisContact', 'aysel')
  callAs('demo', 'followThisContact', 'aysel')
  callAs('demo', 'addNoteContact', { _id: 'note', contact_id: 'aysel', text: 'Salam' })
  // Seven calls leave four entries: the second add, the edit to the same name and the second
  // follow change nothing.
  expect(told('demo').reverse()).toEqual(['contact add', 'contact edit', 'contact subscribe', 'note add'])
  // The note counts as well, being about this contact.
  expect(lines('demo', 'aysel')).toHaveLength(4)

  callAs('demo', 'removeContacts', ['aysel', 'open', 'theirs'])
  expect(lines('demo')[0]).toMatchObject({
    action: 'bulk_del',
    action_object_names: [{ contactname: 'Aysel Quliyeva' }, { contactname: 'open' }, { contactname: 'theirs' }],
  })
  // Nothing leads to what is gone.
  const linked = ({ place, main_object, action_object }: Line) => (place ? main_object : action_object)
  expect(lines('demo').filter(linked)).toEqual([])
})

test('the feed of a person or a time has nothing else', () => {
  const company = clean(CompanyRecord, { _id: 'firm', companyname: 'Firma' })
  demo.transaction(() => store.database.put(store.table(ClientCompanies, demoTenant), company))
  for (const me of [demo, manager])
    me.transaction(() => happened(me, { type: 'company', action: 'edit', record: company }))
  demo.transaction(() => happened(demo, { type: 'user', action: 'edit', record: { _id: manager.id }, name: 'Kənan' }))
  // The filter goes by who did something, so demo's edit of the manager's own user record is left
  // out.
  expect(lines('demo', 'none', manager.id)).toMatchObject([{ object_type: 'company' }])
  expect(lines('demo', 'none', 'none', '01.01.2020 - 31.12.2020')).toEqual([])
  const ofName = publishTo('demo', 'journal', 9, 'none', '', 'none', 'manager') as unknown as { journal: Line[] }
  // Demo may read three entries here, and the name leaves one of them.
  expect(ofName.journal).toHaveLength(1)
})
