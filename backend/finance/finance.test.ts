/*
 * Plays the finance calls and feeds against one demo backend and looks at what is stored and what
 * each person is told. All tests share that backend and run in order: records such as the expense
 * taxi and the reports open and trip are used again further down. Rights taken away with refuse
 * are not given back, so later tests expect answers without those figures. A test that is moved or
 * run alone may therefore fail.
 */
import { Journal } from 'backend/activity/kinds'
import { Deals, Offers } from 'backend/deals/kinds'
import { mayOpen } from 'backend/files/attachments'
import { Files } from 'backend/files/kinds'
import { Currencies, Users } from 'backend/platform/kinds'
import { Projects } from 'backend/projects/kinds'
import { openDemo } from 'backend/testing'
import { FileRecord } from 'model/files/fileRecords'
import { ReportRecord } from 'model/finance/finance'
import { clean } from 'model/platform/schema'
import { expect, test } from 'vitest'
import { Expenses, Incomes, Reports } from './kinds'

const { personOf, callAs, publishTo, refuse } = await openDemo()
const root = personOf('demo')
const manager = personOf('manager')
const currencyNamed = (name: string) => root.find(Currencies, { name })[0]!._id
const [azn, usd] = [currencyNamed('AZN'), currencyNamed('USD')]
/**
 * A date without a time is read as midnight UTC, so the day does not depend on the time zone of
 * the machine.
 */
const date = new Date('2025-03-04')
/**
 * The fields come last and so replace any default. The name is the id unless a test gives another,
 * which the search for Sirr names further down relies on.
 */
const expense = (_id: string, fields: object = {}) => ({
  _id,
  name: _id,
  amount: 12.5,
  currency: azn,
  date,
  category: 'travel',
  ...fields,
})
const income = (_id: string, fields: object = {}) => ({ _id, name: _id, amount: 30, currency: azn, date, ...fields })
const report = (_id: string, fields: object = {}) => ({ _id, title: _id, startDate: date, endDate: date, ...fields })
/**
 * Only the record of a file. It begins as temp, so a test can tell from temp turning false that an
 * expense has taken it.
 */
const picture = (_id: string) =>
  clean(FileRecord, {
    _id,
    collection: 'expense_images',
    name: 'a.png',
    size: 1,
    temp: true,
    user_id: root.id,
    company_id: root.tenantId,
    versions: {},
  })

interface Answer {
  // biome-ignore lint/suspicious/noExplicitAny: the lists of any publication
  [list: string]: any[]
}
/**
 * The cast gives up the types of the publications: a misspelt list name shows only at run time, as
 * undefined.
 */
const ask = (who: string, name: string, ...args: unknown[]) => publishTo(who, name, ...args) as unknown as Answer

test('an expense whose form comes twice is one, with the corrections of the second', async () => {
  await callAs('demo', 'addExpense', expense('taxi'))
  await callAs('demo', 'addExpense', expense('taxi', { amount: 15 }))
  // The second call changes 12.5 to 15 on the same record, and the journal still has one entry, so
  // the repeat counts neither as a new expense nor as an edit.
  expect(root.wants(Expenses, 'taxi')).toMatchObject({ amount: 15, author: root.id })
  expect(root.entries(Journal).lookUp('taxi')).toHaveLength(1)
})

test('the money of a project is in its currency; its incomes are payments that all who see it see', async () => {
  const [project] = root.find(Projects)
  // The helpers send AZN, so the project needs another currency to show which of the two wins.
  root.transaction(() => root.change(Projects, project!._id, { currency: usd }))
  const ofProject = { project: project!._id, groupId: 'managers' }
  await callAs('demo', 'addExpense', expense('flight', ofProject))
  await callAs('demo', 'addIncome', income('firstPart', { ...ofProject, type: 'payment' }))
  // Without a project there is nothing to pay for, so the type payment is stored as income. The
  // group managers sent with firstPart likewise becomes none, since a payment is seen with its
  // project.
  await callAs('demo', 'addIncome', income('deposit', { type: 'payment' }))
  expect(root.wants(Expenses, 'flight').currency).toBe(usd)
  expect(root.wants(Incomes, 'firstPart')).toMatchObject({ currency: usd, type: 'payment', groupId: 'none' })
  expect(root.wants(Incomes, 'deposit').type).toBe('income')
  // The currency in the edit is passed over without an error, while the amount beside it goes
  // through.
  await callAs('demo', 'editExpense', 'flight', { currency: azn, amount: 7 })
  expect(root.wants(Expenses, 'flight')).toMatchObject({ currency: usd, amount: 7 })
})

