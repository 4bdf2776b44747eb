import {
  Contact_Category,
  Currencies,
  Fail_Reason,
  Taxes,
  Tenants,
  User_Groups_Data,
  Users,
  Users_Companies_Categories,
  Users_Contact_Categories_Local,
  Users_Contact_Sources,
} from 'client/platform/collections'
import { login } from 'client/platform/login'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { fullName } from 'model/accounts/userHelpers'
import { builtInSources } from 'model/platform/codes'

// Names behind the ids that records hold, in the current language. Somebody's subscription has to bring the lists.

/** Empty for nobody. */
export function personName(id: string | undefined): string {
  if (!id || id === 'none') return ''
  const person = Users.get(id)
  return person ? fullName(person) : t('deleted_user')
}

/** Who is preset where something follows from a record of this person: himself, unless he has left. */
export const personAfter = (id = ''): string => (Users.get(id)?.profile.isActive ? id : (login.userId ?? ''))

/** What a category of contacts or companies is called: one of the service's, or of the company's own. */
export const categoryName = (id = ''): string =>
  Contact_Category.get(id)?.name ??
  Users_Contact_Categories_Local.get(id)?.value ??
  Users_Companies_Categories.get(id)?.value ??
  ''

export const sourceName = (id = ''): string => Users_Contact_Sources.get(id)?.value ?? builtInSources[id] ?? ''

/** Who can see a record. */
export const userGroupName = (id = 'none'): string =>
  !id || id === 'none' ? t('company.herkes') : (User_Groups_Data.get(id)?.name ?? '')

/** What amounts are in that say nothing else; empty until the company has arrived. */
export const ownCurrency = (): string => Tenants.findOne()?.currency ?? ''

export const currencyName = (id = ''): string => Currencies.get(id)?.name ?? ''

export interface NamedPlace {
  name: string
  settings?: { active?: boolean | undefined }
}

/** A store or a branch; one that is not active says so. */
export const placeText = ({ name, settings }: NamedPlace): string =>
  settings?.active === false ? `${name} (${t('product.statusInactive')})` : name

/** With its rate of today, or the one that an offer was calculated with. */
export const taxName = (id = '', percent = Taxes.get(id)?.percent ?? 0): string =>
  `${Taxes.get(id)?.name ?? ''} (${numberText(percent)}%)`

export const failReasonName = (id = ''): string => Fail_Reason.get(id)?.name ?? ''

export const genderName = (gender: string | undefined): string =>
  gender === 'male' ? t('accounts.male') : gender === 'female' ? t('accounts.female') : ''

/** The first of many names, which may have commas, and how many there are besides. */
export function firstOf(names: readonly string[]): string {
  const others = names.length - 5
  return names.slice(0, 5).join('; ') + (others > 0 ? ` +${others}` : '')
}
