import { randomBytes } from 'node:crypto'
import { defaultCurrencyId } from 'model/codes'
import { TenantRecord } from 'model/company'
import { clean } from 'model/schema'
import type { Backend } from '../backend'
import { Currencies, Languages, Tenants } from '../kinds'
import { hashPassword } from '../secrets'
import { addPeople, demoTenants } from './people'

/** Fills an empty back-end. Gives back the password when it had to make one. */
export async function foundDemoCompany(backend: Backend): Promise<string | undefined> {
  const given = backend.settings.demoPassword
  const password = given ?? randomBytes(9).toString('base64url')
  const hash = await hashPassword(password)
  const { database } = backend.store
  database.transaction(() => {
    const shared = (kind: Parameters<typeof backend.store.table>[0]) => backend.store.table(kind, '')
    for (const language of languages) database.put(shared(Languages), language)
    for (const currency of currencies) database.put(shared(Currencies), currency)
    for (const tenant of demoTenants(defaultCurrencyId))
      database.put(backend.store.table(Tenants, ''), clean(TenantRecord, tenant))
    addPeople(backend, hash)
  })
  return given ? undefined : password
}

const languages = [
  { _id: 'azerbaijani', attr: 'az', name: 'Azərbaycan dili' },
  { _id: 'russian', attr: 'ru', name: 'Русский' },
  { _id: 'english', attr: 'en', name: 'English' },
]

const currencies = [
  { _id: defaultCurrencyId, name: 'AZN', url: '/img/currency/azn.svg' },
  { _id: 'usDollar', name: 'USD', url: '/img/currency/usd.svg' },
  { _id: 'euro', name: 'EUR', url: '/img/currency/eur.svg' },
]
