/*
 * Measures the expenses of a company that has very many: first a search with its totals, then how
 * soon one person's edit shows in another's totals while a crowd has lists open. The data is
 * written by a Backend in this process, which must be closed before the server process starts on
 * the same folder. From then on everything goes over connections, as it does for real users.
 */
import { join } from 'node:path'
import { foundDemoCompany } from 'backend/demo/company'
import { demoTenant } from 'backend/demo/people'
import { Expenses } from 'backend/finance/kinds'
import { Backend } from 'backend/platform/backend'
import { rules } from 'backend/rules'
import { when } from 'mobx'
import { median, report } from './figures'
import { backendFile, end, start } from './processes'
import { signIn } from './signIn'
import { folder, settings } from './surroundings'

const expenseCount = 100_000
const listCount = 100
const newestFirst = { createdAt: -1 }

function addExpenses({ store }: Backend) {
  const table = store.table(Expenses, demoTenant)
  const expenses = table.find()
  store.database.transaction(() => {
    // Counting starts at the number of expenses already there, so the table ends with 100,000 in
    // all and the new ids begin at that number. The edits below need `benchExpense1001` to
    // `benchExpense1040`, so the demo company must have no more than 1,001 of its own.
    for (let index = expenses.length; index < expenseCount; index++) {
      const expense = expenses[index % expenses.length]!
      const createdAt = new Date(expense.createdAt.getTime() - index * 1000)
      store.database.put(table, { ...expense, _id: `benchExpense${index}`, createdAt })
    }
  })
}

/** The list of expenses with its totals, and how a change reaches all who look at theirs. */
export async function benchFinance() {
  const dataDir = join(folder, 'finance')
  const backend = new Backend({ ...settings, dataDir }, rules)
  await foundDemoCompany(backend)
  addExpenses(backend)
  backend.store.close()
  const { child: server, line: url } = await start(backendFile, [], /http\S+/, dataDir)
  const person = await signIn(url, 'demo')

  async function open(search: object) {
    const started = performance.now()
    const list = [
      person.subscribe('all.expenses', [search, 100, 0, newestFirst]),
      person.subscribe('expenseCount', [search]),
    ]
    await when(() => list.every(({ ready }) => ready))
    for (const subscription of list) subscription.stop()
    return performance.now() - started
  }
  // Not measured: it takes the cost of the first opening away from the searches that follow.
  await open({})
  // Another amount each time, so that no search repeats an earlier one and could be answered from
  // its result.
  const names = Array.from({ length: 9 }, (_, index) => ({ name: 'taksi', amount: index }))
  const times: number[] = []
  for (const search of names) times.push(await open(search))
  report(`A search among ${expenseCount} expenses, with its totals`, median(times), 'ms', 50)

  // The crowd prints `open` once all its subscriptions are ready. Its even-numbered browsers
  // search for a name, the odd ones list everything, so half of the 100 have the same totals as
  // the watcher.
  const { child: crowd } = await start('scripts/bench/crowd.ts', [url, `${listCount}`, '', 'expenses'], /open/)
  const watcher = await signIn(url, 'manager')
  const totals = watcher.subscribe('expenseCount', [{}])
  await when(() => totals.ready)
  const sum = () => JSON.stringify(totals.documents()[0])
  const changes: number[] = []
  for (let round = 1; round <= 40; round++) {
    const before = sum()
    const started = performance.now()
    // Not awaited, because the clock stops when the watcher's totals differ and not when the
    // caller has an answer. Each round edits another expense to another amount, so the sum has to
    // move; otherwise `when` would wait forever.
    void person.call('editExpense', [`benchExpense${1000 + round}`, { amount: 1_000_000 + round }])
    await when(() => sum() !== before)
    changes.push(performance.now() - started)
    // Leaves the rest of the crowd time to get its news, so that one round does not slow the next.
    await new Promise(resolve => setTimeout(resolve, 100))
  }
  report(`One change with ${listCount} such lists open, until another has its totals`, median(changes), 'ms', 50)
  for (const connection of [person, watcher]) connection.close()
  for (const child of [crowd, server]) await end(child)
}
