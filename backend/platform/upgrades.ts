import { Journal } from 'backend/activity/kinds'
import { isSame } from 'live/merge'
import type { Document } from 'live/selector'
import type { TenantRecord } from 'model/accounts/tenant'
import type { UserRecord } from 'model/accounts/users'
import type { JournalEntry } from 'model/activity/journal'
import { ownersOf } from 'model/activity/notes'
import type { ContactRecord } from 'model/contacts/contacts'
import type { DealRecord } from 'model/deals/deals'
import { lineTotal, type OfferItem, type OfferRecord } from 'model/deals/offers'
import { type KeptPaper, paperOf } from 'model/deals/papers'
import { readableName } from 'model/files/files'
import type { ReceivedEmailRecord, WazzupContactRecord } from 'model/messaging/messages'
import { builtInSources } from 'model/platform/codes'
import { centuryBefore } from 'model/platform/dates'
import { fold } from 'model/platform/letters'
import { cleanNumber } from 'model/platform/phones'
import { roundToTwo } from 'model/platform/prices'
import type { ProductRecord } from 'model/products/products'
import { withTotals } from 'model/products/stock'
import type { CustomFieldDefinition, CustomFieldValues } from 'model/record/customFields'
import { customFieldForm } from 'model/record/customFieldValues'
import type { UserGroupRecord } from 'model/record/dictionaries'
import type { Customer } from 'model/staged/callers'
import type { TaskRecord } from 'model/tasks/tasks'
import type { CallRecord } from 'model/telephony/calls'
import { isLostCall, saysMore } from 'model/telephony/telephony'
import { Calls, IncomingEmails, putEmail, SentEmails, SentSms, smsId } from './correspondence'
import { chatWays, saidKinds, withCustomers } from './customers'
import type { Entry, EntryKind, PutEntry } from './entries'
import { prepareReachable } from './reachable'
import { countries, customerTypes, legalTypes, taxTypes } from './sharedLists'

type Fields = Document & Record<string, unknown>

/** The stored records of all companies, as an upgrade reads and changes them. */
export interface StoredRecords {
  /** Signs as `Vault` does. */
  sign(text: string): string
  readEach<Doc extends Document = Fields>(kind: string, look: (document: Doc, tenant: string) => void): void
  /** Nothing given back: the record stays as it is. With `null` it goes. It may get another id. */
  changeEach<Doc extends Document = Fields>(
    kind: string,
    change: (document: Doc, tenant: string) => object | null | undefined,
  ): void
  /** Gives documents that all companies share to a folder that lacks them. */
  share(kind: string, documents: readonly Document[]): void
  /** Gives a company a record. */
  add(tenant: string, kind: string, document: Document): void
  /** Takes the records of a kind away, and puts entries in their place, which lie on disk alone. */
  toEntries<Doc extends Document>(kind: string, replace: (document: Doc, put: PutEntry) => void): void
  /** Entries that were found and counted as `earlier` says are so as `kind` does. */
  findAnew<Doc extends Entry>(earlier: EntryKind<Doc>, kind: EntryKind<Doc>): void
  /** The same for entries as `changeEach` for records. */
  changeEntries<Doc extends Entry>(kind: EntryKind<Doc>, change: (entry: Doc, tenant: string) => Doc): void
}

type Upgrade = (records: StoredRecords) => void

/** A field that newer records have from the start: `lacking('notes', { isPinned: false })`. */
const lacking =
  (kind: string, fields: object): Upgrade =>
  records =>
    records.changeEach(kind, document => ({ ...fields, ...document }))

/** Fields that nobody reads any more. */
const without =
  (kind: string, ...names: string[]): Upgrade =>
  records =>
    records.changeEach(kind, document =>
      names.some(name => name in document)
        ? Object.fromEntries(Object.entries(document).filter(([name]) => !names.includes(name)))
        : undefined,
    )

/** What records are found by is worked out anew: an extension was once kept as a part of the number. */
const withLookups =
  (kind: string): Upgrade =>
  records =>
    records.changeEach(kind, document => prepareReachable(document as object))

/** Imports once took "24.12.50" for a day to come. */
const withPastBirthday: Upgrade = records =>
  records.changeEach('contact', contact =>
    contact.birthday instanceof Date && contact.birthday > new Date()
      ? { ...contact, birthday: centuryBefore(contact.birthday) }
      : undefined,
  )

