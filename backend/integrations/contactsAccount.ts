/*
 * Connects a user's outside account and copies its contacts here on demand. `askForContacts` gives
 * the page where he agrees, `connectContacts` trades the returned code for keys, and `synchronise`
 * uses them to fetch and copy. All of it meets in `googleapis.peopleAPI` of his own user record,
 * which holds the keys, the default fields and the latest results.
 */
import { Contacts } from 'backend/contacts/kinds'
import { authorisationPage, authorised } from 'backend/platform/authorise'
import { worksHere } from 'backend/platform/caretakers'
import { Users } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { happened } from 'backend/record/happened'
import { CallError } from 'live/CallError'
import type { UserRecord } from 'model/accounts/users'
import { ContactsAccount } from 'model/integrations/connectionMethods'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { copyContacts } from './contactCopies'
import type { ContactsService } from './contactsService'
import { contactsStandIn } from './contactsStandIn'

const service: ContactsService = contactsStandIn

const purpose = 'contacts'
const keptResults = 50

type Account = NonNullable<UserRecord['googleapis']>['peopleAPI']

const mayCopy = (me: Me) => me.needs('contacts', 'import')

/**
 * Replaces this one account and leaves the rest of `googleapis` as it is; undefined disconnects
 * it.
 */
const keep = (me: Me, peopleAPI: Account): true =>
  me.change(Users, me.id, { googleapis: { ...me.user.googleapis, peopleAPI } })

export const shownAccount = (me: Me) => {
  const account = me.user.googleapis?.peopleAPI
  if (!account) return []
  const { responsibleUser, groupId } = account.defaultFields ?? {}
  // If the chosen user no longer works here, the viewer himself is shown instead; the stored
  // choice is not changed.
  const defaultFields = { responsibleUser: worksHere(me, responsibleUser) ? responsibleUser : me.id, groupId }
  return [clean(ContactsAccount, { ...account, defaultFields, _id: me.id })]
}

export const askForContacts = (me: Me): string =>
  authorisationPage(
    mayCopy(me),
    purpose,
    `/integrations/google/auth/response?type=${purpose}`,
    me.user.emails[0]?.address,
  )

export async function connectContacts(me: Me, code: string, state: string): Promise<true> {
  const keys = await authorised(mayCopy(me), purpose, { code, state })
  return me.transaction(() => {
    const known = me.user.googleapis?.peopleAPI
    // Connecting the same account again keeps its defaults and results under the new keys. Another
    // account starts without them, since spreading false adds nothing.
    return keep(me, { ...(known?.account === keys.account && known), ...keys })
  })
}

export async function synchronise(me: Me, responsibleUser: string, groupId: string): Promise<boolean> {
  const defaultFields = { responsibleUser, groupId }
  checkLinks(mayCopy(me), Contacts, defaultFields)
  const account = me.user.googleapis?.peopleAPI
  if (!account) throw new CallError(TolvanErrorReasons.noObjectFound)
  const outside = await service.contactsOf(account)
  const { created, updated } = await copyContacts(me, outside, defaultFields)
  const isNew = created + updated > 0
  me.transaction(() => {
    if (created > 0) happened(me, { type: 'contact', action: 'import', count: created })
    // Read afresh, because fetching and copying took time; writing back the earlier `account`
    // would undo what changed meanwhile.
    const now = me.user.googleapis?.peopleAPI
    // He may have disconnected it meanwhile.
    if (!now) return
    const result = { date: new Date(), totalCount: outside.length, createdCount: created, updatedCount: updated }
    // A run that created and updated nothing leaves no entry. The newest stands first, so with 50
    // kept the next one pushes out the oldest.
    const syncResults = [...(isNew ? [result] : []), ...(now.syncResults ?? [])].slice(0, keptResults)
    keep(me, { ...now, defaultFields, syncResults })
  })
  return isNew
}

/** What was copied stays. */
export const disconnectContacts = (me: Me) => keep(me, undefined)
