/*
 * Checks what a person may do, see, change and count under given rights. Groups are built from
 * `access_fields` with a few flags overridden, so each case names only what differs from a new
 * group. Rights that are undefined, those of root and those without a group are tried beside them,
 * because unknown rights must give undefined and not a refusal. Later tests apply the same flags
 * to whole records, edits, table columns and statistics pages.
 */
import { expect, test } from 'vitest'
import { access_fields } from './accessFields'
import type { GroupAccessEntry } from './groupAccess'
import {
  type Action,
  can,
  canEdit,
  canSee,
  canSeeStatistics,
  editablePart,
  type ModuleName,
  modules,
  type Rights,
  type StatisticsType,
  visibleColumns,
  visiblePart,
} from './rights'

const root: Rights = { isRoot: true }
/**
 * There is no `access` list at all: the rights are known, so the answer is false and not
 * undefined.
 */
const withoutGroup: Rights = { isRoot: false }

type Changes = { [Name in ModuleName]?: Pick<Partial<GroupAccessEntry>, 'actions' | 'fields'> }

/** The rights of a new group with some flags changed. */
function group(changes: Changes = {}): Rights {
  // Changes are keyed by module name, while entries carry the stored type, so `modules`
  // translates: `calls` finds the entry of type `call`. Flags that are not named keep their
  // defaults, and an entry without `fields` stays without them.
  const access = access_fields.map(entry => {
    const change = Object.entries(changes).find(([name]) => modules[name as ModuleName] === entry.type)?.[1]
    const actions = { ...entry.actions, ...change?.actions }
    return { ...entry, actions, fields: entry.fields && { ...entry.fields, ...change?.fields } }
  })
  return { isRoot: false, access }
}

/**
 * `as const` keeps the 0 a literal, since flags accept just 0 or 1.
 */
const hides = (module: ModuleName) => ({ [module]: { actions: { show: 0 as const } } })

// A refused `show` also blocks `edit` and `delete`, whatever their own flags say, but not `add`.
// The rows on users and the journal make sure that refusing one leaves the other alone.
test.each<[string, ModuleName, Action, boolean | undefined, Rights]>([
  ['rights still on their way', 'contacts', 'show', undefined, undefined],
  ['root', 'contacts', 'delete', true, root],
  ['nobody’s group', 'contacts', 'show', false, withoutGroup],
  ['a new group', 'contacts', 'import', true, group()],
  ['a new group', 'calls', 'showAll', false, group()],
  ['a new group', 'tasks', 'export', false, group()],
  ['users stand before the journal', 'users', 'list', true, group({ journal: { actions: { show: 0 } } })],
  ['users stand before the journal', 'journal', 'show', false, group({ journal: { actions: { show: 0 } } })],
  ['nobody deletes what he may not see', 'deals', 'delete', false, group(hides('deals'))],
  ['but he may add to it', 'deals', 'add', true, group(hides('deals'))],
  ['call-backs are not projects', 'projects', 'show', true, group(hides('callbacks'))],
])('%s: %s, %s: %s', (_, module, action, answer, rights) => expect(can(rights, module, action)).toBe(answer))

// Conditions come before granted fields. `trackInventory` is granted to every group with rights,
// yet with `stores` at 0 its condition fails and the answer is false. Likewise `paid` and `debt`
// fall once the amount of an income is hidden, since a single payment would reveal it. The name
// has no condition, so its flag of 0 is never read.
test.each<[string, ModuleName, string, boolean | undefined, Rights]>([
  ['rights still on their way', 'contacts', 'phones', undefined, undefined],
  ['root', 'contacts', 'phones', true, root],
  ['nobody’s group', 'contacts', 'contactname', false, withoutGroup],
  ['granted', 'contacts', 'phones', true, group()],
  ['refused', 'contacts', 'phones', false, group({ contacts: { fields: { phones: 0 } } })],
  ['the name, whatever the flag', 'contacts', 'contactname', true, group({ contacts: { fields: { contactname: 0 } } })],
  ['a field nobody knows', 'contacts', 'shoeSize', false, group()],
  ['stock goes with the stores', 'products', 'trackInventory', false, group({ products: { fields: { stores: 0 } } })],
  ['stock goes with the stores', 'products', 'trackInventory', true, group()],
  ['a deal’s contact goes with contacts', 'deals', 'contacts', false, group(hides('contacts'))],
  ['what was paid goes with incomes', 'projects', 'paid', false, group(hides('incomes'))],
  ['what was paid goes with incomes', 'projects', 'paid', true, group()],
  ['one payment is its own sum', 'projects', 'paid', false, group({ incomes: { fields: { amount: 0 } } })],
  ['one payment is its own sum', 'deals', 'debt', false, group({ incomes: { fields: { amount: 0 } } })],
  ['a report’s expenses', 'reports', 'expense', false, group({ expenses: { fields: { report: 0 } } })],
])('%s: sees in %s the %s: %s', (_, module, field, answer, rights) =>
  expect(canSee(rights, module, field)).toBe(answer),
)

test('a field that is seen is changed only with the right to edit', () => {
  expect(canEdit(group(), 'contacts', 'phones')).toBe(true)
  expect(canEdit(group({ contacts: { actions: { edit: 0 } } }), 'contacts', 'phones')).toBe(false)
  expect(canEdit(undefined, 'contacts', 'phones')).toBeUndefined()
})

