/*
 * Gives all records of a kind the same secret name and looks for it in the answers to many
 * questions asked as the manager. Then it takes his group's right to see that kind, after which no
 * answer may contain the name.
 */
import { CallError } from 'live/CallError'
import { changedAt, type Document } from 'live/selector'
import { encode } from 'live/wire'
import { kindNames, recordKinds } from 'model/record/recordKinds'
import { expect, test } from 'vitest'
import { demoTenant } from './demo/people'
import { type Kind, UserGroups } from './platform/kinds'
import { recordTables } from './platform/recordTables'
import { everyQuestion, openDemo } from './testing'

const { backend, addKnown, refuse, sessionOf } = await openDemo()
const { store, live } = backend
const known = 'oneOfEachKind'
addKnown(known)
const manager = sessionOf('manager')
const groups = store.table(UserGroups, demoTenant)
const managers = groups.get('managers')!

test.each(kindNames)('whoever may not see any %s reads the name of none, whatever names it', kind => {
  const { module, nameField } = recordKinds[kind]
  const table = store.table<Document>(recordTables[kind] as unknown as Kind<Document>, demoTenant)
  const secret = `Name of a ${kind}`
  store.database.transaction(() => {
    // Gives the group its rights back, which the run for the kind before took away.
    store.database.put(groups, managers)
    for (const record of table.find())
      store.database.put(
        table,
        changedAt(record, nameField, () => secret),
      )
  })
  const readIn = () =>
    everyQuestion(known).flatMap(([name, ...args]) => {
      try {
        return encode(live.host.publish(manager, name, args)).includes(secret) ? [name] : []
      } catch (refusal) {
        // A refused question shows no name, so it counts as one that does not give it away.
        if (refusal instanceof CallError) return []
        throw refusal
      }
    })
  // The name must be readable at first, or finding it nowhere after `refuse` would prove nothing.
  expect(readIn()).not.toEqual([])
  refuse('managers', module, 'show')
  expect(readIn(), 'Say in `conditions` (model/accounts/rights.ts) which right the field that names it needs.').toEqual(
    [],
  )
})
