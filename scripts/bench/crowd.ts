// Runs in a process of its own, so that only the back-end's work counts: `crowd.ts URL COUNT` opens so many subscriptions.
import { when } from 'mobx'
import { signIn } from './signIn'

const newestFirst = { createdAt: -1 }

/** What a browser on the contacts page has open; each looks at a list of its own. */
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

const [url, count] = process.argv.slice(2)
const people = ['demo', 'manager', 'seller', 'murad']
for (let browser = 0; browser < Number(count) / subscriptionsOf(0).length; browser++) {
  const connection = await signIn(url!, people[browser % people.length]!)
  const open = subscriptionsOf(browser).map(([name, ...args]) => connection.subscribe(name, args))
  await when(() => open.every(({ ready }) => ready))
}
console.log('open')
