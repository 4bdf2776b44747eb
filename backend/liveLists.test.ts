import type { CallError } from 'live/CallError'
import { Collection } from 'live/client/Collection'
import { Subscription } from 'live/client/Connection'
import type { ServerMessage } from 'live/messages'
import type { Document } from 'live/selector'
import type { Table } from 'live/server/Table'
import { decode, encode } from 'live/wire'
import { JournalEntry } from 'model/activity/journal'
import { publications } from 'model/api'
import { defaultCurrencyId } from 'model/platform/codes'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { Journal } from './activity/kinds'
import { Contacts } from './contacts/kinds'
import { demoTenant } from './demo/people'
import { Calls } from './platform/correspondence'
import { allKinds, UserGroups, Users } from './platform/kinds'
import { everyQuestion, openDemo, type Question } from './testing'

const { backend, addKnown } = await openDemo()
const { store, live } = backend
const users = store.table(Users, '')
const groups = store.table(UserGroups, demoTenant)
/**
 * Shared kinds and the user groups are kept out of the random edits and removals. Groups change
 * only in `changeRight`, one flag at a time.
 */
const tables = allKinds
  .filter(kind => !kind.shared && kind.name !== UserGroups.name)
  .map(kind => store.table<Document>(kind, demoTenant))
const contacts = store.table(Contacts, demoTenant)
const journal = store.entries(Journal, demoTenant)
const calls = store.entries(Calls, demoTenant)

/** There are few records of each kind, so that most changes touch what somebody sees. One of each has this id. */
const known = 'knownRecord'
// Keeps the first twelve records of each table: of thirty, eighteen would go.
store.database.transaction(() => {
  for (const table of tables) {
    for (const { _id } of table.find().slice(12)) store.database.remove(table, _id)
  }
})
// Has to follow the trimming, which could otherwise remove the known records again.
addKnown(known)

// What people have open

const ever = { dateInterval: { start: new Date(0), end: new Date() } }
/**
 * Worked out once, so that the open subscription and the fresh question get exactly the same
 * arguments.
 */
const someDaysOn = new Date(Date.now() + 86_400_000 * 20)
/**
 * Each entry is the name of a publication and then its arguments. Short pages, such as the second
 * page of four calls, let records cross the edges of a page when something changes; that is where
 * an open list can most easily go astray.
 */
