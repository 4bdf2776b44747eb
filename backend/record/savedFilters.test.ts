/*
 * Plays the demo's people against the methods and the feed of saved filters, to hold that whoever
 * may not use a filter neither finds nor changes it. Calls go in through ask, and see looks the
 * outcome up by name in the feed. The tests share one demo, and what refuse takes away stays
 * taken, so the test that calls it stands last.
 */
import { openDemo } from 'backend/testing'
import { customFieldRight } from 'model/accounts/rights'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test } from 'vitest'
import { filterFeeds } from './savedFilters'

const { personOf, callAs, refuse } = await openDemo()
const people = { root: 'demo', author: 'murad', sameGroup: 'seller', otherGroup: 'manager', nobody: 'newcomer' }
type Person = keyof typeof people

const ask = (person: Person, name: string, ...args: unknown[]) => callAs(people[person], name, ...args)
const see = (person: Person, name: string) =>
  filterFeeds['all.filters'](personOf(people[person]), 'contact').filters.some(filter => filter.name === name)

const form = { name: 'Regions', type: 'contact', allConditions: [], anyConditions: [] } as const

// Each list ends with a colleague and not with the author, since its last person deletes the
// filter below: that takes no authorship.
test.each<[groupId: string, who: Person[]]>([
  ['none', ['root', 'author', 'sameGroup', 'otherGroup']],
  ['sellers', ['root', 'author', 'sameGroup']],
  ['managers', ['root', 'author', 'otherGroup']],
])('a filter for "%s" is there for %j, and nobody else finds or changes it', (groupId, who) => {
  ask('author', 'add.filter', { ...form, _id: groupId, name: groupId, groupId })
  for (const person of ['root', 'author', 'sameGroup', 'otherGroup'] as const) {
    expect(see(person, groupId), person).toBe(who.includes(person))
    const edit = () => ask(person, 'edit.filter', groupId, { ...form, name: groupId, groupId })
    if (who.includes(person)) expect(edit()).toBe(true)
    else expect(edit).toThrow(TolvanErrorReasons.noObjectFound)
  }
  // The feed asks for the right to the list before it reads a filter, so this person gets an error
  // and not an empty list.
  expect(() => see('nobody', groupId)).toThrow()
  expect(() => ask('nobody', 'delete.filter', groupId)).toThrow()
  expect(ask(who.at(-1)!, 'delete.filter', groupId)).toBe(true)
  expect(see('root', groupId)).toBe(false)
})

test('a filter whose answer was lost is stored once, as it was sent last', () => {
  const sent = { ...form, _id: 'lost', groupId: 'none' }
  ask('author', 'add.filter', sent)
  ask('author', 'add.filter', { ...sent, name: 'Corrected' })
  expect([see('root', 'Regions'), see('root', 'Corrected')]).toEqual([false, true])
  // An _id that is taken is no way to overwrite somebody else's filter.
  expect(() => ask('otherGroup', 'add.filter', sent)).toThrow()
})

test.each([
  ['phones.number', {}],
  ['contactCity', { customField: true, customFieldType: 'input' }],
] as const)('a filter that asks for %s is no matter of those who may not see that', (field, own) => {
  refuse('sellers', 'contacts', customFieldRight('contactCity'))
  const condition = { _id: field, mainType: 'contact', field, condition: 'included', queryValue: '1', ...own }
  ask('otherGroup', 'add.filter', { ...form, _id: field, name: field, groupId: 'none', allConditions: [condition] })
  // With groupId 'none' both would see it; the hidden field in its condition is what keeps it from
  // the seller.
  expect([see('otherGroup', field), see('sameGroup', field)]).toEqual([true, false])
  expect(() => ask('sameGroup', 'delete.filter', field)).toThrow(TolvanErrorReasons.noObjectFound)
})
