import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Backend } from 'backend/platform/backend'
import { ClientCompanies, Contacts } from 'backend/platform/kinds'
import { prepared } from './comparisons'

/** Customers between which everybody else is served. */
const portion = 100

const numbers = prepared('phones.number', 'digits')
const addresses = prepared('emails.value', 'folded')
const customers = [
  { kind: Contacts, texts: [prepared('contactname', 'folded'), numbers, addresses] },
  { kind: ClientCompanies, texts: [prepared('companyname', 'folded'), numbers, addresses] },
]

/** What customers are mostly searched by. The first search would hold everybody up while it works that out for all. */
export async function prepareSearches({ store, tenants }: Backend) {
  for (const tenant of tenants)
    for (const { kind, texts } of customers) {
      await nextTurn()
      if (store.isClosed) return
      for (const [place, document] of store.table<{ _id: string }>(kind, tenant).find().entries()) {
        for (const textOf of texts) textOf(document)
        if (place % portion === portion - 1) await nextTurn()
      }
    }
}
