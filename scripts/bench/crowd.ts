// Runs in a process of its own, so that only the back-end's work counts: `crowd.ts URL COUNT` opens the contacts in so many
// browsers; with `atOnce` behind it, all of them sign in at the same moment. With `expenses` last, those are open instead.
import { when } from 'mobx'
import { signIn } from './signIn'

const newestFirst = { createdAt: -1 }

/** Ten for each browser, which looks at a list of its own. */
const subscriptionsOf = (browser: number): [name: string, ...args: unknown[]][] => [
  ['ownUser'],
  ['user_access'],
  ['thisComaniesResponsibleUsers'],
  ['tags'],
  ['fieldsSettingsData', 'contact'],
  ['getContacts', 50, 0, newestFirst],
  ['getContacts', 25, browser * 25, { contactname: 1 }],
  ['getContacts', 25, 0, newestFirst, { responsibleUser: 'demoUserseller', contactname: 'a' }],
  ['getContacts', 10, 0, newestFirst, { phones: '050' }],
  ['getCompanies', 50, 0, newestFirst],
]

const moneyOf = (browser: number): [name: string, ...args: unknown[]][] => {
  const search = browser % 2 ? {} : { name: `${browser}` }
  return [
    ['all.expenses', search, 100, 0, newestFirst],
    ['expenseCount', search],
  ]
}

const [url, count, atOnce, what] = process.argv.slice(2)
const people = what === 'expenses' ? ['demo', 'manager'] : ['demo', 'manager', 'seller', 'murad']
async function open(browser: number) {
  const connection = await signIn(url!, people[browser % people.length]!)
  const open = (what === 'expenses' ? moneyOf : subscriptionsOf)(browser).map(([name, ...args]) =>
    connection.subscribe(name, args),
  )
  await when(() => open.every(({ ready }) => ready))
}
const browsers = Array.from({ length: Number(count) }, (_, browser) => browser)
if (atOnce) await Promise.all(browsers.map(open))
else for (const browser of browsers) await open(browser)
console.log('open')