const lists: Question[] = [
  ['getContacts', 4, 0, { createdAt: -1 }, {}],
  ['getContacts', 4, 4, { contactname: 1 }, { checkLead: 'true' }],
  ['getContacts', 4, 2, { birthday: -1 }, { groupId: 'none' }],
  ['getContacts', 4, 0, { phones: 1 }, { phones: '05', contactname: 'a' }],
  ['getCompanies', 4, 2, { companyname: -1 }, {}],
  ['searchMainDatas', { contactname: 'a' }, 'contact', 3, 3, 3, 3],
  ['searchMainDatas', { debtStatus: true }, 'leads', 3, 3, 3, 3],
  ['searchMainDatas', { countFrom: 1 }, 'product', 3, 3, 3, 3],
  ['ModalTableProducts', {}, 5],
  ['getLeads', 4, 0, { budget: -1 }, { debtStatus: true }],
  ['getLeads', 4, 3, {}, {}],
  ['getProjects', 4, 0, { status: 1 }, {}],
  ['kanbanLead', 'demoPipeline', 'none', {}, defaultCurrencyId],
  ['kanbanProject', 'demoPlanning', 'none', {}, defaultCurrencyId],
  ['getProducts', 4, 2, { category: 1 }, {}],
  ['getProducts', 4, 0, { count: -1 }, { priceFrom: 1 }],
  ['productHistory', 1, 3, known],
  ['leadOffers', known],
  ['listTotal', 'contact', { contactname: 'a' }],
  ['listTotal', 'deal', { debtStatus: true }],
  ['offeredStock', [known]],
  ['journal', 5, 'none', '', 'none'],
  ['journal', 5, 'demoUserdemo', '01.01.2020 - 01.01.2099', known],
  ['all.expenses', { report: known }, 4, 0, { date: -1 }],
  ['all.expenses', {}, 4, 2, { amount: 1 }],
  ['all.incomes', { name: 'a' }, 4, 0, { name: 1 }],
  ['all.reports', 4, 1, {}, { title: 1 }],
  ['expenseCount', { groupId: 'none' }],
  ['expensesByName', 'a'],
  ['getTask', 4, 2, { deadline: -1 }, {}],
  ['getTask', 4, 0, {}, { done: false, responsibleUser: 'demoUserseller' }],
  ['callHistory', { searchQuery: {}, pageNum: 2, limit: 4 }],
  ['callHistory', { searchQuery: { nonRead: true, callStatus: 'incoming' }, pageNum: 1, limit: 4 }],
  ['callbackHistory', { searchQuery: { nonRead: true }, pageNum: 1, limit: 4, today: false }],
  ['callbackHistory', { searchQuery: {}, pageNum: 1, limit: 4, today: true }],
  ['receivedEmails', 4, 1, 'full', { kind: 'contact', obj_id: known }],
  ['sentEmails', 4, 2, {}],
  ['calendar-tasks', new Date(Date.now() - 86_400_000 * 20), someDaysOn, {}],
  ['calendar-tasks-profile', new Date(Date.now() - 86_400_000 * 20), someDaysOn, 'demoUserseller'],
  ['taskResponsibleUser', 'demoUserseller', new Date(Date.now() - 86_400_000 * 20), someDaysOn, undefined],
  ['thisUserCompanyAnalysis', 'seller', 4],
  ['thisUserSubscribe', 'seller', 3, 3, 3],
  ['call_statistics', { ...ever, status: 'incoming', user: 'demoUserseller' }],
  ['email_statistics', { ...ever, status: 'sent', groupOption: 'by_status' }],
  ['sms_statistics', { ...ever, status: 'sent', groupOption: 'by_users' }],
  ['category_statistics', { ...ever, object: 'contact' }],
  ['expense_statistics', { ...ever, status: 'all', groupOption: 'by_category', lead: false }],
  ['income_statistics', { ...ever, status: 'all', currency: defaultCurrencyId, lead: true }],
  ['lead_statistics', { ...ever, status: 'all', groupOption: 'by_users' }],
  ['lead_statistics', { ...ever, status: 'successful', currency: defaultCurrencyId }],
  ['pipeline_statistics', { ...ever, status: 'all' }],
  ['product_statistics', { ...ever, status: 'all', type: 1, groupOption: 'by_manufacturer' }],
  ['source_statistics', { ...ever, object: 'company', user: 'demoUserseller' }],
  ['task_statistics', { ...ever, status: 'all', groupOption: 'by_assignee' }],
  ['task_statistics', { ...ever, status: 'overdue', user: 'demoUserseller' }],
  ['editedTaskData', 'demoTask1'],
  ['kanbanLead', 'sales', 'none', {}, defaultCurrencyId],
  ['kanbanLead', known, 'none', {}, defaultCurrencyId],
  ['kanbanProject', known, 'none', {}, defaultCurrencyId],
  ['productHistory', 1, 3, 'demoProduct1'],
  ['receivedEmails', 4, 1, 'full', {}],
  ['receivedEmails', 4, 1, 'full', { kind: 'contact', obj_id: 'demoContact1' }],
  ['thisObjSms', 'contact', 'demoContact1', 4],
  ['wazzupMessages', 'demoChat1', 4],
  ['wazzupContactsByNumber', 'contact', 'demoContact1'],
  ['fieldsSettingsData', 'contact'],
  ['widgetFigures', 'wholesaleWidget', ever],
  ['dashboardKanbanLeads', 'wholesaleWidget', ever],
  ['dashboardKanbanProjects', 'fittingWidget', ever],
]
/** Every other publication is asked as shortly as it can be, which brings most. */
const others = Object.keys(publications).flatMap(publication => {
  // Takes the second question known for a publication, or the first if there is no other. A
  // publication missing from `lists` therefore needs at least one entry in `everyQuestion`.
  const [all, shortest = all] = everyQuestion(known).filter(([name]) => name === publication)
  return lists.some(([name]) => name === publication) ? [] : [shortest!]
})