test('a project keeps the currency of its money and of its deal; a reopened deal keeps that of what was paid', async () => {
  // The project must belong to no deal, so that the first refusal can come only from the income
  // booked on it.
  const offered = new Set(root.find(Deals).map(({ project_id }) => project_id))
  const project = root.find(Projects, { status: null }).find(({ _id }) => !offered.has(_id))!
  root.transaction(() => root.change(Projects, project._id, { currency: azn }))
  const change = (currency: string) => callAs('demo', 'editProjectName', 'Terrace', project._id, 100, currency)
  await callAs('demo', 'addIncome', income('deposited', { project: project._id, type: 'payment' }))
  expect(() => change(usd)).toThrow()
  // Sending the currency it already has is no change, so the new name and budget are stored
  // although money is booked.
  change(azn)
  expect(root.wants(Projects, project._id)).toMatchObject({ projectname: 'Terrace', budget: 100, currency: azn })

  // A deal with offers might be held to its currency by these; one without leaves the paid project
  // as the only reason to refuse.
  const offers = new Set(root.find(Offers).map(({ lead }) => lead))
  const { _id: lead } = root.find(Deals, { status: null }).find(({ _id }) => !offers.has(_id))!
  root.transaction(() => root.change(Deals, lead, { project_id: project._id, currency: azn }))
  const refused = expect.objectContaining({ error: 'project.currencyStays' })
  expect(() => callAs('demo', 'editLeadName', 'Terrace', lead, 100, usd)).toThrow(refused)
  const offer = { _id: 'inDollars', name: '0001', lead, currency: usd, products: [] }
  expect(() => callAs('demo', 'add.offer', offer)).toThrow(refused)

  // The copy has the same currency but a new id, so no income names it. With the deal moved there,
  // the change to USD goes through and takes the project along.
  root.transaction(() => {
    root.insert(Projects, { ...project, _id: 'unpaid' })
    root.change(Deals, lead, { project_id: 'unpaid' })
  })
  callAs('demo', 'editLeadName', 'Terrace', lead, 100, usd)
  expect(root.wants(Projects, 'unpaid').currency).toBe(usd)
  const ofDeal = expect.objectContaining({ error: 'project.currencyOfDeal' })
  // The other way round is refused: a project with a deal cannot leave the deal's currency by
  // itself, even when nothing is paid.
  expect(() => callAs('demo', 'editProjectName', 'Terrace', 'unpaid', 100, azn)).toThrow(ofDeal)
})

