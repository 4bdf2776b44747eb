import { accountOf } from 'backend/accounts/accounts'
import type { Backend } from 'backend/platform/backend'
import { Logins, Tenants, Users } from 'backend/platform/kinds'
import { newToken } from 'backend/platform/secrets'
import { currencies } from 'backend/platform/sharedLists'
import { TenantRecord } from 'model/accounts/tenant'
import { UserRecord } from 'model/accounts/users'
import { newId, newTenantId } from 'model/platform/ids'
import { languageCodes } from 'model/platform/reference'
import { clean, email, record, text } from 'model/platform/schema'
import { z } from 'zod'
import { addFirstDay } from './firstDay'
import { addSharedLists } from './sharedLists'

/** What only people know of a new company. */
export const NewCompany = record({
  name: text(),
  firstname: text(),
  lastname: text(),
  address: email({ max: 100 }),
  language: z.enum(languageCodes),
  currency: z.enum(currencies.map(({ _id }) => _id)),
  /** The hash of the token with which the owner chooses a password. */
  reset: text(),
})
export type NewCompany = z.infer<typeof NewCompany>

/** Why a company cannot be founded, for whoever asked for it. */
export class FoundingRefused extends Error {}

/** So many days has the owner to choose a password; after that, "Forgot password?" gives him another link. */
const resetDays = 7

export function foundCompany(backend: Backend, wish: NewCompany) {
  const { store } = backend
  store.database.transaction(() => {
    const { name, firstname, lastname, address, language, currency, reset } = wish
    // Whoever founded it may have been ended before he could say so.
    if (store.table(Logins, '').lookUp('reset.token', reset).length > 0) return
    addSharedLists(store)
    if (accountOf(backend, address))
      throw new FoundingRefused(`${address} has an account already. "Forgot password?" gives a new link`)

    const company = newTenantId()
    const owner = clean(UserRecord, {
      _id: newId(),
      username: address,
      emails: [{ address, verified: false }],
      profile: {
        firstname,
        lastname,
        mobile: '',
        company,
        language,
        isActive: true,
        completedProfile: true,
        isRoot: true,
        refreshToken: newToken(),
      },
      settings: { notifications: {} },
    })
    const tenant = { _id: company, name, currency, parent_id: owner._id, profile: { type: 'trade' } }
    const until = new Date(Date.now() + resetDays * 86_400_000)
    store.database.put(store.table(Tenants, ''), clean(TenantRecord, tenant))
    store.database.put(store.table(Users, ''), owner)
    store.database.put(store.table(Logins, ''), { _id: owner._id, sessions: [], reset: { token: reset, until } })
    addFirstDay(store, company, language)
  })
}