const browsers = ['demo', 'manager', 'seller'].map(username => {
  const open: Subscription[] = []
  const send = (frame: string) => {
    // A frame holds one message or an array of them; `flat` makes both the same.
    for (const message of [decode(frame) as ServerMessage | ServerMessage[]].flat()) {
      // The server answers with the number given on subscribing, which is the place of the
      // subscription in `open`.
      if ('lists' in message) open[message.lists]!.receive(message.changes)
      if ('refused' in message) open[message.refused]!.refuse(message.failed as never)
    }
  }
  // Has just enough of a socket to count as open with nothing waiting to be sent; what the server
  // sends lands in `send` above.
  const session = live.connect({ readyState: 1, OPEN: 1, bufferedAmount: 0, on() {}, send } as never, 'test')
  // Set directly, in place of a login.
  session.person = { userId: `demoUser${username}`, token: '' }
  for (const [subscribe, [name, ...args]] of [...lists, ...others].entries()) {
    const collections = new Map<string, Collection>()
    // Each subscription has collections of its own, made when a list is first named, so documents
    // of one question cannot fill in for those missing from another.
    const collection = (list: string) => collections.get(list) ?? collections.set(list, new Collection()).get(list)!
    // Comes before the request is handed over, because an answer may arrive at once and looks for
    // its subscription in `open`. One is pushed per round, so the places match the numbers.
    open.push(new Subscription(name, args, { collection }, () => {}))
    session.receive(Buffer.from(encode({ subscribe, name, args })))
  }
  return { session, open }
})

/** What a long-standing subscription shows, beside what one would get that is opened now. */
function compared({ session, open }: (typeof browsers)[number]) {
  // Refusals are compared too: when a right is lost, the open list must end with the same error
  // that a new subscription would get.
  return open.map(subscription => {
    const { name, args, error, orders } = subscription
    const shows = error
      ? { refused: error.error }
      : Object.fromEntries([...orders.keys()].map(list => [list, subscription.documents(list)]))
    let fresh: object
    try {
      // Asks the host directly for the same session, past the subscriptions and whatever they have
      // gathered so far.
      fresh = live.host.publish(session, name, args)
    } catch (refusal) {
      fresh = { refused: (refusal as CallError).error }
    }
    return { asked: `${session.person?.userId}: ${name} ${encode(args)}`, shows, fresh }
  })
}

// What happens meanwhile

let state = 7
/** Gives the same numbers in every run. */
const chance = () => {
  // The product stays far below the largest integer that a number holds exactly, so nothing is
  // rounded. From 7 the first state is 7 × 48,271 = 337,897, which gives about 0.00016. The state
  // never becomes 0, so results lie strictly between 0 and 1.
  state = (state * 48_271) % 2_147_483_647
  return state / 2_147_483_647
}
/**
 * With an empty list this is undefined in spite of the type, which is why `edit` and `remove`
 * check what they drew.
 */
const oneOf = <Entry>(entries: readonly Entry[]) => entries[Math.floor(chance() * entries.length)]!

/**
 * A queue: `remove` adds at the end, and `bringBack` takes the one that has been gone longest.
 */
const removed: [Table<Document>, Document][] = []

/**
 * Called without arguments, so the defaults draw what is touched at that very moment, and later
 * defaults build on earlier ones. They see what the first happening of the same transaction has
 * already done.
 */
