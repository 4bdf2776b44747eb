/*
 * Puts records into a data folder as an earlier state would have left them, makes chosen upgrades
 * due again by deleting their names from the table `upgrades`, and opens the folder anew, which
 * carries them out. Plain rows go in through `openStorage`; entries, with what is counted of them,
 * go in through a `Store` and its transactions. The results are read from the storage's tables or
 * from a second `Store`. Each step closes the folder before the next one opens it, and all of them
 * use the same vault.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Journal } from 'backend/activity/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Offers, Papers } from 'backend/deals/kinds'
import { Outgoing } from 'backend/outgoing/kinds'
import { Former } from 'backend/record/kinds'
import { Tasks } from 'backend/tasks/kinds'
import Database from 'libsql'
import type { JournalEntry } from 'model/activity/journal'
import type { ContactRecord } from 'model/contacts/contacts'
import { lineTotal } from 'model/deals/offers'
import type { SentEmailRecord, SmsRecord } from 'model/messaging/messages'
import { newId } from 'model/platform/ids'
import type { UserGroupRecord } from 'model/record/dictionaries'
import type { TaskRecord } from 'model/tasks/tasks'
import type { CallRecord } from 'model/telephony/calls'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Calls, EmailBodies, IncomingEmails, SentEmails, SentSms, smsId } from './correspondence'
import { UserGroups } from './kinds'
import { openVault, vaultKey } from './secrets'
import { openStorage } from './storage'
import { Store } from './store'

/**
 * Made once for its path. The hook below removes it after each test, so the next `openStorage`
 * starts from nothing and no upgrade sees another test's records.
 */
const folder = mkdtempSync(join(tmpdir(), 'tolvan-upgrades-'))
/**
 * One key for writing and for reading again. `smsId` is given this vault too, so that ids worked
 * out in a test can equal those in the store.
 */
const vault = openVault(vaultKey('key'))
// `void` keeps the hook from returning the spy: Vitest takes a returned function for a cleanup and
// would call it after the test.
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/**
 * Goes to the database file directly, past the storage, with a connection of its own; the callers
 * have closed theirs by then.
 */
function write(sql: string) {
  const database = new Database(join(folder, 'tolvan.db'))
  database.exec(sql)
  database.close()
}