test('the money of a project is seen by those who see the project, also when one of them is gone', async () => {
  // Root holds every personal role and nobody follows, so whether the manager sees the project
  // hangs on its group alone.
  const theirs = { _id: 'secret', responsibleUser: root.id, author: root.id, followers: [] }
  root.transaction(() => root.insert(Projects, { ...root.find(Projects)[0]!, ...theirs }))
  const hide = (groupId: string) => root.transaction(() => root.change(Projects, 'secret', { groupId }))
  root.transaction(() => root.change(Users, manager.id, { following: [root.id] }))
  // Puts six answers into one text and picks out the names, so a leak in any field counts. The
  // typed word sirr is in small letters and does not match the pattern itself. Without a hit match
  // gives null, hence the empty list.
  const tells = () =>
    JSON.stringify([
      ask('manager', 'all.incomes', {}, 100, 0, {}),
      ask('manager', 'all.expenses', {}, 100, 0, {}),
      ask('manager', 'incomesByName', 'sirr'),
      ask('manager', 'expensesByName', 'sirr'),
      ask('manager', 'journal', 100, 'none', '', 'none'),
      ask('manager', 'allNotify', 100),
    ]).match(/Sirr\w+/g) ?? []
  const count = () => ask('manager', 'incomeCount', {}).income_count![0].count

  hide('sellers')
  // Earlier tests left incomes that the manager sees, so the counts are compared with this number
  // and not with zero.
  const before = count()
  // The money itself is open to all with group none; what hides it can only be the project.
  const secret = { project: 'secret', groupId: 'none' }
  for (const name of ['SirrA', 'SirrB', 'SirrC']) await callAs('demo', 'addIncome', income(name, secret))
  await callAs('demo', 'addExpense', expense('SirrD', secret))
  expect([tells(), count()]).toEqual([[], before])
  expect(ask('manager', 'this.income', 'SirrA').this_income).toEqual([])
  hide('none')
  // A name turns up in several feeds, so the set counts it once: three incomes and one expense
  // make 4. The income count rises by 3, as SirrD is an expense.
  expect([new Set(tells()).size, count()]).toEqual([4, before + 3])
  hide('sellers')
  // Deleting leaves traces, for example in the journal, and these must stay as hidden as the
  // record was.
  await callAs('demo', 'deleteIncomes', ['SirrA'])
  expect([tells(), count()]).toEqual([[], before])
  // With the project gone its group can no longer be looked up there, yet SirrC and SirrD must not
  // come into view.
  await callAs('demo', 'removeProject', 'secret')
  await callAs('demo', 'deleteIncomes', ['SirrB'])
  expect([tells(), count()]).toEqual([[], before])
  // A seller still gets the income, so it is hidden from outsiders and not lost with the project.
  expect(personOf('seller').get(Incomes, 'SirrC')?.amount).toBe(30)
})

test('the payment that completes a project is booked with it, once, or not at all', async () => {
  const running = { started: true, status: null }
  const [project, waiting] = root.find(Projects, running)
  // A project that has not started cannot be completed, which makes the payment tooEarly fail.
  root.transaction(() => root.change(Projects, waiting!._id, { started: false }))
  // The inner project is the id taken from the second argument and hides the outer record of the
  // same name.
  const pay = (_id: string, { _id: project }: { _id: string }, complete?: true) =>
    callAs('demo', 'addIncome', income(_id, { project, type: 'payment', complete }))
  const status = () => root.wants(Projects, project!._id).status
  await pay('lastPart', project!)
  expect(status()).toBe(null)
  // The answer got lost, and the box was ticked before the form went out again.
  for (let times = 0; times < 2; times++) await pay('lastPart', project!, true)
  // The first repeat completes the project although the income was already stored; the second
  // finds it completed and must not throw.
  expect(status()).toBe(true)
  expect(() => pay('tooEarly', waiting!, true)).toThrow()
  // The refused completion takes the payment with it: neither is stored without the other.
  expect(root.get(Incomes, 'tooEarly')).toBeUndefined()
})

test('others find the expenses of a group neither in list, totals, search and suggestions nor by address', async () => {
  const search = { name: 'gizli' }
  await callAs('demo', 'addExpense', expense('hidden', { name: 'Gizli otel', groupId: 'sellers' }))
  // Four ways to the same expense: the list, the count, the suggestions and the page by its id.
  const found = (who: string) => [
    ask(who, 'all.expenses', search, 10, 0).expense!.length,
    ask(who, 'expenseCount', search).expense_count![0].count,
    ask(who, 'expensesByName', 'gizli').expense_names!.length,
    ask(who, 'this.expense', 'hidden').this_expense!.length,
  ]
  // The ones prove that gizli does find the expense, so the zeros of the manager come from the
  // group and not from a search without hits.
  expect(found('demo')).toEqual([1, 1, 1, 1])
  expect(found('manager')).toEqual([0, 0, 0, 0])
  expect(() => callAs('manager', 'editExpense', 'hidden', { amount: 1 })).toThrow()
})

