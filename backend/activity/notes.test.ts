/*
 * Checks who reads, writes, changes and signs the notes of contacts, companies, deals and
 * projects, and what becomes of their files. All tests share one demo, which nothing here resets
 * between them. They act in it through calls made as a user and through direct inserts as the demo
 * person, which set the scene without the checks of the note methods.
 */
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Files } from 'backend/files/kinds'
import { type Kind, UserGroups } from 'backend/platform/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import { type Document, valueAt } from 'live/selector'
import { NoteRecord } from 'model/activity/notes'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { Notes } from './kinds'

const { personOf, callAs, publishTo } = await openDemo()
const root = personOf('demo')

/**
 * For each owner field: the table of its records, the publication of its notes, whose name with
 * Count added is also the counting method, and the list that the publication fills.
 */
const owners = {
  contact_id: [Contacts, 'thisContactNotes', 'this_contact_notes'],
  company_id: [ClientCompanies, 'thisCompanyNotes', 'this_company_notes'],
  lead_id: [Deals, 'thisLeadNotes', 'this_lead_notes'],
  project_id: [Projects, 'thisProjectNotes', 'this_project_notes'],
} as unknown as Record<string, [kind: Kind<Document>, publication: string, list: string]>

/**
 * Raised before use and shared by all tests, so the first id is new1 and none comes twice.
 */
let number = 0
const insert = <Doc extends Document>(kind: Kind<Doc>, fields: object) =>
  root.transaction(() => root.insert(kind, { _id: `new${++number}`, createdAt: new Date(), ...fields } as never))._id
/**
 * The file starts as temporary, as one that no note has taken yet.
 */
const newFile = (collection: string) =>
  insert(Files, { collection, name: 'a', size: 1, versions: {}, temp: true, company_id: root.tenantId })
/**
 * False stands both for a file that is still temporary and for one that is gone, since a missing
 * file has no temp at all.
 */
const areKept = (...ids: string[]) => ids.map(id => root.get(Files, id)?.temp === false)

test.each(Object.keys(owners))('%s: whoever sees the record reads its notes, the newest first', owner => {
  const [kind, publication, list] = owners[owner]!
  // The two records differ only in their group: the seller is expected to see the first and not
  // the second.
  const open = insert(kind, { groupId: 'none' })
  const closed = insert(kind, { groupId: 'another' })
  // The days are out of order on purpose. With a limit of 2, cutting before sorting would give 2
  // and 3 in some order of storage; only sorting by date first gives 3, then 2.
  for (const day of [2, 3, 1])
    insert(Notes, clean(NoteRecord, { [owner]: open, text: day, createdAt: new Date(2026, 0, day) }))
  callAs('demo', 'addNoteContact', { [owner]: closed, text: 'secret' })

  const notes = (user: string, id: string) =>
    publishTo(user, publication, id, 2)[list]!.map(note => valueAt(note, 'text'))
  expect(notes('seller', open)).toEqual(['3', '2'])
  // The count knows no limit: three notes, though the feed above showed two.
  expect(callAs('seller', `${publication}Count`, open)).toBe(3)
  expect(notes('demo', closed)).toEqual(['secret'])
  // The newcomer gets an empty list even for the record that the seller can read.
  expect([notes('seller', closed), notes('newcomer', open)]).toEqual([[], []])
  expect(() => callAs('seller', 'addNoteContact', { [owner]: closed, text: 'mine' })).toThrow()
})

test('a note that is sent again is one note, as it was corrected; it belongs to one record', () => {
  const contact_id = insert(Contacts, {})
  callAs('seller', 'addNoteContact', { _id: 'again', contact_id, text: 'First' })
  // Kept from the first sending, to show below that the second changed the note and did not
  // replace it.
  const { createdAt } = root.get(Notes, 'again')!
  callAs('seller', 'addNoteContact', { _id: 'again', contact_id, text: 'Second' })
  expect(root.get(Notes, 'again')).toMatchObject({ text: 'Second', createdAt, user_id: 'demoUserseller' })
  // Sending again works for the writer only. The same id from somebody else must fail and not
  // overwrite the note.
  expect(() => callAs('demo', 'addNoteContact', { _id: 'again', contact_id, text: 'Third' })).toThrow()
  const company_id = insert(ClientCompanies, {})
  expect(() => callAs('demo', 'addNoteContact', { contact_id, company_id, text: 'Two owners' })).toThrow()
  expect(() => callAs('demo', 'addNoteContact', { text: 'No owner' })).toThrow()
})