test('records of an earlier version are brought up to date once', () => {
  const older = openStorage(folder, vault)
  const phones = [{ type: 'work', number: '050 111 22 10 ext. 12' }]
  // `vip` and `again` are the same tag but for upper and lower case, and `gone` has no record.
  // What remains is `again` and `expo`, and the tag VIP itself goes.
  const tagIds = ['vip', 'again', 'gone', 'expo']
  // A birthday in the future is taken for one a century earlier, 1950. In UTC this moment is still
  // 20:00 on 23 December, yet the day expected below is 24.12, as at +04:00.
  const birthday = new Date('2050-12-24T00:00+04:00')
  const contact = {
    _id: 'ann',
    contactname: 'Ann',
    birthday,
    phones,
    phoneKeys: ['501112210'],
    leads: ['sale'],
    tagIds,
  }
  const tags = Object.entries({ again: 'Vip', expo: 'Expo', vip: 'VIP' }).map(([_id, name]) => ({ _id, name }))
  const file = { _id: 'file', name: '\u202egnp\ud800.exe' }
  const call = { _id: 'call', number: '50 111 22 10', disposition: 'noAnswer', createdAt: new Date(2020, 0, 9) }
  const email = {
    _id: 'email',
    userId: 'bob',
    syncedAddress: 'Bob@x.example',
    from: [{ address: 'ann@x.example' }],
    to: [],
    subject: 'Hi',
    text: 'Bob!',
    read: false,
    createdAt: new Date(2020, 0),
  }
  // Without its country code this is 501112210, the key of Ann's phone, which is how the upgraded
  // chat comes to name her among its `customers`.
  const chat = { _id: 'chat', phone: '994501112210', channel: '1' }
  const bob = { _id: 'bob', settings: {}, profile: { mobile: '+7 950 111-22-10' }, followers: ['ann'] }
  older.write([
    { tenant: 'us', kind: 'callHistory', id: 'call', document: call },
    { tenant: 'us', kind: 'synced_emails', id: 'email', document: email },
    { tenant: 'us', kind: 'contact', id: 'ann', document: contact },
    { tenant: 'us', kind: 'files', id: 'file', document: file },
    ...tags.map(tag => ({ tenant: 'us', kind: 'tags', id: tag._id, document: tag })),
    { tenant: 'us', kind: 'wpContacts', id: 'chat', document: chat },
    { tenant: '', kind: 'users', id: 'bob', document: bob },
  ])
  older.close()
  let shared: Record<string, object> = {}
  // Opening alone runs the upgrades that are due. The tables are read out before the storage
  // closes. Only documents with a tenant are returned; the first of each shared kind goes to
  // `shared`, which therefore holds what the latest call found.
  const opened = () => {
    const storage = openStorage(folder, vault)
    const tables = [...storage.tables()]
    storage.close()
    shared = Object.fromEntries(
      tables.flatMap(({ tenant, kind, documents }) => (tenant ? [] : [[kind, documents[0]!]])),
    )
    return tables.flatMap(({ tenant, documents }) => (tenant ? documents : []))
  }

  // A new folder has no upgrades due, so all eight are still in tables: call, email, contact,
  // file, three tags and chat. After the upgrades five remain, as the call and the email become
  // entries and one tag is dropped.
  expect(opened()).toHaveLength(8)
  // So far the first versions went, which only counted.
  write('DROP TABLE upgrades; PRAGMA user_version = 6')
  // `leads` is still there: at a count of 6 the upgrade that removes it is taken as done. It goes
  // further down, once the name of that upgrade is deleted.
  const ann = {
    ...contact,
    birthday: new Date('1950-12-24T00:00+04:00'),
    birthdayString: '24.12',
    phoneKeys: ['501112210'],
    tagIds: ['again', 'expo'],
  }
  const customers = [{ _id: 'ann', at: '501112210' }]
  const upgraded = [{ _id: 'file', name: 'gnp.exe' }, tags[0], tags[1], { ...chat, customers }]
  expect(opened()).toEqual([ann, ...upgraded])
  expect(shared).toMatchObject({ users: { _id: 'bob', profile: { mobile: '+79501112210' } }, legaltype: { i18n: {} } })
  expect(shared.users).not.toHaveProperty('followers')
  const store = new Store(openStorage(folder, vault), vault)
  const calls = store.entries(Calls, 'us')
  const kept = { ...call, customers }
  // A call whose number belongs to a contact is found under the contact and no longer under the
  // bare number. Part of the number still finds it as text, though it was written with spaces.
  expect([calls.lookUp('with ann'), calls.lookUp('501112210')]).toEqual([[kept], []])
  expect(calls.newest({ text: '11122' }, 0, 9)).toEqual([kept])
  expect(calls.days('noAnswer', { start: call.createdAt, end: call.createdAt })).toMatchObject([{ count: 1 }])
  // The upgrade splits a mail in two: the row for lists, without its text, and the body under the
  // same id.
  const { text, ...row } = email
  expect(store.entries(IncomingEmails, 'us').lookUp('unread bob ann@x.example')).toEqual([row])
  expect(store.entries(EmailBodies, 'us').get('email')).toMatchObject({ text })
  store.close()
  // A branch that lacked one of them has opened the folder.
  write("DELETE FROM upgrades WHERE name = 'contacts: no deals'")
  const { leads: _, ...withoutDeals } = ann
  expect(opened()).toEqual([withoutDeals, ...upgraded])
  // A name that this code doesn't know means that newer code has changed the records, so opening
  // throws instead of working on them.
  write("INSERT INTO upgrades VALUES ('contacts: of next year')")
  expect(opened).toThrow('Written by a later version')
})