test('the page of one’s own payment names no project that one does not see, and keeps its currency', async () => {
  const project = root.find(Projects, { status: null })[0]!
  // Being responsible for the income lets the manager open it even after the project moves out of
  // sight.
  await callAs('demo', 'addIncome', income('ofHidden', { project: project._id, responsibleUser: manager.id }))
  root.transaction(() =>
    root.change(Projects, project._id, {
      groupId: 'sellers',
      responsibleUser: root.id,
      author: root.id,
      followers: [],
    }),
  )
  const [opened] = ask('manager', 'this.income', 'ofHidden').this_income!
  // The page still learns that there is a project, because the currency is then fixed, but not
  // which one.
  expect(opened).toMatchObject({ isOfProject: true, project: undefined, projectName: undefined })
  // Searching the whole answer also catches the id in fields that the check above does not name.
  expect(JSON.stringify(ask('manager', 'this.income', 'ofHidden'))).not.toContain(project._id)
})

test('edits leave alone what others have changed, and reports that the person does not see', async () => {
  const ofSellers = { groupId: 'sellers' }
  // The manager sees open and other, while closed belongs to the sellers.
  for (const each of [report('open'), report('other'), report('closed', ofSellers)])
    await callAs('demo', 'addReport', each, [], [])
  await callAs('demo', 'addExpense', expense('shared', { report: ['open', 'closed'], description: 'first' }))
  const [opened] = ask('manager', 'this.expense', 'shared').this_expense!
  expect(opened.report).toEqual(['open'])
  await callAs('demo', 'editExpense', 'shared', { amount: 99 })
  // The last argument is what the manager's form showed. From open to other means taking out open
  // and adding other; closed was never shown, so it stays, and the result is closed and other.
  await callAs('manager', 'editExpense', 'shared', { report: ['other'], description: undefined }, { report: ['open'] })
  const after = root.wants(Expenses, 'shared')
  // The amount 99 came from someone else in between and survives, because the manager's edit does
  // not send it. A field sent as undefined is emptied.
  expect(after).toMatchObject({ amount: 99, description: undefined })
  expect([...after.report!].sort()).toEqual(['closed', 'other'])
})

test('a report does not end before it begins, also where only one of its days is changed', async () => {
  // One day of 86,400,000 milliseconds before the start.
  const earlier = new Date(date.getTime() - 86_400_000)
  expect(() => callAs('demo', 'addReport', report('short', { endDate: earlier }), [], [])).toThrow()
  await callAs('demo', 'addReport', report('short'), [], [])
  // Only the end is sent, so it has to be compared with the stored start.
  expect(() => callAs('demo', 'editReport', 'short', { endDate: earlier }, [], [])).toThrow()
  await callAs('demo', 'editReport', 'short', { startDate: earlier }, [], [])
})

test('a photo stays until an edit without it is stored', async () => {
  root.transaction(() => root.insertMissing(Files, [picture('receipt00001'), picture('receipt00002')]))
  await callAs('demo', 'addExpense', expense('dinner', { image: 'receipt00001' }))
  // The expense still names the photo, so this call must leave it: the form may yet be closed
  // without saving.
  await callAs('demo', 'removeImageExp', 'receipt00001')
  expect(root.get(Files, 'receipt00001')?.temp).toBe(false)
  // There is no category gone, so the whole edit fails, and the old photo must not have been
  // deleted on the way.
  expect(() => callAs('demo', 'editExpense', 'dinner', { image: 'receipt00002', category: 'gone' })).toThrow()
  expect(root.get(Files, 'receipt00001')).toBeDefined()
  await callAs('demo', 'editExpense', 'dinner', { image: 'receipt00002' })
  // Once the edit is stored the old photo goes and the new one is no longer temp.
  expect([root.get(Files, 'receipt00001'), root.get(Files, 'receipt00002')?.temp]).toEqual([undefined, false])
})

test('the balance counts all that a report holds, in each currency, and no figure that the person may not see', async () => {
  const advances = [
    { value: 60, currency: azn },
    { value: 5, currency: usd },
  ]
  await callAs('demo', 'addReport', report('trip', { advances }), [], [])
  // The manager cannot see this expense of the sellers, yet its 100 counts in the balance of a
  // report that he sees.
  await callAs('demo', 'addExpense', expense('hotel', { amount: 100, report: ['trip', 'open'], groupId: 'sellers' }))
  await callAs('demo', 'addIncome', income('refund', { report: ['trip'] }))
  const balance = () => ask('manager', 'reportBalance', 'trip').report_balance
  expect(balance()).toEqual([
    { _id: 'AZN', expense: 100, income: 30, advance: 60 },
    { _id: 'USD', expense: 0, income: 0, advance: 5 },
  ])
  refuse('managers', 'incomes', 'show')
  // The income is left out and not given as 0, which would be a false figure.
  expect(balance()![0]).toEqual({ _id: 'AZN', expense: 100, advance: 60 })
})

