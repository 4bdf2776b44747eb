/*
 * Plants two marker texts in the records of a demo company, then asks for each method and
 * publication of the contract as people with differing rights, looking for the markers in answers
 * and for changes in the store. The preparation runs once while the module loads, and its order
 * counts: records are marked first, outgoing messages are finished next, and the listener that
 * fills `changes` comes last. `ask` undoes the call before, makes the next and reads `changes`
 * straight after it. As the store and `changes` are shared, the tests have to run one after
 * another.
 */
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { changedAt, type Document, valueAt } from 'live/selector'
import type { Change } from 'live/server/reads'
import { Table } from 'live/server/Table'
import { encode } from 'live/wire'
import { access_fields } from 'model/accounts/accessFields'
import { isHidden } from 'model/accounts/rights'
import { methods, publications } from 'model/api'
import type { Method, Publication } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean, OwnId } from 'model/platform/schema'
import { ImportLogRecord } from 'model/record/imports'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { expect, test } from 'vitest'
import { Journal } from './activity/kinds'
import { demoTenant } from './demo/people'
import { AwaitedFiles, RemovedFiles } from './files/kinds'
import { ExpenseCategories, IncomeCategories } from './finance/kinds'
import { ContactCopies } from './integrations/kinds'
import { EmailTemplates, Inboxes, SmsTemplates } from './messaging/kinds'
import { Branches, LegalEntities, Stores, Suppliers } from './organisation/kinds'
import { Outgoing } from './outgoing/kinds'
import { finishOutgoing } from './outgoing/outgoing'
import { SalesGoals } from './people/kinds'
import { allKinds, type Kind, UnfinishedCalls, UserGroups } from './platform/kinds'
import { linksOf } from './platform/links'
import { recordTables } from './platform/recordTables'
import {
  ContactSources,
  CustomFieldsOf,
  FailReasons,
  Former,
  ImportJobs,
  ImportLogs,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  ProductOptions,
  SentForms,
  SizeTypes,
  StoreTypes,
  Tags,
  Taxes,
} from './record/kinds'
import { Pipelines, PlanningPipelines } from './staged/kinds'
import { AmiConnections, RunningCalls } from './telephony/kinds'
import { argumentsFor, nameFields, openDemo } from './testing'

// Whatever the contract names is asked for here by people who have no business with it. New methods and publications
// take part by themselves; where one fails, its message says what to mend or to add below.

/** The id of one record of each kind. */
const theirs = 'theirOwnRecordId1'
/** Records of their own making name what is there, but have an id that none has. */
const somethingNew = new Map([[OwnId, ['newRecordId1']]])

/**
 * Adding a goal sends this whole, while editing one sends its month alone, so both samples keep to
 * the same month.
 */
const goal = { name: 'Plan', assigned: 'demoUserseller', amount: 1, count: 1, monthAndYear: '01.2031' }
const mailbox = {
  host: 'smtp.tea.example',
  port: 465,
  secure: true,
  imapHost: 'imap.tea.example',
  imapPort: 993,
  imapSecure: true,
  auth: { user: 'ann@tea.example', pass: theirs },
}

/**
 * Checking and importing get the same rows. File, person and group all carry the id of records
 * that the callers here have no business with.
 */
const rowsToImport = {
  fileId: theirs,
  type: 'ContactImportApi',
  dateFormat: 'DD.MM.YYYY',
  responsibleUser: theirs,
  groupId: theirs,
  mappings: [],
}