test('what was replaced or taken out once is seen again where records still name it', () => {
  const older = openStorage(folder, vault)
  const put = (kind: string, ...documents: ({ _id: string } & Record<string, unknown>)[]) =>
    older.write(documents.map(document => ({ tenant: 'us', kind, id: document._id, document })))
  put('users_contact_sources', { _id: 'site', value: 'Site' })
  const select = [{ _id: 'way', type: 'select', multi: false, selected: 'lost' }]
  put('leads', { _id: 'sale', project_id: 'sold', contactSource: 'site', customFields: { select } } as {
    _id: string
  })
  put('contact', { _id: 'ann', contactSource: 'site' })
  // No source has this id. `sold` gets `site` from the lead that names the project, `anns` gets it
  // from its contact, and `own` has neither, so its source is removed.
  const contactSource = 'replaced'
  const projects = [{ _id: 'own' }, { _id: 'sold' }, { _id: 'anns', contacts: 'ann' }]
  put('projects', ...projects.map(project => ({ ...project, contactSource })))
  // The lead has chosen `lost`, which is not among these options. It comes back archived and with
  // "?" for a name, so that the choice can be shown but its name stays unknown.
  const selects = [{ _id: 'kept', name: 'Kept' }]
  put('Users_Settings', { _id: 'fields', settings: [{ _id: 'way', selects }] })
  put('wpContacts', { _id: 'chat', channel: '1' }, { _id: 'old chat', channel: '2' })
  // Channel 1 is still set up, while 2 is known only from a chat. Just 2 is expected among the
  // closed ones, with no users.
  const tenant = { _id: 'us', wazzupSettings: { channels: [{ from: '1' }] } }
  older.write([{ tenant: '', kind: 'tenants', id: 'us', document: tenant }])
  older.close()
  // The names are given by their beginnings, and LIKE finds the rest.
  for (const name of ['projects: sources', 'own fields: options', 'companies: closed'])
    write(`DELETE FROM upgrades WHERE name LIKE '${name}%'`)

  const storage = openStorage(folder, vault)
  // Keyed by id across all kinds and tenants, which works because the ids written above differ
  // from one another.
  const documents = Object.fromEntries(
    [...storage.tables()].flatMap(({ documents }) => documents.map(document => [document._id, document])),
  )
  storage.close()
  expect(projects.map(({ _id }) => (documents[_id] as { contactSource?: string }).contactSource)).toEqual([
    undefined,
    'site',
    'site',
  ])
  const options = [...selects, { _id: 'lost', name: '?', archive: true }]
  expect(documents.fields).toMatchObject({ settings: [{ selects: options }] })
  expect(documents.us).toEqual({ ...tenant, closedWhatsapp: [{ _id: '2', from: '2', users: [] }] })
})

test('SMS lose the number in their ids, also those that wait; sent again they are known', () => {
  const sms = { userId: 'bob', text: 'Salam', number: '050 111 22 10', createdAt: new Date(2020, 0) } as SmsRecord
  // The earlier form of the ids, with the number in plain sight.
  const [first, waiting] = ['first', 'waiting'].map(text => `${text} 501112210`) as [string, string]
  const older = new Store(openStorage(folder, vault), vault)
  older.database.transaction(() => {
    for (const _id of [first, waiting]) older.database.put(older.entries(SentSms, 'us'), { ...sms, _id })
    // Bears the same id as the SMS above. The upgrade must change both alike, or the waiting one
    // would lose its record.
    older.database.put(older.table(Outgoing, 'us'), { _id: waiting, channel: 'sms', isHandedOver: false })
  })
  older.close()
  write("DELETE FROM upgrades WHERE name = 'sms: ids without numbers'")

  const store = new Store(openStorage(folder, vault), vault)
  // The same text and number give the same id again, which is how an SMS that is sent twice is
  // recognised. The one put last comes first, as in `newest`.
  const ids = ['waiting', 'first'].map(text => smsId(vault, text, '501112210'))
  expect(ids.join()).not.toContain('501112210')
  expect(store.entries(SentSms, 'us').newest({ text: '11122' }, 0, 9)).toEqual(ids.map(_id => ({ ...sms, _id })))
  expect(store.table(Outgoing, 'us').find()).toEqual([{ _id: ids[0], channel: 'sms', isHandedOver: false }])
  store.close()
})

test('whom nobody answered is one lost call of the company, however many phones had rung', () => {
  const older = new Store(openStorage(folder, vault), vault)
  const createdAt = new Date(2020, 0, 9)
  // The first three are phones that rang for one call, `queue`; `other` is a call of its own.
  const ends = { first: 'busy', second: 'noAnswer', third: 'noAnswer', other: 'noAnswer' } as const
  older.database.transaction(() => {
    older.database.put(older.table(Contacts, 'us'), { _id: 'ann' } as ContactRecord)
    for (const [_id, disposition] of Object.entries(ends)) {
      const callId = _id === 'other' ? _id : 'queue'
      const call = {
        _id,
        callId,
        disposition,
        callStatus: 'incoming',
        userId: _id,
        number: '',
        callDuration: 0,
        createdAt,
      }
      older.database.put(older.entries(Calls, 'us'), call as CallRecord)
    }
  })
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE 'calls: one lost%'")

  const store = new Store(openStorage(folder, vault), vault)
  const counted = (name: string) =>
    store.entries(Calls, 'us').days(name, { start: createdAt, end: createdAt })[0]?.count
  // Four rows make two missed calls for the company: `queue` once and `other` once. Of the three
  // rows with `noAnswer`, two count for the same reason. Each person still has his own missed
  // call, also `first`, whose phone was busy.
  expect(['missed', 'noAnswer', 'missed first', 'missed third'].map(counted)).toEqual([2, 2, 1, 1])
  store.close()
})

