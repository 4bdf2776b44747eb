/*
 * Answers the publications in `framePublications` for the person in `me`, from languages and
 * colleagues to telephone settings and counts of unread mail and missed callbacks. Each feed
 * returns its rows under the name of a collection. Between calls, only the rows of colleagues are
 * kept.
 */
import { framePublications } from 'model/accounts/frame'
import { tenantRow } from 'model/accounts/tenant'
import { canSeeCallbacks } from 'model/accounts/userHelpers'
import { ColleagueRow, type UserRecord } from 'model/accounts/users'
import { clean } from 'model/platform/schema'
import { userSipSettings } from 'model/telephony/sipSettings'
import { Files } from './files/kinds'
import { closedChannels, ownChannels } from './messaging/whatsapp/chats'
import { atMostOne, feeds } from './platform/answers'
import { IncomingEmails, mailboxesOf } from './platform/correspondence'
import { Currencies, Languages } from './platform/kinds'
import { isSimulated } from './telephony/exchanges'
import { Callbacks } from './telephony/kinds'
import { softphonePath } from './telephony/softphoneLines'

/** Everybody has everybody's, so each is made once and not for each of them. */
const colleagueRows = new WeakMap<UserRecord, ColleagueRow>()
/**
 * The row is remembered for the user object itself, so a change has to bring a new object; one
 * altered in place would keep its old row. The weak map lets a row go together with its user.
 */
function colleagueRow(user: UserRecord): ColleagueRow {
  const row = colleagueRows.get(user) ?? clean(ColleagueRow, user)
  colleagueRows.set(user, row)
  return row
}

export const frameFeeds = feeds(framePublications, {
  languages: me => ({ languages: me.find(Languages) }),
  currencies: me => ({ currencies: me.find(Currencies) }),
  thisUserCompany: me => ({ companies: [{ ...tenantRow(me.tenant), publicUrl: me.backend.settings.publicUrl }] }),
  thisComaniesResponsibleUsers: me => ({ users: me.colleagues().map(colleagueRow) }),
  profileImageNavigation: me => ({ profile_images: atMostOne(me.get(Files, me.user.profile.user_photo ?? '')) }),
  userSipSettings: me => {
    const settings = userSipSettings(me.tenant, me.id)
    // Settings pass through unchanged unless they are of `sip2` and simulated. Missing settings
    // take this way too, as their provider is undefined.
    if (settings?.provider !== 'sip2' || !isSimulated(settings)) return { userSipSettings: atMostOne(settings) }
    return { userSipSettings: [{ ...settings, server: softphonePath + me.tenantId }] }
  },
  companyWazzupSettings: me => {
    const channels = [
      ...ownChannels(me).map(({ _id, from, status }) => ({ _id, from, status })),
      ...closedChannels(me).map(({ _id, from }) => ({ _id, from, isClosed: true })),
    ]
    // All channels stand in one row under the tenant's id; without channels there is no row at
    // all.
    return { userWzSettings: channels.length > 0 ? [{ _id: me.tenantId, channels }] : [] }
  },
  totalReceivedEmailsCount: me => ({
    totalReceivedEmailsCount: [
      { _id: me.id, count: me.entries(IncomingEmails).count({ key: mailboxesOf(me).map(owner => `unread ${owner}`) }) },
    ],
  }),
  totalMissedCallbacks: me => {
    // Whoever may not see callbacks still gets his row, with a count of 0.
    const missed = canSeeCallbacks(me.user, me.rights, me.tenant) ? me.find(Callbacks, ({ seen }) => !seen) : []
    return { totalMissedCallbacks: [{ _id: me.id, count: missed.length }] }
  },
})