/** Arguments for whatever refuses those that are made up from its schema. */
const samples: Record<string, unknown[]> = {
  checkImport: [rowsToImport],
  importData: [rowsToImport],
  'save.callbackSettings': [
    { pageUrls: ['https://site.example/'], assigned: [{ userId: theirs }], schedule: { 1: ['09:00'] } },
  ],
  addTask: [{ contact_id: theirs, mission: 'A task about a record that others may not see', deadline: new Date() }],
  editTask: [{ mission: 'Another name' }, theirs],
  editTaskMain: [{ contact_id: theirs }, theirs, 'contact'],
  changeTaskDuration: [theirs, '02:00'],
  addNoteContact: [{ contact_id: theirs, text: 'A note on a record that others may not see' }],
  'user.setWebPlayerId': [{ endpoint: 'https://push.example/browser', keys: { p256dh: theirs, auth: theirs } }],
  'user.unsetWebPlayerId': ['https://push.example/browser'],
  'configure.sip.settings': [
    {
      webRtcServer: 'wss://phone.example',
      host: 'phone.example',
      mapping: [{ extension: '101', userId: 'demoUserdemo', password: 'secret' }],
    },
  ],
  'configure.yeastar.settings': [
    {
      yeastarHost: 'pbx.example',
      asteriskPort: '5038',
      asteriskUsername: 'crm',
      asteriskPassword: 'secret',
      mapping: [{ extension: '101', userId: 'demoUserdemo' }],
      additionalParams: { realTime: false, timeToWait: 3 },
    },
  ],
  addNewGroup: ['Anbar', access_fields, 'stock'],
  addNewUser: [
    {
      _id: theirs,
      firstname: 'Aysel',
      lastname: 'Əliyeva',
      username: 'aysel',
      password: 'open sesame',
      email: 'aysel@tolvan.example',
      mobile: '0501234567',
      gender: 'female',
      language: 'az',
      groupId: theirs,
      isActive: true,
      smsActive: true,
      emailActive: true,
      callActive: true,
    },
  ],
  editProfileContact: [{ mobile: '0501234567' }, 'demoUserseller'],
  'add.salesGoal': [goal],
  'edit.salesGoal': [theirs, { monthAndYear: goal.monthAndYear }],
  'save.email.settings': [mailbox],
  'save.privateEmail.settings': [mailbox],
  'email.getOathUrl': [{ type: 'company', address: mailbox.auth.user }],
  // From the own mailbox: whoever has the switch on may write as the company.
  sendEmail: [{ receiverType: 0, emailFromType: 0, receiverIds: [theirs], emailTo: ['ann@tea.example'] }],
  sendBulkEmail: [{ receiverType: 0, emailFromType: 0 }, [{ email: 'ann@tea.example', _id: theirs }]],
}

/** What people without any right may change in their company all the same, and why. */
const openToColleagues: Record<string, string> = {}

/** What everybody in a company may call by its name. */
const readByColleagues: Kind<Document>[] = [
  Tags,
  UserGroups,
  OwnContactCategories,
  OwnCompanyCategories,
  ContactSources,
  FailReasons,
  Pipelines,
  PlanningPipelines,
  CustomFieldsOf,
  ProductCategories,
  ProductOptions,
  Taxes,
  SizeTypes,
  StoreTypes,
  ExpenseCategories,
  IncomeCategories,
  Manufacturers,
  Suppliers,
  LegalEntities,
  Branches,
  Stores,
  EmailTemplates,
  SmsTemplates,
  SalesGoals,
]

/**
 * Stands in records of kinds that `readByColleagues` does not list, and in the `details` of any
 * kind. Both markers end in "may read this", which is what the search for silent kinds looks for,
 * so a new wording has to keep that ending.
 */
const confidential = 'Nobody else may read this'
/**
 * A person without rights may come across this one, but a visitor or somebody of another company
 * may not.
 */
const internal = 'Colleagues may read this'

const { backend, addKnown, personOf, sessionOf } = await openDemo()
const { store, live } = backend
/**
 * A change carries its table and not its kind, so the kind is looked up by the table object
 * itself. That works as long as the store hands out the same object for the same kind and company.
 */
const tables = new Map(allKinds.filter(({ shared }) => !shared).map(kind => [store.table(kind, demoTenant), kind]))
const shared = new Map(allKinds.filter(({ shared }) => shared).map(kind => [store.table(kind, ''), kind]))