/** An SMS once had the number of its receiver in its id, and a message that leaves has the id of its SMS. */
const smsWithoutNumbers: Upgrade = ({ sign, changeEach, changeEntries }) => {
  const renamed = <Doc extends Document>(message: Doc): Doc => {
    const [, text = '', key] = /^(.+) (\d+)$/.exec(message._id) ?? []
    return key ? { ...message, _id: smsId({ sign }, text, key) } : message
  }
  changeEntries(SentSms, renamed)
  changeEach('outgoing', message => (message.channel === 'sms' ? renamed(message) : undefined))
}

/** Lists of tasks once began with the last deadline, for everybody who had not sorted them. */
function withOpenTasksFirst({ settings, ...user }: Fields): object | undefined {
  const { taskTable, ...others } = settings as Record<string, { sortBy?: string; sortDirection?: number }>
  const { sortBy, sortDirection, ...table } = taskTable ?? {}
  if (sortBy !== 'deadline' || sortDirection !== -1) return undefined
  return { ...user, settings: { ...others, taskTable: table } }
}

interface OldColumn {
  name?: string
  langKey?: string
  field?: string
}

/** The tables of money once knew their columns by `name`. */
function withColumnFields({ settings, ...user }: Fields): object {
  const tables = settings as Record<string, { fields?: OldColumn[] }>
  const changed = ['expenseTable', 'incomeTable', 'reportTable'].map(table => {
    const fields = tables[table]?.fields?.map(({ name, langKey: _, ...column }) => ({ field: name, ...column }))
    return [table, { ...tables[table], fields }]
  })
  return { ...user, settings: { ...tables, ...Object.fromEntries(changed) } }
}

const tagged = {
  tagIds: ['contact', 'companies', 'leads', 'projects', 'products', 'notes', 'tasks'],
  tags: ['expense', 'income', 'report'],
}

/** Two people could once make a tag of the same name, and records could name one that was gone. */
const oneTagOfName: Upgrade = records => {
  const byName = new Map<string, string>()
  const byId = new Map<string, string>()
  records.changeEach('tags', ({ _id, name }, tenant) => {
    const key = `${tenant}/${fold(String(name))}`
    const first = byName.get(key)
    byName.set(key, first ?? _id)
    byId.set(`${tenant}/${_id}`, first ?? _id)
    return first === undefined ? first : null
  })
  for (const [field, kinds] of Object.entries(tagged))
    for (const kind of kinds)
      records.changeEach(kind, (document, tenant) => {
        const before = (document[field] ?? []) as string[]
        const after = [...new Set(before.flatMap(id => byId.get(`${tenant}/${id}`) ?? []))]
        return isSame(before, after) ? undefined : { ...document, [field]: after }
      })
}

/** People once had the numbers of their phones as they were typed. */
function withCleanNumber({ profile, ...user }: Fields): object {
  const { mobile } = profile as { mobile: string }
  return { ...user, profile: { ...(profile as object), mobile: cleanNumber(mobile) || mobile } }
}

/** Once nobody looked for a part of a number or for a state that few have, nor counted calls without an answer. */
const firstCalls: EntryKind<CallRecord> = {
  ...Calls,
  keysOf: call => Calls.keysOf(call).filter(key => !key?.startsWith('is ')),
  textsOf: undefined,
  countedAs: call => Calls.countedAs!(call).filter(name => !name.startsWith('noAnswer')),
}

/** It was once not kept when a task was done, so the last change or the deadline stands for it. */
const withFinish: Upgrade = records =>
  records.changeEach('tasks', task =>
    task.done && !task.finishedAt ? { ...task, finishedAt: task.updatedDate ?? task.deadline } : undefined,
  )

/** Mails were once found by the address of their mailbox, which somebody else may type. */
const firstEmails: typeof IncomingEmails = {
  ...IncomingEmails,
  keysOf({ userId, syncedAddress, from, to, read }) {
    const mailbox = fold(syncedAddress)
    const others = [...from, ...to].map(({ address }) => `${mailbox} ${fold(address)}`)
    return [userId, mailbox, ...others, ...(read ? [] : [`unread ${userId}`, `unread ${mailbox}`])]
  },
}
/** Mails that never left once counted as sent. */
const allSentEmails: typeof SentEmails = {
  ...SentEmails,
  countedAs: ({ userId, receiverType, sent }) => [
    'sent',
    `sent ${userId}`,
    `receivers ${receiverType}`,
    `receivers:${userId} ${receiverType}`,
    `states ${sent}`,
    `states:${userId} ${sent}`,
  ],
}
const firstSentEmails: typeof SentEmails = {
  ...allSentEmails,
  keysOf({ userId, emailFrom, emailTo, receiverIds = [] }) {
    const mailbox = fold(emailFrom)
    return [userId, mailbox, ...[...emailTo.map(fold), ...receiverIds].map(receiver => `${mailbox} ${receiver}`)]
  },
}
const putFirstEmail = (email: ReceivedEmailRecord, put: PutEntry) =>
  putEmail(email, (kind, entry) => put(kind.name === firstEmails.name ? (firstEmails as never) : kind, entry))