test('what is taken out of a report, or left by a deleted one, stays where it is otherwise', async () => {
  // Of the two only hotel is in the report, so one record is changed; taxi is passed over without
  // an error.
  expect(await callAs('demo', 'changeExpensesReport', ['hotel', 'taxi'], 'trip')).toBe(1)
  expect(root.wants(Expenses, 'hotel').report).toEqual(['open'])
  // The second round adds hotel to a report that already has it: the journal gets another edit,
  // but the expense does not name trip twice.
  for (let times = 0; times < 2; times++)
    await callAs('demo', 'editReport', 'trip', { description: 'Two days' }, ['hotel'], [])
  expect(
    root
      .entries(Journal)
      .lookUp('trip')
      .map(({ action }) => action),
  ).toEqual(['add', 'edit', 'edit'])
  expect(root.wants(Expenses, 'hotel').report).toEqual(['open', 'trip'])
  // The same id given twice is deleted and counted once.
  expect(await callAs('demo', 'deleteReports', ['trip', 'trip'])).toBe(1)
  expect(root.get(Reports, 'trip')).toBeUndefined()
  expect(root.wants(Expenses, 'hotel').report).toEqual(['open'])
  // The helper gives no number, so the report got one when it was added.
  expect(clean(ReportRecord, root.wants(Reports, 'open')).number).toMatch(/^\w{3}-\w{3}$/)
})

test('without the right to amounts there are no totals, neither of a list nor of a report', () => {
  const totals = () => ask('manager', 'expenseCount', {}).expense_count![0]
  const balance = () => ask('manager', 'reportBalance', 'open').report_balance
  expect(totals().expenses).toHaveProperty(azn)
  // Only hotel is left in this report, hence 100. There is no income figure because an earlier
  // test took that right from the managers.
  expect(balance()).toEqual([{ _id: 'AZN', expense: 100, advance: 0 }])
  refuse('managers', 'expenses', 'amount')
  expect(balance()).toEqual([])
  // The number of expenses may still be told; the sums by currency are missing altogether.
  expect(totals()).toEqual({ _id: 'expense', count: expect.any(Number) })
})

test('whoever may not see the projects of expenses does not find them by the deals of these either', () => {
  const search = () => ask('manager', 'expenseCount', { lead: 'demoDeal1' })
  // Shows that the filter works before the right is gone, so the error below can only come from
  // the refusal.
  expect(search).not.toThrow()
  refuse('managers', 'expenses', 'project')
  // An error and not an empty result: a count of 0 would look like a true answer.
  expect(search).toThrow('search.filterOutdated')
})

test('a receipt is open to those who may see the receipts of expenses', () => {
  root.transaction(() => root.insert(Files, picture('receipt')))
  // Nothing is awaited here, so the expense has to be stored by the time the call returns.
  callAs('demo', 'addExpense', expense('receipted', { image: 'receipt' }))
  const opens = () => mayOpen(personOf('manager'), root.wants(Files, 'receipt'))
  expect(opens()).toBe(true)
  refuse('managers', 'expenses', 'image')
  expect(opens()).toBe(false)
})

test('only who may see what a project is worth learns whether it is paid', () => {
  const { _id } = root.find(Projects, { status: null, groupId: 'none' }).find(({ budget }) => budget > 0)!
  // A budget of a billion is far above what has been paid, so the answer 1 stands for a project
  // not yet paid.
  root.transaction(() => root.change(Projects, _id, { budget: 1e9 }))
  expect(callAs('demo', 'checkPaymentStatus', _id)).toBe(1)
  refuse('managers', 'projects', 'budget')
  // The same unpaid project gives 0 to someone who may not see the budget.
  expect(callAs('manager', 'checkPaymentStatus', _id)).toBe(0)
})
