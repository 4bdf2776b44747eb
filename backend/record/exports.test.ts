/*
 * Asks for exports as people with different rights and compares the rows, the column names and the
 * journal with what they may see. `exportAs` lays each request over `everything`, which names all
 * fields of contacts, so a test gives only what matters to it. The store is shared, and the last
 * test takes fields away from the managers; a test added after it would find them gone.
 */
import { Journal } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { demoTenant } from 'backend/demo/people'
import { openDemo } from 'backend/testing'
import { contactFieldKeys } from 'model/contacts/kind'
import type { ExportResult } from 'model/record/exports'
import { expect, test } from 'vitest'

const { backend, callAs, refuse } = await openDemo()

const everything = {
  fieldM: contactFieldKeys.map(({ field }) => field),
  customFields: [],
  limit: 500,
  sort: { contactname: 1 },
}
const exportAs = (user: string, request = {}) =>
  callAs(user, 'prepareExportData', { ...everything, ...request }) as ExportResult

test('a file says what records say on the screen, in the language of the person', () => {
  const { store } = backend
  const contacts = store.table(Contacts, demoTenant)
  // The birthday is given as 20:00 UTC on the 13th, yet the file has to say the 14th: the day is
  // that of the local time, four hours or more ahead.
  const changes = {
    birthday: new Date('1991-03-13T20:00:00Z'),
    gender: 'female',
    responsibleUser: 'demoUsermanager',
    tagIds: ['vip'],
  }
  store.database.transaction(() =>
    store.database.put(contacts, { ...contacts.get('demoContact1')!, ...changes } as never),
  )
  const { results, allFieldNames, dateFieldNames } = exportAs('manager', {
    search: { _id: { $in: ['demoContact1'] } },
  })
  expect(results).toHaveLength(1)
  expect(results[0]).toMatchObject({
    'Məsul şəxs': 'Kənan Rüstəmov',
    'Doğum tarixi': '1991-03-14',
    Cinsi: 'Qadın',
    Teqlər: ['VIP'],
    'Telefon nömrələri': contacts.get('demoContact1')!.phones.map(({ number }) => number),
  })
  // The order counts, too: the keys of a row stand as the columns do.
  expect(Object.keys(results[0]!)).toEqual(allFieldNames)
  // Only columns in which some row holds a date are named here.
  expect(dateFieldNames).toEqual(['Doğum tarixi', 'Əlavə edilib'])
})

test('ticked rows leave, whatever range was chosen before', () => {
  // A limit of 1000 alone gives an empty range, as the next test shows. Ticked rows are found
  // nevertheless, because the range does not apply to them.
  const search = { _id: { $in: ['demoContact1', 'demoContact2'] } }
  expect(exportAs('demo', { limit: 1000, search }).results).toHaveLength(2)
  const [told] = backend.store.entries(Journal, demoTenant).newest({}, 0, 1)
  expect(told).toMatchObject({ object_type: 'contact', action: 'export', count: 2 })
})

test('the search and the range decide which records; a field that the group may not see stays out', () => {
  const { results, allFieldNames } = exportAs('seller', { searchQuery: { contactname: 'ay' } })
  expect(results.length).toBeGreaterThan(5)
  // Lower case follows Azerbaijani rules, in which `İ` becomes `i` and `I` becomes `ı`.
  for (const row of results) expect(String(row['Ad və soyad']).toLocaleLowerCase('az')).toContain('ay')
  expect(allFieldNames).not.toContain('Telefon nömrələri')
  // A range past the end of the list is empty and no error.
  expect(exportAs('demo', { limit: 1000 }).results).toEqual([])
  expect(() => exportAs('newcomer')).toThrow()
})

test('whoever may no longer search by a field reaches nobody whom he did not mean', async () => {
  const search = { gender: 'female' }
  const texted = { kind: 'contact', search, range: 1 }
  // Functions, not promises, because each deed is done twice: before and after the field is
  // refused. `async` turns an error that is thrown at once into a rejection.
  const deeds = [
    async () => exportAs('manager', { searchQuery: search }),
    async () => callAs('manager', 'smsCost', 'Salam', texted),
  ]
  for (const deed of deeds) await expect(deed()).resolves.toBeDefined()
  refuse('managers', 'contacts', 'gender')
  // Dropping the forbidden filter silently would widen the search to everybody, and the messages
  // would go to people who were not meant. So the whole call has to fail.
  for (const deed of deeds) await expect(deed()).rejects.toThrow('search.filterOutdated')
  // As the form sends it, with all that was left empty.
  const byName = { contactname: 'a', gender: 'none', phones: '', tagIds: [] }
  // `none`, an empty text and an empty list do not count as filters, so the refused `gender` does
  // no harm here.
  expect(exportAs('manager', { searchQuery: byName }).results).not.toEqual([])
  refuse('managers', 'deals', 'lead_perc')
  // From 0 to 100 leaves nobody out, so it does not count as a search by the refused field either.
  const anyChance = { lead_perc_start: 0, lead_perc_end: 100 }
  expect(callAs('manager', 'smsCost', 'Salam', { kind: 'deal', search: anyChance, range: 1 })).toBeDefined()
})