/** Projects once kept the id of a source that another one had replaced; their deals and customers followed. */
const withLivingSource: Upgrade = records => {
  const sources = new Set(['none', ...Object.keys(builtInSources)])
  records.readEach('users_contact_sources', ({ _id }, tenant) => sources.add(`${tenant}/${_id}`))
  const isThere = (id: unknown, tenant: string) => !id || sources.has(String(id)) || sources.has(`${tenant}/${id}`)
  const sourceOf = new Map<string, unknown>()
  for (const [kind, field] of Object.entries({ leads: 'project_id', contact: '_id', companies: '_id' }))
    records.readEach(kind, (record, tenant) => {
      if (isThere(record.contactSource, tenant)) sourceOf.set(`${tenant}/${record[field]}`, record.contactSource)
    })
  records.changeEach('projects', (project, tenant) => {
    if (isThere(project.contactSource, tenant)) return undefined
    const origins = [project._id, project.contacts, project.company]
    const contactSource = origins.map(id => sourceOf.get(`${tenant}/${id}`)).find(Boolean)
    return { ...project, contactSource }
  })
}

/** Options of own fields once went with their names, but stayed in the records: there is something again to be seen there. */
const withLostOptions: Upgrade = records => {
  const held = new Map<string, Set<string>>()
  for (const kind of ['contact', 'companies', 'leads', 'projects', 'products', 'tasks'])
    records.readEach(kind, ({ customFields }, tenant) => {
      const choices = { ...(customFields as CustomFieldValues | undefined), input: [], textarea: [] }
      for (const [field, ids] of Object.entries(customFieldForm(choices))) {
        const name = `${tenant}/${field}`
        const known = held.get(name) ?? new Set()
        held.set(name, known)
        for (const id of ids) known.add(id)
      }
    })
  records.changeEach('Users_Settings', ({ settings, ...others }, tenant) => {
    const healed = (settings as CustomFieldDefinition[]).map(field => {
      const name = field.selects ? 'selects' : 'checkbox'
      const options = field[name]
      if (!options) return field
      const lost = [...(held.get(`${tenant}/${field._id}`) ?? [])].filter(id => options.every(({ _id }) => _id !== id))
      const named = lost.map((_id, index) => ({ _id, name: lost.length > 1 ? `? ${index + 1}` : '?', archive: true }))
      return { ...field, [name]: [...options, ...named] }
    })
    return { ...others, settings: healed }
  })
}

/** Offers once said what a tax is today, whatever they had been calculated with. */
const withRates: Upgrade = records => {
  const rates = new Map<unknown, unknown>()
  records.readEach('taxes', ({ _id, percent }, tenant) => rates.set(`${tenant}/${_id}`, percent))
  records.changeEach<OfferRecord>('offers', (offer, tenant) => ({
    ...offer,
    products: offer.products.map(line => ({
      percent: rates.get(`${tenant}/${line.tax_type}`),
      ...line,
    })),
  }))
}

const comesTo = ({ count = 1, price = 0, total }: OfferItem, rate = 0) => lineTotal(count, price, rate) === total

/**
 * The rate that a total tells of; none where people may have typed it: a round one, or so much percent more or less. Taxes
 * change by a few points.
 */
function rateIn(line: OfferItem): number | undefined {
  const { count = 1, price = 0, total = 0, percent = 0 } = line
  const usual = lineTotal(count, price, percent)
  if (total === usual) return percent
  const halfPercents = Math.round((total / usual) * 200)
  const isTyped = total % 10 === 0 || total === roundToTwo((usual * halfPercents) / 200)
  const rate = Math.round((total / (count * price) - 1) * 100)
  return !isTyped && Math.abs(rate - percent) < 5 && comesTo(line, rate) ? rate : undefined
}

/** So many lines before and after one are of its time. */
const neighbours = 10

