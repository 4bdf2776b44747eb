/*
 * Takes single rights from the managers' group and single custom fields from the settings, and
 * checks that no search then finds a record that it did not find before. The first results are
 * gathered with everything in place; then `losses` stores one loss at a time and pauses while all
 * searches run again. A condition that is dropped with its field, instead of finding nobody, would
 * show up as a wider result.
 */
import { demoTenant } from 'backend/demo/people'
import { type Kind, UserGroups } from 'backend/platform/kinds'
import { recordTables } from 'backend/platform/recordTables'
import { everySearch, openDemo } from 'backend/testing'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { expect, test } from 'vitest'
import { CustomFieldsOf } from './kinds'
import { readSearch, searchTest } from './search'

const { backend, personOf } = await openDemo()
const { store } = backend
const groups = store.table(UserGroups, demoTenant)
const ownFields = store.table(CustomFieldsOf, demoTenant)

const recordsOf = (kind: RecordKind) =>
  store.table<Document>(recordTables[kind] as unknown as Kind<Document>, demoTenant).find()

/** A search that is refused finds nobody. */
function found(kind: RecordKind, search: object): string[] {
  try {
    const me = personOf('manager').needs(recordKinds[kind].module, 'show')
    // No test means that every record fits, so a search that loses its only condition finds all of
    // them and is noticed.
    const fits = searchTest(me, kind, readSearch(kind, search)) ?? (() => true)
    return recordsOf(kind).flatMap(record => (fits(record) ? record._id : []))
  } catch (refusal) {
    if (refusal instanceof CallError) return []
    // Other errors must not pass for a search that finds nobody.
    throw refusal
  }
}

/** One record that says all that any of them says. */
function fullOf(kind: RecordKind): Document {
  const says = (value: unknown) => value && value !== 'none' && !['[]', '{}'].includes(JSON.stringify(value))
  const said = recordsOf(kind).flatMap(record => Object.entries(record).filter(([, value]) => says(value)))
  // Where several records have the same field, the value of the last one stays.
  return Object.fromEntries(said) as unknown as Document
}

/** Everything that somebody can lose while he has a list open, taken away and given back. */
function* losses(): Generator<string> {
  const change = <Doc extends Document>(table: Parameters<typeof store.database.put<Doc>>[0], document: Doc) =>
    store.database.transaction(() => store.database.put(table, document))
  const group = groups.get('managers')!
  for (const [index, { type, fields = {} }] of group.access.entries())
    for (const name of ['show', ...Object.keys(fields)]) {
      // Each loss starts from a copy of the whole group, so one right is missing at a time and
      // `group` can be put back at the end.
      const changed = structuredClone(group)
      const { actions, fields = {} } = changed.access[index]!
      Object.assign(name === 'show' ? actions : fields, { [name]: 0 })
      change(groups, changed)
      yield `${type} ${name}`
    }
  change(groups, group)
  for (const document of ownFields.find())
    for (const field of document.settings) {
      change(ownFields, { ...document, settings: document.settings.filter(other => other !== field) })
      yield field.name
      // Put back before the next document, or its losses would add up with this one.
      change(ownFields, document)
    }
}

test('whatever right or field somebody loses, no search finds more than before', () => {
  const searches = (Object.keys(recordKinds) as RecordKind[]).flatMap(kind =>
    everySearch(kind, fullOf(kind)).map(search => ({ kind, search, before: new Set(found(kind, search)) })),
  )
  // Searches that find nobody from the start could hardly show a loss, so enough of them must find
  // something.
  expect(searches.filter(({ before }) => before.size > 0).length).toBeGreaterThan(300)
  const wider: string[] = []
  for (const loss of losses())
    for (const { kind, search, before } of searches)
      if (found(kind, search).some(id => !before.has(id))) wider.push(`${loss}: ${kind} ${JSON.stringify(search)}`)
  expect(wider).toEqual([])
})
