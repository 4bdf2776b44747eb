/*
 * Describes the demo accounts, their groups and the three companies they belong to, and writes the
 * groups and accounts to the store. addPeople puts the groups into the demo company's table first,
 * then a user and a login for each person. The companies are only built by demoTenants and handed
 * to the caller. What ties these together is plain text: a user's _id is demoUser followed by the
 * username, and such _ids are written out here and in the other demo files, so a renamed user must
 * be renamed there as well.
 */
import type { Backend } from 'backend/platform/backend'
import { Logins, UserGroups, Users } from 'backend/platform/kinds'
import { newToken } from 'backend/platform/secrets'
import type { GroupAccessEntry } from 'model/accounts/groupAccess'
import { type ModuleName, modules } from 'model/accounts/rights'
import { type UserProfile, UserRecord } from 'model/accounts/users'
import { defaultCurrencyId } from 'model/platform/codes'
import { clean } from 'model/platform/schema'
import { accessRows } from 'model/salesSettings/accessRows'
import { customFieldSettings } from './customFields'
import { ownMailbox, serviceSettings } from './services'
import { ownDashboard } from './widgets'

/**
 * The company of everybody in people whose row names no other, and the owner of both user groups.
 */
export const demoTenant = 'ADemoCompany000000S'
export const otherTenant = 'AOtherCompany00000S'
const closedTenant = 'AClosedCompany0000S'

/**
 * Everything but the username ends up in the user's profile, so a row may set any profile field
 * and thereby replace a default of addPeople.
 */
interface DemoPerson extends Partial<UserProfile> {
  username: string
  firstname: string
  lastname: string
}

/** People of every kind that the system knows; their names here are their user names. */
export const people: DemoPerson[] = [
  { username: 'demo', firstname: 'Aytən', lastname: 'Nağıyeva', gender: 'female', isRoot: true, language: 'en' },
  { username: 'manager', firstname: 'Kənan', lastname: 'Rüstəmov', gender: 'male', groupId: 'managers' },
  {
    username: 'seller',
    firstname: 'Sevinc',
    lastname: 'Bayramova',
    gender: 'female',
    groupId: 'sellers',
    user_photo: 'sellerPhoto',
  },
  {
    username: 'murad',
    firstname: 'Murad',
    lastname: 'Orucov',
    gender: 'male',
    groupId: 'sellers',
    user_photo: 'muradPhoto',
  },
  { username: 'newcomer', firstname: 'Nurlan', lastname: 'İsmayılov', gender: 'male', groupId: 'none' },
  {
    username: 'former',
    firstname: 'Rəna',
    lastname: 'Əhmədova',
    gender: 'female',
    groupId: 'sellers',
    isActive: false,
  },
  { username: 'unconfirmed', firstname: 'Elçin', lastname: 'Quliyev', gender: 'male', isRoot: true, isActive: false },
  {
    username: 'unfinished',
    firstname: 'Günel',
    lastname: 'Səmədova',
    gender: 'female',
    isRoot: true,
    completedProfile: false,
  },
  {
    username: 'neighbour',
    firstname: 'Tofiq',
    lastname: 'Abdullayev',
    gender: 'male',
    isRoot: true,
    company: otherTenant,
  },
  {
    username: 'moderated',
    firstname: 'Lalə',
    lastname: 'Hacıyeva',
    gender: 'female',
    isRoot: true,
    company: closedTenant,
    companyActive: false,
  },
]

/** Who follows whom. */
const following: Record<string, string[]> = { demo: ['manager', 'seller'], manager: ['seller', 'murad'] }

/** The right to everything, less what is taken away: whole modules, or single actions and fields. */
function accessWithout(taken: Partial<Record<ModuleName, true | string[]>>): GroupAccessEntry[] {
  // Gives a copy in which the named flags are 0, or all of them for true. With ['delete'], {
  // phones: 1, delete: 1 } becomes { phones: 1, delete: 0 }. A flag that is already 0 stays so,
  // and a name that doesn't occur is passed over silently.
  const refuse = (flags: Record<string, 0 | 1>, names: true | string[]) =>
    Object.fromEntries(
      Object.entries(flags).map(([name, flag]) => [name, names === true || names.includes(name) ? 0 : flag]),
    )
  return accessRows(customFieldSettings).map(entry => {
    // Rows carry the value from modules while taken uses its keys, so the key is looked up
    // backwards. If none fits, module is undefined at run time and the row is left as it is.
    const module = (Object.keys(modules) as ModuleName[]).find(name => modules[name] === entry.type)!
    const names = taken[module]
    if (!names) return entry
    // One list serves both actions and fields, so a name is refused wherever it occurs. Rows
    // without fields keep that value. The cast is needed because Object.fromEntries loses the
    // names of the keys.
    return {
      ...entry,
      actions: refuse(entry.actions, names),
      fields: entry.fields && refuse(entry.fields, names),
    } as GroupAccessEntry
  })
}

