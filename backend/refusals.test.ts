import { CallError } from 'live/CallError'
import { type Document, valueAt } from 'live/selector'
import type { Change } from 'live/server/reads'
import { encode } from 'live/wire'
import { access_fields } from 'model/accounts/accessFields'
import { methods, publications } from 'model/api'
import type { Method, Publication } from 'model/platform/contract'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { expect, test } from 'vitest'
import { demoTenant } from './demo/people'
import { ExpenseCategories, IncomeCategories } from './finance/kinds'
import { EmailTemplates, SmsTemplates } from './messaging/kinds'
import { Branches, Stores, Suppliers } from './organisation/kinds'
import { SalesGoals } from './people/kinds'
import { checkArgs } from './platform/answers'
import { allKinds, type Kind, UserGroups } from './platform/kinds'
import {
  ContactSources,
  CustomFieldsOf,
  FailReasons,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  SizeTypes,
  StoreTypes,
  Tags,
  Taxes,
} from './record/kinds'
import { Pipelines, PlanningPipelines } from './staged/kinds'
import { madeUp, openDemo } from './testing'

/**
 * Whatever the contract names is asked for here by people who have no business with it. New methods and publications
 * take part by themselves; where one fails, its message says what to mend or to add below.
 */

/** Every kind of record of the demo company has one with this id, so that any made-up argument names something real. */
const theirs = 'theirOwnRecordId1'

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

/** What everybody in a company may read. */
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
  Taxes,
  SizeTypes,
  StoreTypes,
  ExpenseCategories,
  IncomeCategories,
  Manufacturers,
  Suppliers,
  Branches,
  Stores,
  EmailTemplates,
  SmsTemplates,
  SalesGoals,
]

const confidential = 'Nobody else may read this'
const internal = 'Colleagues may read this'

const { backend, sessionOf } = await openDemo()
const { store, live } = backend
const tables = new Map(allKinds.filter(({ shared }) => !shared).map(kind => [store.table(kind, demoTenant), kind]))
const shared = new Map(allKinds.filter(({ shared }) => shared).map(kind => [store.table(kind, ''), kind]))

const ownTexts = [
  'contactname',
  'companyname',
  'leadname',
  'projectname',
  'name',
  'mission',
  'text',
  'title',
  'value',
  'pipe',
]
const seeds = [...tables].flatMap(([table, kind]) => {
  const [known] = table.find()
  const secret = readByColleagues.includes(kind) ? internal : confidential
  const texts = ownTexts.filter(name => known && typeof valueAt(known, name) === 'string')
  return known
    ? { table, record: { ...known, ...Object.fromEntries(texts.map(name => [name, secret])), _id: theirs } }
    : []
})

let changes: Change[] = []
store.onCommit(committed => changes.push(...committed))

/** The records as they were, whatever the last call did to them. */
function startAgain() {
  store.database.transaction(() => {
    for (const { table, record } of seeds) store.database.put(table, record)
  })
  changes = []
}

function argumentsFor(name: string, entry: Method | Publication) {
  const args = samples[name] ?? (madeUp(entry.args, theirs) as unknown[])
  try {
    return checkArgs(entry, args) && args
  } catch (error) {
    throw new Error(`Nothing could be made up to ask "${name}" with (${error}): add arguments to \`samples\`.`)
  }
}

/** What somebody gets: an answer, or a refusal with its reason. Anything else is a fault. */
async function ask(asks: 'call' | 'publish', name: string, entry: Method | Publication, username?: string) {
  const args = argumentsFor(name, entry)
  startAgain()
  try {
    return { answer: await live.host[asks](sessionOf(username), name, args) }
  } catch (error) {
    if (error instanceof CallError) return { refusal: error.error }
    throw error
  }
}

/** Whether a change reached into the demo company, or into the account of somebody else. */
function isTheirs({ table, id, before, after }: Change, username?: string) {
  const kind = shared.get(table as never)
  if (!kind) return true
  if (id === `demoUser${username}`) return false
  return kind.tenantPath ? [before, after].some(one => valueAt(one, kind.tenantPath!) === demoTenant) : !!before
}

const changedOthers = (username?: string) =>
  changes
    .filter(change => tables.has(change.table as never) || shared.has(change.table as never))
    .filter(change => isTheirs(change, username))
    .map(({ table, id }) => `${(tables.get(table as never) ?? shared.get(table as never))?.name} ${id}`)

const everything = [
  ...Object.entries<Method>(methods).map(([name, entry]) => ['call', name, entry] as const),
  ...Object.entries<Publication>(publications).map(([name, entry]) => ['publish', name, entry] as const),
]

test.each(everything)('%s %s: a visitor without login gets nothing', async (asks, name, entry) => {
  const { answer, refusal } = await ask(asks, name, entry)
  if (!('open' in entry && entry.open)) expect(refusal).toBe(TolvanErrorReasons.userNotLoggedIn)
  expect(encode(answer)).not.toMatch(new RegExp(`${confidential}|${internal}`))
  expect(changedOthers()).toEqual([])
})

test.each(everything)('%s %s: a person without any right reads and changes no records', async (asks, name, entry) => {
  const newcomer = 'newcomer'
  const { answer } = await ask(asks, name, entry, newcomer)
  expect(encode(answer), 'If everybody in the company may read it, add its kind to `readByColleagues`.').not.toContain(
    confidential,
  )
  if (!(name in openToColleagues))
    expect(changedOthers(newcomer), 'If everybody may do this, say why in `openToColleagues`.').toEqual([])
})

test.each(everything)('%s %s: a person of another company reaches nothing', async (asks, name, entry) => {
  const neighbour = 'neighbour'
  const { answer } = await ask(asks, name, entry, neighbour)
  expect(encode(answer)).not.toMatch(new RegExp(`${confidential}|${internal}`))
  expect(changedOthers(neighbour)).toEqual([])
})
