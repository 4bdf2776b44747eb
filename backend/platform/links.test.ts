/*
 * Checks that ids by which records name each other are counted, replaced and taken out, and that
 * no field of the demo data which holds such an id goes unnoticed. The first three tests share one
 * demo, so what one of them writes is still there for the next; they write in transactions and
 * then read the records again. The last test opens a demo of its own and compares its records with
 * `linksOf` and the `unlinked` list.
 */
import { Contacts } from 'backend/contacts/kinds'
import { Offers } from 'backend/deals/kinds'
import { Taxes } from 'backend/record/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import { ContactRecord } from 'model/contacts/contacts'
import { OfferRecord } from 'model/deals/offers'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { allKinds, type Kind, Tenants, UserGroups, Users } from './kinds'
import { countUses, linksOf, replacements, takeOutEverywhere } from './links'

const { personOf } = await openDemo()
const root = personOf('demo')
const neighbour = personOf('neighbour')
/**
 * `replacements` finds the records first and returns a change for each record and path. Each
 * change reads its record again, so a second path in the same record does not undo the first.
 */
const replaceAll = (named: Kind<Document>, id: string, by: string) =>
  root.transaction(() => {
    for (const change of replacements(root, named, id, by)) change()
  })

test('an entry is found, replaced and taken out wherever records name it, deep in them and hidden too', () => {
  const products = [{ tax_type: 'old' }, { tax_type: 'vat' }]
  root.transaction(() => root.insert(Offers, clean(OfferRecord, { _id: 'offer', name: '1', lead: 'x', products })))
  // Root made the offer, yet the count for the seller is 1, as `countUses` reads the table whoever
  // may see the record.
  expect(countUses(personOf('seller'), Taxes, 'old')).toBe(1)
  replaceAll(Taxes, 'old', 'new')
  const taxes = () => root.get(Offers, 'offer')?.products.map(({ tax_type }) => tax_type)
  expect([countUses(root, Taxes, 'old'), taxes()]).toEqual([0, ['new', 'vat']])
  root.transaction(() => takeOutEverywhere(root, Taxes, 'new'))
  // Without a replacement a plain value becomes undefined. The product itself stays, as
  // `products.tax_type` is not a path whose entries go whole.
  expect(taxes()).toEqual([undefined, 'vat'])
})

test('who is gone answers no call-backs; his extension stays for the next one', () => {
  const { callbackSettings } = root.tenant
  const sipSettings = { provider: 'sip1' as const, identities: [{ _id: '101', username: '101', userId: 'gone' }] }
  const assigned = [...callbackSettings!.assigned, { userId: 'gone', online: true }]
  root.transaction(() => {
    root.change(Tenants, root.tenantId, { sipSettings, callbackSettings: { ...callbackSettings!, assigned } })
    takeOutEverywhere(root, Users, 'gone')
  })
  // Entries of `assigned` go whole, so the list is again as it was before 'gone' joined it. Of an
  // identity only `userId` is cleared.
  expect(root.tenant.callbackSettings).toEqual(callbackSettings)
  expect(root.tenant.sipSettings?.identities).toEqual([{ _id: '101', username: '101', userId: undefined }])
})

test('people and records of a group move to another one, those of other companies stay', () => {
  const inGroup = { profile: { ...neighbour.user.profile, groupId: 'sellers' } }
  neighbour.transaction(() => neighbour.change(Users, neighbour.id, inGroup))
  root.transaction(() => {
    root.insert(Contacts, clean(ContactRecord, { _id: 'theirs', contactname: 'Ann', groupId: 'sellers' }))
  })
  // Users of all companies share one table and both companies use the id 'sellers', so
  // `profile.company` decides who is moved.
  replaceAll(UserGroups, 'sellers', 'managers')
  expect(root.get(Contacts, 'theirs')?.groupId).toBe('managers')
  expect(personOf('seller').groupId).toBe('managers')
  expect(neighbour.groupId).toBe('sellers')
})

/** Ids that stay when what they name goes, or have a rule of their own, and words of the demo company that look like one. */
const unlinked = [
  'callbacks resolution',
  'companies social.type',
  'contact social.type',
  'expense image',
  'files company_id',
  'files user_id',
  'filters allConditions.queryValue',
  'leads webform',
  'notes files',
  'notes images',
  'notes user_id',
  'notify main_link',
  'notify userId',
  'offers products._id',
  'offers products.currency',
  'offers products.parentId',
  'offers products.store',
  'papers companyId',
  'papers contactId',
  'papers sender.logo',
  'planningPipeline lines._id',
  'productCategories userId',
  'products gallery',
  'products images',
  'products variantOptions._id',
  'projects line',
  'projects lineDates.line_id',
  'smsTemplates userId',
  'tasks tasktype',
  'taxes userId',
  'tenants parent_id',
  'tenants profile.logo',
  'users profile.company',
  'users profile.user_photo',
  'users settings.dashboardSettings._id',
  'widgets conditions.pipe',
  'widgets userId',
  'wpContacts customers._id',
  'wpContacts customers.company',
]

test('whatever names another record is known, so that replacing and deleting find it', async () => {
  const me = (await openDemo()).personOf('demo')
  // Ids of all kinds are gathered before the search, since a record may name one of a kind that
  // comes later.
  const ids = new Set(
    allKinds.flatMap(kind =>
      me
        .table(kind)
        .find()
        .map(({ _id }) => _id),
    ),
  )
  const found = new Set<string>()
  for (const kind of allKinds) {
    const links = linksOf(kind)
    const look = (value: unknown, path: string) => {
      if (typeof value === 'string' && ids.has(value) && path !== '_id' && !links[path])
        found.add(`${kind.name} ${path}`)
      // Null counts as an object here and passes; the fallback to `{}` below gives it no entries.
      if (typeof value !== 'object' || value instanceof Date) return
      // Entries of a list keep the path of the list, as in `linksOf`: the tax of the first product
      // is found at `products.tax_type`, without an index.
      for (const [name, part] of Object.entries(value ?? {}))
        look(part, Array.isArray(value) ? path : [path, name].filter(Boolean).join('.'))
    }
    for (const record of me.table(kind).find()) look(record, '')
  }
  // The lists must match exactly, so an entry of `unlinked` that is no longer found fails too, as
  // does one out of sorted order.
  expect([...found].sort(), 'Say in `links` of its kind what such a field names, or why not, in `unlinked`.').toEqual(
    unlinked,
  )
})
