import type { Document } from 'live/selector'
import type { Keys } from 'live/server/Table'
import type { PushAddress } from 'model/accounts/accounts'
import type { ModuleName } from 'model/accounts/rights'
import { type TenantRecord, tenantSecrets } from 'model/accounts/tenant'
import type { UserRecord } from 'model/accounts/users'
import { userSecrets } from 'model/accounts/users'
import { fold } from 'model/platform/letters'
import type { CurrencyRecord, LanguageRecord, TranslatedRecord } from 'model/platform/reference'
import type { UserGroupRecord } from 'model/record/dictionaries'

/** A kind of record: where it is stored, and who reaches it. */
export interface Kind<Doc extends Document> {
  name: string
  /** One table for all tenants. */
  shared?: boolean
  /** Where such a record names the tenant that alone reaches it. */
  tenantPath?: string
  /**
   * Records carry a user group that alone may see them. `withOwner`: they go with the record that they hang on, and the
   * group decides only where there is none.
   */
  guarded?: boolean | 'withOwner'
  /** Such records may belong to a `project`. Then only those who see it see them, and whoever looks after one or made it. */
  ofProject?: boolean
  /** Nobody sees such a record without the right to the module. */
  module?: ModuleName
  /** What records are looked up by besides their own fields. */
  keys?: Keys
  /** Of these keys, two records may not have the same one. */
  unique?: string
  /** Fields that say one thing together, such as an amount and its currency: nobody changes one under somebody else. */
  together?: readonly (readonly string[])[]
  /** Paths whose texts are encrypted on disk. */
  secrets?: readonly string[]
  /** Which records its fields name, besides those that most records name. A path may lead through lists. */
  links?: Links
  /** Only kinds on disk have it, which `me.entries` reaches. */
  keysOf?: never
  /** Never filled; ties the record's type to the kind. */
  record?: Doc
}

/** The kinds that a field names: a category may be one of the service's or one of the company's own. */
export type Links = Record<string, readonly Kind<Document>[]>

export interface Guarded {
  groupId?: string
  responsibleUser?: string
  followers?: string[]
  /** Who made it; products call him `userId`. */
  author?: string
  userId?: string
}

export const isOfGroup = ({ groupId }: Guarded) => !!groupId && groupId !== 'none'

/**
 * Who sees a record whatever his group. Whoever makes one that can be followed does so, until he has enough of it; then he
 * is one of the others.
 */
export const seenByAnyway = ({ responsibleUser, followers, author, userId }: Guarded) => [
  responsibleUser,
  ...(followers ?? [author, userId]),
]

/** Records that are not for everybody, and who sees them whatever his group. */
export const groupKeys = {
  isOfGroup: (record: Guarded) => (isOfGroup(record) ? [true] : []),
  seenByAnyway: (record: Guarded) => (isOfGroup(record) ? seenByAnyway(record) : []),
}

/** Where records carry a user group, somebody has to say whether it keeps others out. */
type Options<Doc extends Document> = Omit<Kind<Doc>, 'name' | 'record'> &
  (Doc extends { groupId?: unknown } ? Required<Pick<Kind<Doc>, 'guarded'>> : unknown)

/** Every kind that a room has defined. */
export const allKinds: Kind<Document>[] = []

/** Defines a kind: `kind<VehicleRecord>('vehicles', { guarded: true })`, in `kinds.ts` of its room. */
export function kind<Doc extends Document>(
  name: string,
  ...[options]: Doc extends { groupId?: unknown } ? [Options<Doc>] : [Options<Doc>?]
): Kind<Doc> {
  const made: Kind<Doc> = { name, ...options }
  allKinds.push(made as unknown as Kind<Document>)
  return made
}

/** Where push messages reach the browser, or the phone app, that is signed in. They end with the login. */
export interface PlayerIds {
  web?: PushAddress
  mobile?: string
}

/** What an account proves itself with; apart from the user document, so that no publication can carry it. */
export interface LoginRecord {
  _id: string
  password?: string
  /** Hashes of the tokens that browsers stay signed in with. `used` is missing until a browser comes back another day. */
  sessions: { token: string; since: Date; used?: Date; playerIds?: PlayerIds }[]
  lastLogin?: Date
  /** What the programs sign in with that he lets in, as hashes. */
  apiTokens?: { _id: string; name: string; token: string }[]
  /** With the address that its link went to. */
  reset?: { token: string; until: Date; address?: string }
  /** `isSent`: by a mail server, and not only into the outbox. */
  verify?: { token: string; address: string; isSent?: boolean }
}

/** What somebody may sign in with, in whatever letters he types it. */
const loginNames = ({ username, emails }: UserRecord) => [
  ...new Set([username, ...emails.map(({ address }) => address)].map(fold)),
]

// Shared by all companies

export const Logins = kind<LoginRecord>('logins', { shared: true })
/** What the push services of browsers know this installation by. */
export const PushKeys = kind<{ _id: string; publicKey: string; privateKey: string }>('push_keys', {
  shared: true,
  secrets: ['privateKey'],
})
export const Users = kind<UserRecord>('users', {
  shared: true,
  tenantPath: 'profile.company',
  keys: { loginNames },
  unique: 'loginNames',
  secrets: userSecrets,
})
export const Tenants = kind<TenantRecord>('tenants', {
  shared: true,
  tenantPath: '_id',
  secrets: tenantSecrets,
})
export const Languages = kind<LanguageRecord>('languages', { shared: true })
export const Currencies = kind<CurrencyRecord>('currencies', { shared: true })
export const Countries = kind<TranslatedRecord>('countries', { shared: true })
export const Industries = kind<TranslatedRecord>('industries', { shared: true })
export const ContactCategories = kind<TranslatedRecord>('contact_category', { shared: true })
export const LegalTypes = kind<TranslatedRecord>('legaltype', { shared: true })
export const TaxTypes = kind<TranslatedRecord>('taxtype', { shared: true })
export const CustomerTypes = kind<TranslatedRecord>('customertype', { shared: true })

// A company's own

export const UserGroups = kind<UserGroupRecord>('Users_Group_Settings')
/** Calls that take long, until they are through. */
export const UnfinishedCalls = kind<{ _id: string; userId: string; name: string; args: unknown[] }>('unfinished_calls')