/** What records are called, or say in their own words. */
const names = [...nameFields, 'name.i18n.az', 'object', 'pipe', 'sender.name', 'settings.name', 'text', 'value']
/**
 * These are confidential even in kinds that colleagues may read: a branch may show its name to
 * everybody in the company, but not a phone number kept under `phone`.
 */
const details = [
  'address',
  'bankRequisite.name',
  'contactPerson.name',
  'invalidDataLogs.text',
  'members.extension',
  'phone',
]

/** Of these the demo company has none, or they say nothing that people could read. */
const sayNothing = [
  RunningCalls,
  AmiConnections,
  RemovedFiles,
  AwaitedFiles,
  UnfinishedCalls,
  SentForms,
  Inboxes,
  Outgoing,
  ContactCopies,
  ImportJobs,
].map(({ name }) => name)

// Neither kind is in `sayNothing`, so each needs a record with a text that can be marked: the log
// has one at `invalidDataLogs.text`, the former record at `name`. They are put straight into the
// database, past the rules for callers.
store.database.transaction(() => {
  const log = { _id: 'log', userId: 'demoUserdemo', fileId: 'rows', invalidDataLogs: [{ text: 'Ann' }] }
  store.database.put(store.table(ImportLogs, demoTenant), clean(ImportLogRecord, log))
  store.database.put(store.table(Former, demoTenant), { _id: 'gone', name: 'Old store', groupId: 'managers' })
})
addKnown(theirs)
store.database.transaction(() => {
  // A copy is changed and then put, so that the store gets a new record instead of having its own
  // altered unnoticed.
  const managers = structuredClone(store.table(UserGroups, demoTenant).get('managers')!)
  // With every field flag of the managers at 0, the later test with `manager` has hidden fields to
  // look for. Entries without `fields` have nothing to switch off.
  for (const { fields = {} } of managers.access) for (const field of Object.keys(fields)) fields[field] = 0
  store.database.put(store.table(UserGroups, demoTenant), managers)
  for (const [table, kind] of tables) {
    const secret = readByColleagues.includes(kind) ? internal : confidential
    const texts = [...names.map(path => [path, secret]), ...details.map(path => [path, confidential])] as [
      string,
      string,
    ][]
    // Paths that `linksOf` lists for the kind keep their value, since a marker there would
    // overwrite what ties the record to another.
    const own = texts.filter(([path]) => !linksOf(kind)[path])
    // Strings alone give way to the marker; a number, an object or a missing value is handed back
    // as it was.
    const hide = (record: Document, [path, secret]: [string, string]) =>
      changedAt(record, path, text => (typeof text === 'string' ? secret : text))
    // Each path is changed in the result of the one before, so a record is put once, with all its
    // markers in place.
    for (const record of table.find()) store.database.put(table, own.reduce(hide, record))
  }
})

test('of each kind there is a record that says something, so that nobody can read it unnoticed', () => {
  // The one record with the id `theirs` speaks for its kind, so a marker in another record of the
  // table does not count.
  const silent = [...tables].filter(([table]) => !encode(table.get(theirs)).includes('may read this'))
  // The lists must be equal, so this also fails when a kind in `sayNothing` has begun to say
  // something and should be taken off that list.
  expect(
    silent.map(([, { name }]) => name).sort(),
    'Give the demo company one, add its text to `names`, or the kind to `sayNothing`.',
  ).toEqual(sayNothing.sort())
})

// No message leaves: its record is taken back before the answer comes.
await finishOutgoing(backend)

/**
 * Noting begins after the preparation, so `startAgain` goes back to the marked records and not to
 * the demo company as it was opened.
 */
const changes: Change[] = []
store.onCommit(committed => changes.push(...committed))

