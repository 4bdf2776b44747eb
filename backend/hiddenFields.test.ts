/*
 * Checks that values somebody may not see do not show in the answers he gets, not even through
 * sorting, searching or counting. The main test takes the manager's rights to fields, asks many
 * questions, swaps the hidden values between records and asks again: the answers must be the same.
 * The others check that fields have a right that grants them and that a newcomer reads no phone
 * numbers. All work on one demo back-end, where the changes of earlier tests stay.
 */
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { encode } from 'live/wire'
import { access_fields } from 'model/accounts/accessFields'
import { canSee, modules } from 'model/accounts/rights'
import { phoneKey } from 'model/platform/phones'
import { searchOf } from 'model/record/criteria'
import { SortOrder } from 'model/record/lists'
import { columnsOf, kindNames, type RecordKind, recordKinds } from 'model/record/recordKinds'
import type { SearchType } from 'model/search/searchMethods'
import { openFirst } from 'model/staged/rows'
import { expect, test } from 'vitest'
import type { z } from 'zod'
import { Contacts } from './contacts/kinds'
import { demoTenant } from './demo/people'
import { type Kind, UserGroups } from './platform/kinds'
import { recordTables } from './platform/recordTables'
import { Projects } from './projects/kinds'
import { everyQuestion, everySearch, openDemo, type Question } from './testing'

const { backend, callAs, addKnown, sessionOf } = await openDemo()
const { store, live } = backend
const manager = sessionOf('manager')
const known = 'oneOfEachKind'
addKnown(known)
// Money is seen with its project, so what hides that decides more than a field.
store.database.transaction(() => {
  const projects = store.table(Projects, demoTenant)
  for (const project of projects.find()) store.database.put(projects, { ...project, groupId: 'none' })
})

/** A product is found by it too. */
const barcode = '2000140000017'
/** The search page asks for these, each with keys of its own. */
const searchPage: Partial<Record<RecordKind, SearchType>> = {
  contact: 'contact',
  company: 'companies',
  deal: 'leads',
  product: 'product',
}

test.each(kindNames)('whatever a %s holds that somebody may not see, he gets the same', kind => {
  const table = store.table<Document>(recordTables[kind] as unknown as Kind<Document>, demoTenant)
  expect(table.get(known), 'Give the demo company such a record.').toBeDefined()
  // The known record goes first, so that the cut to thirty below never removes it.
  const records = [
    table.get(known)!,
    ...table
      .find()
      .filter(({ _id }) => _id !== known)
      .reverse(),
  ]
  store.database.transaction(() => {
    // `splice(30)` shortens `records` to thirty at most and returns the rest, which leave the
    // table. What remains in the table is then exactly what gets swapped below.
    for (const { _id } of records.splice(30)) store.database.remove(table, _id)
  })
  // An order by a hidden field would give away how its values compare, so every sortable column is
  // tried.
  const sorts = [...columnsOf(kind).flatMap(({ sortBy }) => sortBy ?? []), openFirst].map(name => ({ [name]: 1 }))
  const searches = everySearch(kind, records[3]!)
  // Tells `everyQuestion` what to try for these two schemas. The searches begin with one empty
  // search for each sort, so by position each sort meets a search that leaves nothing out.
  const given = new Map<z.core.$ZodType, unknown[]>([
    [searchOf(kind), [...sorts.map(() => ({})), ...searches]],
    [SortOrder, sorts],
  ])
  const type = searchPage[kind]
  const asked: Question[] = [
    ...everyQuestion(known, given),
    ...['a', 'seller', barcode].flatMap(text => everyQuestion(text)),
    ...searches.map((search): Question => ['listTotal', kind, search]),
    ...(type ? searches.map((search): Question => ['searchMainDatas', search, type, 50, 50, 50, 50]) : []),
  ]
  // Each answer carries its question and arguments, so a failed comparison shows which question
  // gave something away.
  const answers = () => asked.map(([name, ...args]) => `${name} ${encode(args)}: ${answerTo(name, args)}`)

  // Has to come before the first answers, because it takes the rights away. Both rounds are then
  // asked with the same rights, and only the hidden values differ.
  const hidden = hideFields(kind).filter(field => records.some(record => field in record))
  const before = answers()
  store.database.transaction(() => {
    for (const [index, record] of records.entries()) {
      // Each record gets the hidden values of the next one, and the last those of the first: with
      // thirty records, index 29 takes them from index 0. A field that the neighbour lacks becomes
      // undefined.
      const other = records[(index + 1) % records.length] as unknown as Record<string, unknown>
      store.database.put(table, { ...record, ...Object.fromEntries(hidden.map(field => [field, other[field]])) })
    }
  })
  expect(answers()).toEqual(before)
})