test('people change their own notes, and those of others only where they may edit the record', () => {
  const contact_id = insert(Contacts, {})
  callAs('demo', 'addNoteContact', { _id: 'boss', contact_id, text: 'By the boss' })
  callAs('seller', 'addNoteContact', { _id: 'own', contact_id, text: 'By the seller' })
  const group = root.wants(UserGroups, personOf('seller').user.profile.groupId!)
  // The test relies on contacts being the first entry in the group's access list.
  const [contacts, ...others] = group.access
  // Changes the one action and writes the other rights back as they were, because access is stored
  // as a whole.
  const mayEdit = (edit: 0 | 1) => {
    const access = [{ ...contacts!, actions: { ...contacts!.actions, edit } }, ...others]
    root.transaction(() => root.change(UserGroups, group._id, { access }))
  }

  // Without the right to edit, the boss's note is out of reach, but the seller's own is not.
  mayEdit(0)
  expect(() => callAs('seller', 'editNoteContact', { text: 'Hm' }, 'boss')).toThrow()
  expect(() => callAs('seller', 'deleteNoteContact', 'boss')).toThrow()
  expect(callAs('seller', 'editNoteContact', { text: 'Corrected' }, 'own')).toBe(true)
  mayEdit(1)
  expect(callAs('seller', 'deleteNoteContact', 'boss')).toBe(true)
})

test('nobody writes a note in the name of somebody else, nor leaves his words in that of a form', () => {
  const contact_id = insert(Contacts, {})
  callAs('seller', 'addNoteContact', { _id: 'signed', contact_id, text: 'Agreed', user_name: 'The boss' })
  // Inserted directly, because addNoteContact does not take over a user_name, as the note above
  // shows.
  const form = insert(Notes, clean(NoteRecord, { contact_id, text: 'Call me', user_name: 'Site form' }))
  callAs('demo', 'editNoteContact', { text: 'Do not call me' }, form)
  // The form's note now belongs to the person who edited it, and the name of the form is gone.
  const writers = ['signed', form].map(id => root.get(Notes, id)).map(note => [note?.user_id, note?.user_name])
  expect(writers).toEqual([
    ['demoUserseller', undefined],
    ['demoUserdemo', undefined],
  ])
})

test('files stay with their note and go with it', () => {
  const contact_id = insert(Contacts, {})
  const [picture, spare] = [newFile('notes_images'), newFile('notes_images')]
  const [file, later] = [newFile('notes_file'), newFile('notes_file')]
  callAs('demo', 'addNoteContact', { _id: 'filed', contact_id, text: 'a', images: [picture, spare], files: [file] })
  // Adding the note makes its three files permanent; the fourth was not mentioned and stays
  // temporary.
  expect(areKept(picture, spare, file, later)).toEqual([true, true, true, false])

  // This edit drops the spare picture and brings in the later file.
  callAs('demo', 'editNoteContact', { images: [picture], files: [file, later] }, 'filed')
  // A form that is closed gives up all that it showed, but the note has these.
  callAs('demo', 'removeThisFile', file)
  expect(areKept(picture, spare, file, later)).toEqual([true, false, true, true])
  // The file already belongs to the note 'filed', so a second note cannot have it.
  expect(() => callAs('demo', 'addNoteContact', { contact_id, text: 'Not its own', files: [file] })).toThrow()

  // A colleague who had it open before that adds a word.
  callAs('demo', 'editNoteContact', { text: 'a b', images: [picture], files: [file] }, 'filed', {
    images: [picture],
    files: [file],
  })
  // The colleague neither saw nor sent the later file, so leaving it out is not taken for removing
  // it.
  expect([root.get(Notes, 'filed')?.text, areKept(later)]).toEqual(['a b', [true]])

  // Removing the contact takes its notes along, and the notes take their files.
  callAs('demo', 'removeContact', contact_id)
  expect(root.get(Notes, 'filed')).toBeUndefined()
  expect([picture, file, later].map(id => root.get(Files, id))).toEqual([undefined, undefined, undefined])
})