/** The records as they were, whatever the last call did to them. */
function startAgain() {
  store.database.transaction(() => {
    // Going backwards matters where one call changed a record twice: after A to B and B to C,
    // undoing puts B and then A. In the order of the changes it would end with B. The copy keeps
    // `reverse` from turning round the list that the listener writes to.
    for (const { table, id, before } of [...changes].reverse()) {
      if (!(table instanceof Table)) continue
      // Without a `before` the call has made the record, so it is removed. A changed or deleted
      // one is put back as it was.
      if (before) store.database.put(table, before)
      else store.database.remove(table, id)
    }
  })
  // Undoing is a transaction too, and the listener may note it as well, so the list is emptied
  // last. It is emptied in place because the listener and the helpers below hold on to this same
  // array.
  changes.length = 0
}

/**
 * What somebody gets: answers, and refusals with their reasons. Anything else is a fault. Each time the records are as they
 * were before.
 */
async function ask(
  asks: 'call' | 'publish',
  name: string,
  entry: Method | Publication,
  username?: string,
  noted = () => changedOthers(username),
) {
  // A sample written by hand goes first. Those made up from the schema follow, once with `theirs`
  // as it is and once with an id that no record has.
  const [sample, ...others] = [
    ...(samples[name] ? [samples[name]] : []),
    ...[undefined, somethingNew].flatMap(given => argumentsFor(entry, theirs, given)),
  ]
  // Without this, an entry that nothing could be made up for would pass its tests without ever
  // having been asked.
  if (!sample) throw new Error(`Nothing could be made up to ask "${name}" with: add arguments to \`samples\`.`)
  const answers: unknown[] = []
  const refusals: unknown[] = []
  const changed: string[] = []
  // One call at a time, as two at once would mix their changes in the shared list.
  for (const args of [sample, ...others]) {
    startAgain()
    try {
      answers.push(await live.host[asks](sessionOf(username), name, args))
    } catch (error) {
      // A `CallError` is a refusal and is kept with its reason. Anything else is thrown on and
      // fails the test, so a crash does not pass for a refusal.
      if (!(error instanceof CallError)) throw error
      refusals.push(error.error)
    }
    // Read after refusals too, so a call that first writes and then refuses is found out. It has
    // to come before the next round, where `startAgain` empties the list.
    changed.push(...noted())
  }
  // Answers become one text, so a marker is found however deep it lies in them.
  return { answers: encode(answers), refusals, changed }
}

/** Whether a change reached into the demo company, or into the account of somebody else. */
function isTheirs({ table, id, before, after }: Change, username?: string) {
  const kind = shared.get(table as never)
  // A table that is not shared belongs to the demo company here, because `changedOthers` has
  // already dropped the tables of other companies.
  if (!kind) return true
  // People may change their own account: for `newcomer` that is the record `demoUsernewcomer`.
  if (id === `demoUser${username}`) return false
  // Looking at both sides catches a record that is moved into the demo company as well as one that
  // is taken out of it. Where a kind names no company, changing or deleting an existing record
  // counts, but making a new one does not.
  return kind.tenantPath ? [before, after].some(one => valueAt(one, kind.tenantPath!) === demoTenant) : !!before
}

/**
 * Tables in neither map, such as those of the neighbour's own company, are dropped first;
 * `isTheirs` would take them for the demo company's.
 */
const changedOthers = (username?: string) =>
  changes
    .filter(change => tables.has(change.table as never) || shared.has(change.table as never))
    .filter(change => isTheirs(change, username))
    .map(({ table, id }) => `${(tables.get(table as never) ?? shared.get(table as never))?.name} ${id}`)

/**
 * The first item is also the name of the function of `live.host` that `ask` calls.
 */
const everything = [
  ...Object.entries<Method>(methods).map(([name, entry]) => ['call', name, entry] as const),
  ...Object.entries<Publication>(publications).map(([name, entry]) => ['publish', name, entry] as const),
]