/**
 * Lines once got the rate that their tax has today, also those from before it was changed. They get another one only where
 * most lines of their time tell of it, by different totals. A wrong rate would do more harm than one that stays.
 */
const withFormerRates: Upgrade = records => {
  const taxes = new Map<string, { offer: string; createdAt: Date; rate: number; total?: number }[]>()
  records.readEach<OfferRecord>('offers', ({ _id: offer, products, createdAt }, tenant) => {
    for (const line of products) {
      const tax = `${tenant}/${line.tax_type}`
      const rate = line.tax_type ? rateIn(line) : undefined
      if (rate === undefined) continue
      const lines = taxes.get(tax) ?? []
      taxes.set(tax, lines)
      lines.push({ offer, createdAt, rate, total: line.total })
    }
  })
  const rates = new Map<string, number>()
  for (const [tax, lines] of taxes) {
    lines.sort((a, b) => a.createdAt.getTime() - b.createdAt.getTime())
    for (const [index, { offer, rate }] of lines.entries()) {
      const near = lines.slice(Math.max(0, index - neighbours), index + neighbours + 1)
      const alike = near.filter(line => line.rate === rate)
      if (new Set(alike.map(({ total }) => total)).size > neighbours) rates.set(`${tax}/${offer}`, rate)
    }
  }
  records.changeEach<OfferRecord>('offers', (offer, tenant) => {
    const products = offer.products.map(line => {
      const percent = rates.get(`${tenant}/${line.tax_type}/${offer._id}`)
      return percent && !comesTo(line, line.percent) && comesTo(line, percent) ? { ...line, percent } : line
    })
    return isSame(products, offer.products) ? undefined : { ...offer, products }
  })
}

/**
 * Chats once could not be read any more when their number was disconnected. Whose it was is not known: root has them
 * again.
 */
const withClosedWhatsapp: Upgrade = records => {
  const used = new Map<string, Set<string>>()
  records.readEach('wpContacts', ({ channel }, tenant) => {
    used.set(tenant, new Set([...(used.get(tenant) ?? []), String(channel)]))
  })
  records.changeEach('tenants', tenant => {
    const { channels = [] } = (tenant.wazzupSettings ?? {}) as { channels?: { from: string }[] }
    const closed = [...(used.get(tenant._id) ?? [])].filter(number => channels.every(({ from }) => from !== number))
    return closed.length > 0
      ? { ...tenant, closedWhatsapp: closed.map(from => ({ _id: from, from, users: [] })) }
      : undefined
  })
}

/**
 * Papers of closed deals once said what was true when they were printed, so they keep what is known today. Later they
 * went on naming a buyer whom somebody had corrected.
 */
const withPapers: Upgrade = records => {
  const facts = {
    contact: ['contact', 'contactname'],
    company: ['companies', 'companyname'],
    store: ['stores', 'name'],
    branch: ['branches', 'name'],
  } as const
  const names = new Map<string, string>()
  for (const [kind, field] of Object.values(facts))
    records.readEach(kind, (document, tenant) =>
      names.set(`${tenant}/${kind}/${document._id}`, String(document[field])),
    )
  const tenants = new Map<string, TenantRecord>()
  records.readEach<TenantRecord>('tenants', tenant => tenants.set(tenant._id, tenant))
  const papers = new Map<string, KeptPaper>()
  records.readEach<KeptPaper>('papers', (paper, tenant) => papers.set(`${tenant}/${paper._id}`, paper))
  const offers = new Map<string, OfferRecord[]>()
  records.readEach<OfferRecord>('offers', (offer, tenant) => {
    const key = `${tenant}/${offer.lead}`
    offers.set(key, [...(offers.get(key) ?? []), offer])
  })
  records.readEach<DealRecord>('leads', (deal, tenant) => {
    const nameOf = (kind: keyof typeof facts, id?: string) => names.get(`${tenant}/${facts[kind][0]}/${id}`)
    const place = `${tenant}/${deal._id}`
    const [sender, offered = []] = [tenants.get(tenant), offers.get(place)]
    if (sender && typeof deal.status === 'boolean')
      records.add(tenant, 'papers', paperOf(deal, offered, sender, papers.get(place), nameOf))
  })
}