const happenings = {
  /** A record gets a value that another one of its kind has: a name, a date, a link, a group. */
  edit(table = oneOf(tables), [one, other] = [oneOf(table.find()), oneOf(table.find())]) {
    // The id is left out, since a changed one would make another record instead of an edit. If the
    // table is empty there is no field either, and nothing is written.
    const field = oneOf(Object.keys(other ?? {}).filter(name => name !== '_id')) as keyof Document
    if (one && other && field) store.database.put(table, { ...one, [field]: other[field] })
  },
  remove(table = oneOf(tables), document = oneOf(table.find())) {
    if (!document) return
    removed.push([table, document])
    store.database.remove(table, document._id)
  },
  bringBack() {
    // While nothing has been removed, both are undefined and the step changes nothing.
    const [table, document] = removed.shift() ?? []
    if (table && document) store.database.put(table, { ...document })
  },
  tell({ _id, contactname, groupId } = oneOf(contacts.find())) {
    const entry = { object_type: 'contact', action: 'edit', action_user: 'demoUserdemo', action_object: _id }
    store.database.put(journal, clean(JournalEntry, { ...entry, action_object_name: contactname, groupId }))
  },
  /** Somebody looks at a missed call, or another one comes. */
  call(call = oneOf(calls.newest({}, 0, 12))) {
    const isKnown = chance() < 0.5
    // With the same id the call is replaced and its mark flipped; with a plus sign added to the id
    // it is another call, and the newest.
    const changes = isKnown ? { readMissed: !call.readMissed } : { _id: `${call._id}+`, createdAt: new Date() }
    store.database.put(calls, { ...call, ...changes })
  },
  // Flags are flipped in place, so this works on a deep copy: the store learns of the change only
  // through `put`.
  changeRight(group = structuredClone(oneOf(groups.find())), entry = oneOf(group.access)) {
    // Half of the draws go to the actions and half to the fields; an entry without fields always
    // gives its actions.
    const flags = oneOf([entry.actions, entry.fields ?? entry.actions])
    const name = oneOf(Object.keys(flags))
    flags[name] = flags[name] === 1 ? 0 : 1
    store.database.put(groups, group)
  },
  // Only these two are moved, so the demo user keeps his group and stays active.
  movePerson(user = users.get(`demoUser${oneOf(['manager', 'seller'])}`)!) {
    // About one time in ten the person is made inactive, and a later move can make him active
    // again.
    const profile = { ...user.profile, groupId: oneOf(['managers', 'sellers', 'none']), isActive: chance() < 0.9 }
    store.database.put(users, { ...user, profile })
  },
}
/**
 * Drawn evenly from ten entries, so four in ten are edits and each of the others comes one time in
 * ten.
 */
const usualDay = [
  'edit',
  'edit',
  'edit',
  'edit',
  'remove',
  'bringBack',
  'tell',
  'call',
  'changeRight',
  'movePerson',
] as const

/** Of these the demo company has nothing, or nothing that hangs on the known records. */
const withoutAny = [
  'user_access',
  'profileImageNavigation',
  'thisCompanyNotes',
  'thisLeadNotes',
  'thisProjectNotes',
  'apiTokens',
  'userGoogleAPI',
  'temporaryProfileImages',
  'refusedMailboxes',
  'receivedEmail',
  'sentEmail',
  'all.salesGoal',
  'recordFiles',
  'importLogById',
  'thisContactTasks',
  'thisCompanyTasks',
  'thisLeadTasks',
  'ownCalls',
  'companyAmiConnection',
  'callHistoryByNumber',
]

// Two empty lists are always equal, so a question that finds nothing would prove nothing in the
// comparison below. This runs first, before the random changes thin out or move records.
test('people have lists open in which something stands', () => {
  const brings = browsers[0]!.open.filter(({ name, args }) => {
    const lists = Object.values(live.host.publish(browsers[0]!.session, name, args))
    return lists.some(({ length }) => length > 0)
  })
  const names = new Set(brings.map(({ name }) => name))
  // Holds in both directions: a publication that starts to bring something has to leave
  // `withoutAny`. The order counts as well and is that of `publications`.
  expect(
    Object.keys(publications).filter(name => !names.has(name)),
    'Add a question to `lists` that finds something.',
  ).toEqual(withoutAny)
})

// The four names run the same steps, but neither the store nor the random sequence is reset
// between them, so together they make 120 steps in a row.
test.each(['in the morning', 'at noon', 'in the afternoon', 'in the evening'])(
  'whatever changes %s, open lists show what a fresh subscription would bring, in the same order',
  () => {
    for (let step = 0; step < 30; step++) {
      // Two happenings share one transaction, so open lists also have to cope with changes that
      // arrive together, such as a removal and a changed right.
      const happened = [oneOf(usualDay), oneOf(usualDay)]
      store.database.transaction(() => {
        for (const name of happened) happenings[name]()
      })
      for (const browser of browsers) {
        // Whatever the session still holds back must reach the subscriptions first, or they would
        // be compared in an older state.
        browser.session.flush()
        // Arrays are compared place by place, so a right set of documents in the wrong order fails
        // too.
        for (const { asked, shows, fresh } of compared(browser))
          expect(shows, `${asked}, after step ${step}: ${happened}`).toEqual(fresh)
      }
    }
  },
)