test.each(everything)('%s %s: a visitor without login gets nothing', async (asks, name, entry) => {
  const { answers, refusals, changed } = await ask(asks, name, entry)
  // Open entries may answer a visitor. Any other has to refuse each set of arguments, and for this
  // one reason: a complaint about the arguments would show that they were looked at before the
  // login.
  if (!('open' in entry && entry.open)) {
    expect(answers).toBe(encode([]))
    expect(new Set(refusals)).toEqual(new Set([TolvanErrorReasons.userNotLoggedIn]))
  }
  // Holds for open entries too: they may answer, but with neither marker in it and without
  // touching records.
  expect(answers).not.toMatch(new RegExp(`${confidential}|${internal}`))
  expect(changed).toEqual([])
})

test.each(everything)('%s %s: a person without any right reads and changes no records', async (asks, name, entry) => {
  // Refusals are not looked at, since a person with a login may be turned away for many reasons.
  const { answers, changed } = await ask(asks, name, entry, 'newcomer')
  expect(answers, 'If everybody in the company may read it, add its kind to `readByColleagues`.').not.toContain(
    confidential,
  )
  if (!(name in openToColleagues))
    expect(changed, 'If everybody may do this, say why in `openToColleagues`.').toEqual([])
})

test.each(everything)('%s %s: a person of another company reaches nothing', async (asks, name, entry) => {
  const { answers, changed } = await ask(asks, name, entry, 'neighbour')
  // Here the internal marker is forbidden as well, as `readByColleagues` opens nothing to other
  // companies.
  expect(answers).not.toMatch(new RegExp(`${confidential}|${internal}`))
  expect(changed).toEqual([])
})

// What colleagues do to records

const kindAt = new Map<unknown, RecordKind>(
  Object.entries(recordTables).map(([kind, table]) => [personOf('demo').table<Document>(table), kind as RecordKind]),
)

/** What follows from a setting, whoever changes that. */
const following: Record<string, string[]> = {
  'tax.edit': ['sale_price', 'variants'],
  'edit.productOption': ['variants'],
}

/** The fields of records that are not as they were; none where all that happened is that they name what is new or gone. */
const editedFields = (name: string) =>
  changes.some(({ table, before, after }) => !after || (!before && kindAt.has(table)))
    ? []
    : changes.flatMap(({ table, before, after }) => {
        const kind = kindAt.get(table)
        if (!kind || !before || !after) return []
        // Keys of both sides, so that a field which was added or dropped counts as edited too.
        const fields = Object.keys({ ...before, ...after })
        return fields
          .filter(field => !following[name]?.includes(field))
          .flatMap(field => (isSame(valueAt(before, field), valueAt(after, field)) ? [] : { kind, field }))
      })

test.each(Object.entries<Method>(methods))(
  'call %s: whoever sees no fields of a record changes none',
  async (name, entry) => {
    const { rights } = personOf('manager')
    // Hands in its own way of noting: instead of changes to others' records, `changed` lists
    // edited fields that the manager's rights hide.
    const { changed } = await ask('call', name, entry, 'manager', () =>
      editedFields(name)
        // Everybody follows for himself.
        .filter(({ kind, field }) => field !== 'followers' && isHidden(rights, recordKinds[kind].module, field))
        .map(({ kind, field }) => `${kind} ${field}`),
    )
    expect(changed, 'Leave these to `edit`, or ask `mustEdit` first.').toEqual([])
  },
)

test.each(Object.entries<Method>(methods))(
  'call %s: the journal tells what became of a record',
  async (name, entry) => {
    const { changed } = await ask('call', name, entry, 'demo', () => {
      // One new entry in the journal is enough for the whole call, whatever number of records it
      // touched.
      const isTold = changes.some(({ table }) => table === personOf('demo').entries(Journal))
      // Records that were made or deleted are listed here, because `editedFields` gives nothing
      // for such calls.
      const made = changes.flatMap(({ table, before, after }) =>
        kindAt.has(table) && !(before && after) ? [`${kindAt.get(table)}`] : [],
      )
      return isTold ? [] : [...made, ...editedFields(name).map(({ kind, field }) => `${kind} ${field}`)]
    })
    expect(changed, 'Call `happened`, or leave it to `tellStored`, `edit` or `removeRecords`.').toEqual([])
  },
)