/** Whose a number or an address is. */
function ownersStored(records: StoredRecords) {
  const owners = new Map<string, Customer[]>()
  for (const kind of ['contact', 'companies'])
    records.readEach<ContactRecord>(kind, ({ _id, phoneKeys = [], emails = [], company }, tenant) => {
      for (const at of new Set([...phoneKeys, ...emails.map(({ value }) => fold(value))])) {
        const place = `${tenant}/${at}`
        const ofPlace = owners.get(place) ?? []
        owners.set(place, ofPlace)
        ofPlace.push(kind === 'contact' ? { _id, at, company: company || undefined } : { _id, at })
      }
    })
  return (tenant: string) => (at: string) => owners.get(`${tenant}/${at}`) ?? []
}

/** Calls and messages once went over to whoever had the number or address later. */
const keptCustomers: Upgrade = records => {
  const ownersOf = ownersStored(records)
  for (const kind of saidKinds)
    records.changeEntries(kind, (entry, tenant) => withCustomers(kind, entry, ownersOf(tenant)))
}

const keptInChats: Upgrade = records => {
  const ownersOf = ownersStored(records)
  records.changeEach<WazzupContactRecord>('wpContacts', (chat, tenant) =>
    withCustomers(chatWays, chat, ownersOf(tenant)),
  )
}

/** A customer whom nobody answered was once lost to the company as often as phones had rung for him. */
const lostOnce: Upgrade = records => {
  const counted = new Map<string, Pick<CallRecord, '_id' | 'disposition'>>()
  const others = new Set<string>()
  records.changeEntries(Calls, (call, tenant) => {
    const { _id, callId, disposition } = call
    if (!callId || !isLostCall(call)) return call
    const place = `${tenant}/${callId}`
    const before = counted.get(place)
    const isCounted = !before || saysMore(call, before)
    if (isCounted) counted.set(place, { _id, disposition })
    if (before) others.add(`${tenant}/${isCounted ? before._id : _id}`)
    return call
  })
  if (others.size > 0)
    records.changeEntries(Calls, (call, tenant) =>
      others.has(`${tenant}/${call._id}`) ? { ...call, rangToo: true } : call,
    )
}

/**
 * Numbers of other countries were once kept without the "+" with which they were dialled. Russians dial an "8" at home, and
 * some companies a 9 for an outside line.
 */
const lacksSign = (number = '') => /^(?!8\d{10}$|90\d{9}$)\d{10}/.test(number) && cleanNumber(number).length > 9

const withSigns: Upgrade = records =>
  records.changeEntries(Calls, call => (lacksSign(call.number) ? { ...call, number: `+${call.number}` } : call))

const withOwnSign: Upgrade = records =>
  records.changeEach<UserRecord>('users', ({ profile, ...user }) =>
    lacksSign(profile.mobile) ? { ...user, profile: { ...profile, mobile: `+${profile.mobile}` } } : undefined,
  )

/** Calls once let go of a customer who was deleted, some at a time: whom they still name was known until now. */
const lettingGo: Upgrade = records => {
  const former = new Map<string, Document>()
  records.readEach('former', (document, tenant) => former.set(`${tenant}/${document._id}`, document))
  records.changeEach('deleted_customers', ({ _id }, tenant) => {
    const customer = { ...former.get(`${tenant}/${_id}`), _id, customer: 'contact' }
    records.add(tenant, 'former', customer)
    return null
  })
}

/** The last entries on these records that tell something, each record by its company and its id. */
function lastTold(records: StoredRecords, wanted: ReadonlySet<string>, tells: (entry: JournalEntry) => unknown) {
  const latest = new Map<string, JournalEntry>()
  if (wanted.size > 0)
    records.changeEntries(Journal, (entry, tenant) => {
      const place = `${tenant}/${entry.action_object}`
      const known = latest.get(place)
      if (wanted.has(place) && tells(entry) && !(known && known.createdAt > entry.createdAt)) latest.set(place, entry)
      return entry
    })
  return latest
}

/** Whoever was deleted was once known by his numbers alone. The journal tells what he was called last. */
const withFormerNames: Upgrade = records => {
  const nameless = new Set<string>()
  records.readEach('former', ({ _id, ways, name }, tenant) => {
    if (ways && !name) nameless.add(`${tenant}/${_id}`)
  })
  const latest = lastTold(records, nameless, entry => entry.action_object_name)
  records.changeEach('former', (former, tenant) => {
    const name = latest.get(`${tenant}/${former._id}`)?.action_object_name
    return name ? { ...former, name } : undefined
  })
}

/**
 * Tasks of a deleted record once stayed for those whom it was for when they were written. The journal tells whom it was
 * for in the end.
 */