test('mails that never left no longer count as sent', () => {
  const older = new Store(openStorage(folder, vault), vault)
  const createdAt = new Date(2020, 0, 9)
  // Counts every mail as sent, whatever its state. `Store` keeps entries by tenant and name, so
  // this kind has to be the one that `older` is asked for; the second `Store` starts afresh with
  // `SentEmails`.
  const earlier = { ...SentEmails, countedAs: ({ sent }: SentEmailRecord) => ['sent', `states ${sent}`] }
  older.database.transaction(() => {
    older.database.put(older.table(Contacts, 'us'), { _id: 'ann' } as ContactRecord)
    for (const sent of [1, 1, 2] as const) {
      const email = { _id: newId(), userId: 'bob', emailTo: [], receiverType: 2, sent, createdAt }
      older.database.put(older.entries(earlier, 'us'), email as unknown as SentEmailRecord)
    }
  })
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE 'emails: only those%'")

  const store = new Store(openStorage(folder, vault), vault)
  const counted = (name: string) =>
    store.entries(SentEmails, 'us').days(name, { start: createdAt, end: createdAt })[0]?.count
  // Three had been counted as sent; the one in state 2 is taken off. The counts by state stay as
  // they were.
  expect(['sent', 'states 1', 'states 2'].map(counted)).toEqual([2, 2, 1])
  store.close()
})

test('whoever was deleted before his name was kept has it from the journal', () => {
  const older = new Store(openStorage(folder, vault), vault)
  older.database.transaction(() => {
    // Of several who went at once, the last entry has no ids.
    for (const [month, name] of ['An', 'Ann', 'Anna'].entries()) {
      // The ids run against the dates, from "told 9" in January to "told 7" in March. Whoever went
      // by id would end at An; by date the last name is Anna.
      const entry = { _id: `told ${9 - month}`, action: 'edit', action_object: 'ann', action_object_name: name }
      older.database.put(older.entries(Journal, 'us'), { ...entry, createdAt: new Date(2020, month) } as JournalEntry)
    }
    older.database.put(older.table(Former, 'us'), { _id: 'ann', customer: 'contact', ways: ['501112210'] })
  })
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE '%their names'")

  const store = new Store(openStorage(folder, vault), vault)
  expect(store.table(Former, 'us').get('ann')?.name).toBe('Anna')
  store.close()
})

test('tasks of a record that was closed and deleted are for its group, or for the one that took over', () => {
  const older = new Store(openStorage(folder, vault), vault)
  // The last change was made when the record was gone.
  const told = [{ place: 'contact', groupId: 'none' }, { place: 'contact', groupId: 'gone' }, { groupId: 'none' }]
  older.database.transaction(() => {
    older.database.put(older.table(UserGroups, 'us'), { _id: 'ours', standsFor: ['gone'] } as UserGroupRecord)
    // Both tasks get the same journal, so that only the contact, which one of them still names,
    // makes the difference.
    for (const [_id, contact_id] of Object.entries({ left: undefined, ofContact: 'ann' })) {
      older.database.put(older.table(Tasks, 'us'), { _id, contact_id, groupId: 'none' } as TaskRecord)
      for (const [month, entry] of told.entries()) {
        const place = { _id: `${_id} ${month}`, action_object: _id, createdAt: new Date(2020, month) }
        older.database.put(older.entries(Journal, 'us'), { ...entry, ...place } as JournalEntry)
      }
    }
  })
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE 'tasks: for whom%'")

  const store = new Store(openStorage(folder, vault), vault)
  // For `left` the entry of March has no place and is passed over; that of February names `gone`,
  // for which `ours` now stands. `ofContact` still has its contact and keeps its group.
  expect(['left', 'ofContact'].map(id => store.table(Tasks, 'us').get(id)?.groupId)).toEqual(['ours', 'none'])
  store.close()
})