/**
 * The _ids are what people give as groupId. Managers lose nothing and have showAll for calls set
 * to 1 explicitly; sellers lose every flag of expenses but only single ones elsewhere.
 */
const groups = [
  {
    _id: 'managers',
    name: 'Menecerlər',
    access: accessWithout({}).map(entry =>
      entry.type === modules.calls ? { ...entry, actions: { ...entry.actions, showAll: 1 as const } } : entry,
    ),
  },
  {
    _id: 'sellers',
    name: 'Satış',
    access: accessWithout({
      contacts: ['phones', 'delete', 'import'],
      deals: ['pipe'],
      expenses: true,
      dashboard: ['showCompanyDashboard'],
    }),
  },
]

/**
 * Every account gets the same password hash, so one password opens them all. The hash must be
 * ready made: it is stored as given.
 */
export function addPeople({ store }: Backend, passwordHash: string) {
  // Bound because put is called on its own below and would otherwise lose its this.
  const put = store.database.put.bind(store.database)
  for (const group of groups) put(store.table(UserGroups, demoTenant), group)
  for (const [index, { username, ...profile }] of people.entries()) {
    // The spread of profile must stay after the defaults: it is how neighbour gets another company
    // and former gets isActive false. The index makes the mobile numbers differ, ending in 10 to
    // 19. Accounts are 400 days old, older than the oldest legal entity at 390.
    const user = clean(UserRecord, {
      _id: `demoUser${username}`,
      username,
      emails: [{ address: `${username}@tolvan.example`, verified: true }],
      profile: {
        mobile: `5001400${10 + index}`,
        company: demoTenant,
        language: 'az',
        isActive: true,
        completedProfile: true,
        refreshToken: newToken(),
        ...profile,
      },
      settings: { notifications: {}, ...(username === 'demo' && { dashboardSettings: ownDashboard }) },
      email_settings: username === 'demo' ? ownMailbox() : undefined,
      following: following[username]?.map(followed => `demoUser${followed}`),
      createdAt: new Date(Date.now() - 400 * 86_400_000),
    })
    put(store.table(Users, ''), user)
    // The login shares the user's _id, which connects the two, and keeps the password hash out of
    // the user record. It starts without sessions.
    put(store.table(Logins, ''), { _id: user._id, password: passwordHash, sessions: [] })
  }
}

/**
 * The owner is demoUserdemo unless the caller sets parent_id after the spread, as the other two
 * companies do.
 */
const tenant = (_id: string, name: string) => ({
  _id,
  name,
  currency: defaultCurrencyId,
  parent_id: 'demoUserdemo',
  profile: { type: 'trade', email: 'office@tolvan.example', mainMobile: '0125550123' },
})

/** The file comes with the company's other files. */
export const logoId = 'demoLogo'
/**
 * The profile is copied too; replacing it by one with only a logo would drop the type, email and
 * phone.
 */
const withLogo = (made: ReturnType<typeof tenant>) => ({ ...made, profile: { ...made.profile, logo: logoId } })

/**
 * There is no entry for 13:00. Weekdays 1 to 5 share this one array, so changing it for one day
 * changes it for all.
 */
const workingHours = ['09:00', '10:00', '11:00', '12:00', '14:00', '15:00', '16:00', '17:00']

/**
 * A function, since newToken is called anew each time: two calls give companies with different
 * keys, so use one result wherever they have to agree. nextExtension2 has no userId and so belongs
 * to nobody.
 */
export const demoTenants = () => [
  {
    ...withLogo(tenant(demoTenant, 'Xəzər Ticarət')),
    bankRequisite: { bankname: 'Xəzər Bank', bankvoen: '1400140011' },
    pulpalSettings: { key: newToken(), salt: newToken(), merchantId: '140014', deliveryToken: newToken() },
    callbackSettings: {
      widgetId: 'demoCallbackWidget',
      pageUrls: ['https://xezerticaret.example/'],
      assigned: [{ userId: 'demoUsermanager', online: true }],
      widgetHeader: { az: 'Sizə zəng edək?', en: 'Shall we call you?', ru: 'Вам перезвонить?' },
      schedule: Object.fromEntries([1, 2, 3, 4, 5].map(weekday => [weekday, workingHours])),
      active: true,
    },
    ...serviceSettings(),
  },
  {
    ...tenant(otherTenant, 'Qonşu Servis'),
    parent_id: 'demoUserneighbour',
    sipSettings: {
      provider: 'sip1',
      apiusername: 'qonsu-servis',
      apisecret: newToken(),
      apiWebhookToken: newToken(),
      identities: [
        { _id: 'nextExtension1', username: '101', secret: newToken(), userId: 'demoUserneighbour' },
        { _id: 'nextExtension2', username: '102', secret: newToken() },
      ],
    },
  },
  { ...tenant(closedTenant, 'Yoxlanılan MMC'), parent_id: 'demoUsermoderated' },
]
