import { setImmediate as nextTurn } from 'node:timers/promises'
import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import { Deals } from 'backend/deals/kinds'
import { Expenses, Incomes } from 'backend/finance/kinds'
import type { Backend } from 'backend/platform/backend'
import { CompanyMe } from 'backend/platform/me'
import { Projects } from 'backend/projects/kinds'
import type { Question } from 'model/record/figures'
import { figuresOf } from './figures'
import { orderBy } from './lists'
import { numbersAt, wordsAt } from './texts'

const reach = [numbersAt('phones.number'), wordsAt('emails.value')]
/** Whoever calls or writes is looked up by them. */
const ways = ['phoneKeys', 'addresses']
const kinds = [
  { kind: Contacts, name: 'contactname', texts: reach, keys: ways },
  { kind: ClientCompanies, name: 'companyname', texts: reach, keys: ways },
  { kind: Deals, name: 'leadname' },
  { kind: Projects, name: 'projectname' },
  { kind: Expenses, name: 'name' },
  { kind: Incomes, name: 'name' },
]

/** What dashboards and statistics begin with: sums of this month, in the company's own currency. */
function usualFigures(currency: string | undefined): Question[] {
  const period = { start: new Date(), end: new Date() }
  const search = { currency }
  return [
    ...(['all', 'open', 'successful', 'failed'] as const).map(tab => ({ of: 'deals' as const, tab, period, search })),
    { of: 'deals', tab: 'successful', group: 'by_users', period, search },
    { of: 'deals', tab: 'all', group: 'by_status', period, search: { ...search, webform: 'any' } },
    { of: 'incomes', tab: 'all', period, search },
    { of: 'expenses', tab: 'all', period, search },
  ]
}

/**
 * The orders in which customers, deals and money are mostly shown, what they are mostly searched by and what they come to,
 * after a start. The first to ask for it would hold everybody up while it is worked out for all.
 */
export async function prepareLists(backend: Backend) {
  const { store, tenants } = backend
  for (const tenant of tenants) {
    for (const { kind, name, texts = [], keys = [] } of kinds) {
      await nextTurn()
      if (store.isClosed) return
      const table = store.table<{ _id: string }>(kind, tenant)
      for (const sort of [orderBy('createdAt', -1), orderBy(name, 1)])
        while (!table.prepareOrder(sort)) await nextTurn()
      for (const textOf of [wordsAt(name), ...texts]) while (!table.prepareTexts(textOf)) await nextTurn()
      for (const key of keys) while (!table.prepareLookUp(key)) await nextTurn()
    }
    const company = new CompanyMe(backend, tenant)
    for (const question of usualFigures(company.tenant.currency)) {
      await nextTurn()
      if (store.isClosed) return
      figuresOf(company, question)
    }
  }
}