const withLastGroup: Upgrade = records => {
  const left = new Set<string>()
  records.readEach<TaskRecord>('tasks', (task, tenant) => {
    if (ownersOf(task).length === 0) left.add(`${tenant}/${task._id}`)
  })
  const latest = lastTold(records, left, entry => entry.place)
  if (latest.size === 0) return
  const groups = new Map<string, string>()
  records.readEach<UserGroupRecord>('Users_Group_Settings', ({ _id, standsFor = [] }, tenant) => {
    for (const id of [_id, ...standsFor]) groups.set(`${tenant}/${id}`, _id)
  })
  records.changeEach('tasks', (task, tenant) => {
    const groupId = groups.get(`${tenant}/${latest.get(`${tenant}/${task._id}`)?.groupId}`)
    return groupId ? { ...task, groupId } : undefined
  })
}

/**
 * What brings the data folders of earlier versions up to date, by names that never change: a folder keeps the names of
 * those that are done. A field that is added to a record needs one, unless it may be missing. Add to the end; whatever
 * another branch adds meanwhile may come before or after it.
 */
export const upgrades: Record<string, Upgrade> = {
  'contacts: no deals': without('contact', 'leads'),
  'companies: no deals': without('companies', 'leads'),
  'reports: no sums': without('report', 'expenses', 'incomes'),
  'users: columns by field': records => records.changeEach('users', withColumnFields),
  'contacts: numbers without extensions': withLookups('contact'),
  'companies: numbers without extensions': withLookups('companies'),
  'files: readable names': records =>
    records.changeEach('files', file => ({ ...file, name: readableName(String(file.name)) })),
  'products: totals': records => records.changeEach<ProductRecord>('products', product => withTotals(product)),
  'users: open tasks first': records => records.changeEach('users', withOpenTasksFirst),
  'calls: on disk alone': records => records.toEntries<CallRecord>('callHistory', (call, put) => put(firstCalls, call)),
  'emails: on disk alone, their texts apart': records =>
    records.toEntries<ReceivedEmailRecord>('synced_emails', putFirstEmail),
  'tags: one of a name': oneTagOfName,
  'lists for suppliers and legal entities': ({ share }) => {
    share('legaltype', legalTypes)
    share('taxtype', taxTypes)
    share('customertype', customerTypes)
  },
  'users: no followers': without('users', 'followers'),
  'users: clean numbers': records => records.changeEach('users', withCleanNumber),
  'calls: by parts of a number': records => records.findAnew(firstCalls, Calls),
  'emails: found by the owner of their mailbox': records => {
    records.findAnew(firstEmails, IncomingEmails)
    records.findAnew(firstSentEmails, allSentEmails)
  },
  'tasks: when they were done': withFinish,
  'sms: by parts of a number': records =>
    records.findAnew({ ...SentSms, textsOf: ({ text, number }) => [text, number] }, SentSms),
  'projects: sources that are there': withLivingSource,
  'own fields: options that records hold': withLostOptions,
  'offers: rates of their taxes': withRates,
  'companies: closed numbers of WhatsApp': withClosedWhatsapp,
  'sms: ids without numbers': smsWithoutNumbers,
  'deals: papers of those that are closed': withPapers,
  'inboxes: letters that were taken for those of another mailbox': lacking('inboxes', { mayLack: true }),
  // They may lie in mails that others read.
  'logins: no old links for a new password': without('logins', 'reset'),
  'contacts: several numbers in one': withLookups('contact'),
  'companies: several numbers in one': withLookups('companies'),
  'contacts: nobody is born in the future': withPastBirthday,
  'calls and messages: whom they were with': keptCustomers,
  'chats: whom they were with': keptInChats,
  'countries: a name in each language': ({ share }) => share('countries', countries()),
  'calls: one lost customer, however many phones rang': lostOnce,
  'calls and messages: they stay with customers who are deleted': lettingGo,
  'offers: rates that their taxes had': withFormerRates,
  'deals: papers follow whoever corrects the deal': withPapers,
  'calls: numbers of other countries with their sign': withSigns,
  'emails: only those that have left count as sent': records => records.findAnew(allSentEmails, SentEmails),
  'users: numbers of other countries with their sign': withOwnSign,
  'contacts: a zero that is dialled only at home': withLookups('contact'),
  'companies: a zero that is dialled only at home': withLookups('companies'),
  'customers who are deleted: their names': withFormerNames,
  'tasks: for whom their deleted record was': withLastGroup,
}