/** What records have besides that is for nobody to see or to change; rights to tasks name no fields. */
const ruledOtherwise: Partial<Record<RecordKind, string>> = {
  company: 'phoneKeys',
  contact: 'birthdayString phoneKeys',
  deal: 'index project_id project_name webform',
  expense: 'author',
  income: 'author company contact type',
  product: 'userId',
  project: 'contactSource endDate index started',
  report: 'advances author',
}

test.each(kindNames.filter(kind => 'fields' in recordKinds[kind].rights))('each field of a %s has its right', kind => {
  const { module } = recordKinds[kind]
  // Somebody who is not root but has all rights there are: a field that even he cannot see has no
  // right that would show it.
  const all = { isRoot: false, access: access_fields }
  const table = store.table<Document>(recordTables[kind] as unknown as Kind<Document>, demoTenant)
  // The fields come from the records in the demo company, so a new field is checked as soon as one
  // of them holds it.
  const fields = new Set(table.find().flatMap(record => Object.keys(record)))
  fields.delete('_id')
  // The names are sorted and joined with spaces, so those in `ruledOtherwise` have to be in
  // alphabetical order.
  expect(
    [...fields]
      .filter(field => !canSee(all, module, field))
      .sort()
      .join(' '),
    'Everybody sees these, and root alone changes them. Name them in the rights of the kind, or here.',
  ).toBe(ruledOtherwise[kind] ?? '')
})

test('whoever may see no customers reads none of their numbers, also not in the id of an SMS', async () => {
  const customers = store.table(Contacts, demoTenant).find()
  const ids = customers.map(({ _id }) => _id)
  // Without a message to all customers there would be no SMS that could carry their numbers.
  await callAs('demo', 'sendSmsBulk', { _id: 'toAll', text: 'Salam' }, { kind: 'contact', ids, removed: [], typed: [] })
  const newcomer = sessionOf('newcomer')
  const asked = ids.flatMap(id => everyQuestion(id))
  const answers = asked.map(([name, ...args]) => answerTo(name, args, newcomer)).join()
  // Proves that the newcomer does get to read the SMS; otherwise finding no numbers would say
  // nothing.
  expect(answers).toContain('toAll')
  const numbers = new Set(customers.flatMap(({ phoneKeys = [] }) => phoneKeys))
  // Takes what starts and ends with a digit and has at least eight characters, also with spaces,
  // brackets or hyphens between. `phoneKey` then makes each comparable with the customers'
  // `phoneKeys`.
  const read = answers.match(/\d[\d ()-]{6,}\d/g) ?? []
  expect(read.filter(number => numbers.has(phoneKey(number)))).toEqual([])
})

/** In any case pickers tell whether a contact may still be taken, and calls whether a customer has the number. */
function answerTo(name: string, args: unknown[], session = manager): string {
  try {
    return encode(live.host.publish(session, name, args)).replace(/"connected":\w+|,"isKnown":true/g, '')
  } catch (refusal) {
    // A refusal is an answer like others, since a different reason after the swap would tell
    // something too. Other errors fail the test.
    if (refusal instanceof CallError) return String(refusal.error)
    throw refusal
  }
}

/** These decide who sees a record, and which one is the newest. */
const neededByAll = ['groupId', 'responsibleUser', 'followers', 'createdAt']

/** Takes all rights to fields from the manager's group, and gives back what the records call them. */
function hideFields(kind: RecordKind): string[] {
  const groups = store.table(UserGroups, demoTenant)
  // Works on a copy, because the rights are set to 0 in place and the stored group should change
  // only through `put`.
  const group = structuredClone(groups.get('managers')!)
  const { fields = {} } = group.access.find(({ type }) => type === modules[recordKinds[kind].module])!
  const hidden = Object.keys(fields).filter(field => !neededByAll.includes(field))
  for (const field of hidden) fields[field] = 0
  store.database.transaction(() => store.database.put(groups, group))
  // The last three are added for every kind; the caller drops those that none of its records has.
  return [...hidden, 'phoneKeys', 'birthdayString', 'customFields']
}