test('a record comes without what the group is refused', () => {
  // Custom fields need a flag of 1: `size` has it, `salary` is refused and `addedLater` has no
  // flag, so only `size` stays. Ordinary keys go only on a 0, which is why `mark` stays.
  // `birthdayString` goes with the right `birthday`.
  const rights = group({ contacts: { fields: { birthday: 0, phones: 0, size_custom: 1, salary_custom: 0 } } })
  const contact = {
    _id: 'a',
    contactname: 'Aysel',
    phones: ['0501234567'],
    birthday: new Date(0),
    birthdayString: '01.01',
    mark: 'not in the rights',
    customFields: { input: [{ _id: 'size' }, { _id: 'salary' }, { _id: 'addedLater' }] },
  }
  expect(visiblePart(rights, 'contacts', contact)).toEqual({
    _id: 'a',
    contactname: 'Aysel',
    mark: 'not in the rights',
    customFields: { input: [{ _id: 'size' }] },
  })
  // `toBe` expects the very same object: root gets no copy.
  expect(visiblePart(root, 'contacts', contact)).toBe(contact)
  // While rights are unknown, all but the `_id` is held back, even the name.
  expect(visiblePart(undefined, 'contacts', contact)).toEqual({ _id: 'a' })
  const withoutAuthor = group({ products: { fields: { author: 0 } } })
  expect(visiblePart(withoutAuthor, 'products', { _id: 'tea', userId: 'aysel' })).toEqual({ _id: 'tea' })
})

test('an edit keeps only what the group may change, and never opens or closes a record by accident', () => {
  // `shoeSize` is dropped here though `visiblePart` would keep it: saving needs a flag of 1, not
  // just the lack of a 0. The empty `phones` is a real change and counts as one.
  const changes = { post: 'Director', phones: [], groupId: 'none', publicData: true, shoeSize: 42 }
  const without = (...fields: string[]) =>
    group({ contacts: { fields: Object.fromEntries(fields.map(field => [field, 0])) } })
  expect(editablePart(without('phones'), 'contacts', changes)).toEqual({
    post: 'Director',
    groupId: 'none',
    publicData: true,
  })
  // `publicData` goes together with `groupId`, although no flag of its own was changed.
  expect(editablePart(without('groupId'), 'contacts', changes)).toEqual({ post: 'Director', phones: [] })
})

// Refusing `endDay` removes the column `leadDate`, while the column `endDay` always stays.
// Refusing `date` on deals removes none of the five, as no column here maps to it.
test.each<[ModuleName, string, string[]]>([
  ['contacts', 'createdAt', ['birthdayDate', 'size', 'endDay', 'leadDate']],
  ['contacts', 'birthday', ['createdAtDate', 'size', 'endDay', 'leadDate']],
  ['contacts', 'size_custom', ['createdAtDate', 'birthdayDate', 'endDay', 'leadDate']],
  ['deals', 'endDay', ['createdAtDate', 'birthdayDate', 'size', 'endDay']],
  ['deals', 'date', ['createdAtDate', 'birthdayDate', 'size', 'endDay', 'leadDate']],
])('in %s the right %s leaves the columns %j', (module, right, left) => {
  const columns = ['createdAtDate', 'birthdayDate', 'size', 'endDay', 'leadDate'].map(field => ({ field }))
  const shown = visibleColumns(group({ [module]: { fields: { [right]: 0 } } }), module, columns)
  expect(shown.map(({ field }) => field)).toEqual(left)
})

test('a list of deals has no column for phones that the group may not see', () => {
  const columns = ['contactPhone', 'companyPhone'].map(field => ({ field }))
  const shown = (entries: Parameters<typeof group>[0]) =>
    visibleColumns(group(entries), 'deals', columns).map(({ field }) => field)
  expect(shown({})).toEqual(['contactPhone', 'companyPhone'])
  expect(shown({ contacts: { fields: { phones: 0 } } })).toEqual(['companyPhone'])
  // Each column falls for its own reason: `contactPhone` because deals hide their contacts,
  // `companyPhone` because companies are not shown at all.
  expect(shown({ deals: { fields: { contacts: 0 } }, ...hides('companies') })).toEqual([])
})

/**
 * One visible source is enough for `category`, which also counts products; `source` looks only at
 * the three modules hidden here.
 */
const onlyProducts = group({ ...hides('contacts'), ...hides('companies'), ...hides('deals') })
test.each<[string, StatisticsType, boolean | undefined, Rights]>([
  ['rights still on their way', 'email', undefined, undefined],
  ['root', 'users', true, root],
  ['nobody’s group', 'email', false, withoutGroup],
  ['no statistics', 'email', false, group(hides('statistics'))],
  ['no deal status', 'lead', false, group({ deals: { fields: { status: 0 } } })],
  ['products only', 'category', true, onlyProducts],
  ['products only', 'source', false, onlyProducts],
  ['no company dashboard', 'users', false, group({ dashboard: { actions: { showCompanyDashboard: 0 } } })],
  ['incomes without expenses', 'inc/exp', true, group(hides('expenses'))],
])('%s: opens the statistics %s: %s', (_, type, answer, rights) => expect(canSeeStatistics(rights, type)).toBe(answer))

test('the order of stored rights does not count, and what is younger than a group is refused', () => {
  // Entries are found by type, so reversing them changes nothing. With no entry for projects even
  // the name is refused, since the fields granted to every group are looked up only after an entry
  // is found.
  const older = { isRoot: false, access: access_fields.filter(({ type }) => type !== modules.projects).toReversed() }
  expect([can(older, 'contacts', 'import'), can(older, 'users', 'list')]).toEqual([true, true])
  expect([can(older, 'projects', 'show'), canSee(older, 'projects', 'projectname')]).toEqual([false, false])
  expect(visiblePart(older, 'projects', { _id: 'a', projectname: 'Secret' })).toEqual({ _id: 'a' })
})
