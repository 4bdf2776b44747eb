/*
 * Sets up what the measures share: a fresh temporary folder, the environment and settings that
 * point into it, and helpers that fill a store with many contacts or notes. The folder is made as
 * soon as this module loads, so all measures of one run write below the same one.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Notes } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import type { Backend } from 'backend/platform/backend'
import { settingsFrom } from 'backend/platform/settings'
import { NoteRecord } from 'model/activity/notes'
import { clean } from 'model/platform/schema'
import { password } from './signIn'

/** Everything that is written goes here. */
export const folder = mkdtempSync(join(tmpdir(), 'tolvan-bench-'))
/**
 * These values come last and win over those of the shell. With port 0 the system picks a free one.
 */
export const env = { ...process.env, PORT: '0', DATA_DIR: join(folder, 'data'), CLIENT_DIR: join(folder, 'client') }
export const settings = { ...settingsFrom(env), demoPassword: password }

/** The demo company's contacts many times over, each with a name of its own. */
export function addContacts({ store }: Backend, count: number) {
  const table = store.table(Contacts, demoTenant)
  const contacts = table.find()
  store.database.transaction(() => {
    // Counting starts after the contacts already there, so count is the total, not the number
    // added.
    for (let index = contacts.length; index < count; index++) {
      const contact = contacts[index % contacts.length]!
      // First name and surname come from different contacts: of 10, index 23 takes the first name
      // of contact 3 and the surname of contact 1 (161 % 10).
      const [surname] = contacts[(index * 7) % contacts.length]!.contactname.split(' ').slice(-1)
      store.database.put(table, {
        ...contact,
        _id: `benchContact${index}`,
        contactname: `${contact.contactname.split(' ')[0]} ${surname} ${index}`,
        createdAt: new Date(contact.createdAt.getTime() - index * 1000),
      })
    }
  })
}

export function addNotes({ store }: Backend, contact_id: string, count: number) {
  store.database.transaction(() => {
    for (let index = 0; index < count; index++) {
      const note = clean(NoteRecord, { contact_id, text: `Note ${index}`, user_id: 'demoUserseller' })
      store.database.put(store.table(Notes, demoTenant), note)
    }
  })
}
