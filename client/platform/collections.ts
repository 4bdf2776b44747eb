import { Collection } from 'live/client/Collection'
import type { Document } from 'live/selector'
import type { CountRecord } from 'model/calls'
import type { TenantRow, UserSipSettings, UserWazzupSettings } from 'model/company'
import type { UserAccessRecord } from 'model/groupAccess'
import { alphabetKey } from 'model/letters'
import type { TaskReminderRow } from 'model/notifications'
import type { CurrencyRecord, LanguageRecord, NotificationRecord } from 'model/reference'
import type { ColleagueRow, UserRecord } from 'model/users'

const collections = new Map<string, Collection>()

/** The local collection that publications fill under this name. */
export function collectionNamed(name: string): Collection {
  const known = collections.get(name)
  if (known) return known
  const collection = new Collection({ textOrder: alphabetKey })
  collections.set(name, collection)
  return collection
}

const collection = <Doc extends Document>(name: string) => collectionNamed(name) as unknown as Collection<Doc>

/** Colleagues with what everybody may know of them; the signed-in person's own document is whole. */
export const Users = collection<ColleagueRow & Partial<UserRecord>>('users')
export const User_Acces = collection<UserAccessRecord>('user_access')
/** The company that the person works for; the companies that it sells to are in `Organization`. */
export const Companies = collection<TenantRow>('companies')
export const SipSettings = collection<UserSipSettings>('userSipSettings')
export const WzSettings = collection<UserWazzupSettings>('userWzSettings')
export const Languages = collection<LanguageRecord>('languages')
export const Currencies = collection<CurrencyRecord>('currencies')
export const TotalReceivedEmailsCount = collection<CountRecord>('totalReceivedEmailsCount')
export const TotalMissedCallbacks = collection<CountRecord>('totalMissedCallbacks')
export const Notify_Navbar = collection<NotificationRecord>('notify_navbar')
export const NotifyTask = collection<TaskReminderRow>('notify_task')