test('offers of earlier versions keep the rates, names and sender that are known today', () => {
  const older = openStorage(folder, vault)
  const documents: Record<string, { _id: string } & Record<string, unknown>> = {
    taxes: { _id: 'vat', percent: 18 },
    stores: { _id: 'shop', name: 'Shop' },
    companies: { _id: 'acme', companyname: 'Acme' },
    leads: { _id: 'sale', status: true, company: 'acme', voen: '14' },
    offers: { _id: 'offer', lead: 'sale', products: [{ tax_type: 'vat', store: 'shop' }, { name: 'Advice' }] },
  }
  const company = { _id: 'us', name: 'We', profile: { logo: 'tree' } }
  older.write([
    ...Object.entries(documents).map(([kind, document]) => ({ tenant: 'us', kind, id: document._id, document })),
    { tenant: '', kind: 'tenants', id: 'us', document: company },
  ])
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE 'offers: rates%' OR name LIKE 'deals: papers%'")

  const storage = openStorage(folder, vault)
  const tables = [...storage.tables()]
  storage.close()
  const documentOf = (name: string) => tables.find(({ kind }) => kind === name)?.documents[0]
  expect(documentOf('offers')).toMatchObject({ products: [{ percent: 18 }, { name: 'Advice' }] })
  const sender = { name: 'We', logo: 'tree' }
  // The paper takes the id of its lead. Names are copied into it, of the company, the store and
  // the sender, so that it no longer depends on their records.
  expect(documentOf('papers')).toEqual({
    _id: 'sale',
    sender,
    companyId: 'acme',
    company: 'Acme',
    voen: '14',
    places: { shop: 'Shop' },
  })
})

test('lines of offers get back the rate that most of their time had, and papers the buyer whom somebody has corrected', () => {
  const older = openStorage(folder, vault)
  // The rate that each tax has today, and those that the totals of its lines come to.
  const taxes: Record<string, [number, (place: number) => number]> = {
    changed: [20, place => (place < 15 ? 18 : 20)],
    changedAfterFew: [20, place => (place < 5 ? 18 : 20)],
    withDiscounts: [20, () => 8],
    withRoundTotals: [18, () => 20],
  }
  const offers = Object.entries(taxes).flatMap(([tax_type, [percent, rateOf]]) =>
    Array.from({ length: 30 }, (_, place) => {
      const price = 25 * (place + 1)
      // The total is worked out with the rate of that time, while `percent` holds today's. Their
      // difference is all that tells of the earlier rate.
      const total = lineTotal(1, price, rateOf(place))
      return {
        _id: `${tax_type} ${place}`,
        lead: 'sale',
        products: [{ tax_type, price, total, percent }],
        createdAt: new Date(2020, 0, place),
      }
    }),
  )
  // The lead now names another company, which the paper must follow. It names no contact, so the
  // paper keeps Leyla, whose own record does not exist here.
  const kept = { _id: 'sale', sender: { name: 'We' }, companyId: 'wrong', company: 'Wrong', contactId: 'left' }
  const documents: Record<string, ({ _id: string } & Record<string, unknown>)[]> = {
    offers,
    companies: [
      { _id: 'right', companyname: 'Right' },
      { _id: 'wrong', companyname: 'Wrong' },
    ],
    leads: [{ _id: 'sale', status: true, company: 'right' }],
    papers: [{ ...kept, contact: 'Leyla' }],
  }
  const tenant = { _id: 'us', name: 'Renamed', bankRequisite: { bankvoen: '14' }, profile: {} }
  older.write([
    ...Object.entries(documents).flatMap(([kind, all]) =>
      all.map(document => ({ tenant: 'us', kind, id: document._id, document })),
    ),
    { tenant: '', kind: 'tenants', id: 'us', document: tenant },
  ])
  older.close()
  write("DELETE FROM upgrades WHERE name LIKE 'offers: rates that%' OR name LIKE 'deals: papers follow%'")

  const store = new Store(openStorage(folder, vault), vault)
  // Lists just the lines whose rate differs from today's, so the comparison below also proves that
  // the other 105 of the 120 were left alone.
  const healed = store
    .table(Offers, 'us')
    .find()
    .flatMap(({ _id, products: [line] }) =>
      line!.percent === taxes[line!.tax_type!]![0] ? [] : [[_id, line!.percent]],
    )
  expect(Object.fromEntries(healed)).toEqual(
    Object.fromEntries(Array.from({ length: 15 }, (_, place) => [`changed ${place}`, 18])),
  )
  const buyer = { companyId: 'right', company: 'Right', contactId: 'left', contact: 'Leyla' }
  // The sender keeps the name from the paper, although the company is called Renamed by now; only
  // the missing `voen` is filled in from its bank details.
  expect(store.table(Papers, 'us').get('sale')).toMatchObject({ ...buyer, sender: { name: 'We', voen: '14' } })
  store.close()
})
