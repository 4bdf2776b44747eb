/*
 * Adds and removes employees, gives and takes administrator rights, and lets people follow each
 * other. Rights and removal share the guard another, and call mustKeepRoot behind their change
 * because it judges the state that is left. Adding checks the form both before and after the wait
 * for the password hash. Removal hands a list of small changes and a last step to lasting, and the
 * account itself goes in that last step.
 */
import { changePassword, closeAccount } from 'backend/accounts/accounts'
import { Notifications } from 'backend/activity/kinds'
import { Widgets } from 'backend/dashboards/kinds'
import { takeFiles } from 'backend/files/attachments'
import { dropFiles, ownUpload } from 'backend/files/files'
import { UnfinishedCalls, Users } from 'backend/platform/kinds'
import { checkLinks, departures } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { hashPassword, passwordTurns } from 'backend/platform/secrets'
import { happened } from 'backend/record/happened'
import { ImportJobs } from 'backend/record/kinds'
import { leaveQueues } from 'backend/telephony/phone'
import { CallError } from 'live/CallError'
import { fullName } from 'model/accounts/userHelpers'
import { UserRecord } from 'model/accounts/users'
import type { NewEmployee } from 'model/people/account'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { mustBeFree, mustKeepRoot } from './accountRules'
import { comingGoalsOf } from './goals'
import { SalesGoals } from './kinds'

/** The account can be used at once. */
export async function addEmployee(me: Me, employee: NewEmployee): Promise<true> {
  const { _id, username, email, password, ...profile } = employee
  // The first run refuses before the costly hash is made; the second, in the transaction, sees
  // what others have stored meanwhile.
  const check = () => {
    // With the _id given, a form sent again does not collide with the account it made the first
    // time.
    mustBeFree(me.needsRoot(), { username, email, mobile: profile.mobile }, _id)
    checkLinks(me, Users, { profile })
  }
  check()
  const hash = await passwordTurns.take(me.id, () => hashPassword(password))
  return me.transaction(() => {
    check()
    // Sent again after a lost answer, perhaps with corrections.
    const sent = me.get(Users, _id)
    // Only an account made by the same person, with the same username and no administrator rights,
    // is taken for an earlier sending. Otherwise an id in use goes on to insert, which refuses it.
    const isSentAgain = sent?.username === username && sent.profile.parent_id === me.id && !sent.profile.isRoot
    // A second sending keeps settings and other outer fields, but replaces addresses and the whole
    // profile. The parent_id written here is what isSentAgain compares next time.
    const user = clean(UserRecord, {
      ...(isSentAgain ? sent : { _id, username, settings: { notifications: {} } }),
      emails: [{ address: email, verified: false }],
      profile: { ...profile, company: me.tenantId, parent_id: me.id, completedProfile: true },
    })
    // Called for its refusal alone: the photo must be an upload of the person who sends the form.
    if (profile.user_photo) ownUpload(me, 'profile_images', profile.user_photo)
    takeFiles(me, Users, isSentAgain ? sent : undefined, user)
    if (isSentAgain) me.change(Users, _id, user)
    else {
      me.insert(Users, user)
      happened(me, { type: 'user', action: 'add', name: fullName(user) })
    }
    // This runs for a second sending too, so a corrected password takes effect.
    changePassword(me.backend, _id, hash)
    return true
  })
}

/** Nobody takes rights or the account from himself. */
function another(me: Me, user: UserRecord | undefined): UserRecord {
  me.needsRoot()
  // An unknown person and oneself get the same error.
  if (!user || user._id === me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  return user
}

export function makeRoot(me: Me, username: string, isRoot: boolean): true {
  const { _id, profile } = another(me, me.colleague(username))
  if (profile.isRoot === isRoot) return true
  me.change(Users, _id, { profile: { ...profile, isRoot } })
  mustKeepRoot(me)
  happened(me, { type: 'user', action: 'edit', name: fullName({ profile }) })
  return true
}

/** His records stay and go on to name him, as do his goals up to this month: what was sold is compared with them. */
export const removeEmployee = lasting('removeUser', (me, id: string) => {
  const user = another(me, me.get(Users, id))
  return {
    // These are functions, not yet carried out; lasting decides when they run.
    changes: () => [
      () => leaveQueues(me, id),
      ...comingGoalsOf(me, id).map(
        ({ _id }) =>
          () =>
            me.remove(SalesGoals, _id),
      ),
      ...departures(me, id),
      ...me.lookUp(Notifications, 'userId', id).map(
        ({ _id }) =>
          () =>
            me.remove(Notifications, _id),
      ),
    ],
    last() {
      // Calls and imports are looked up in the last step, so those begun while the changes ran are
      // found as well.
      for (const { _id } of me.find(UnfinishedCalls, { userId: id })) me.remove(UnfinishedCalls, _id)
      for (const { _id, request } of me.find(ImportJobs, { userId: id })) {
        me.remove(ImportJobs, _id)
        dropFiles(me, 'import_files', [request.fileId])
      }
      takeFiles(me, Users, user)
      for (const { _id } of me.lookUp(Widgets, 'userId', id)) me.remove(Widgets, _id)
      me.remove(Users, id)
      closeAccount(me.backend, id)
      // Asked after the removal, so that the person who leaves no longer counts as an
      // administrator.
      mustKeepRoot(me)
      // The name comes from the record read at the start, since the stored one is gone.
      happened(me, { type: 'user', action: 'del', name: fullName(user) })
      return true
    },
  }
})

/** Whoever follows a colleague hears what he does. */
export function follow(me: Me, id: string, follows: boolean): true {
  const { following } = me.user
  // Asking for what is already so succeeds, and the journal hears nothing.
  if (following.includes(id) === follows) return true
  // Where the page of a colleague cannot be seen, there is nothing to hear of him either.
  if (follows && !me.can('users', 'list')) me.needs('users', 'profile')
  const user = me.wants(Users, id)
  if (id === me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  // The id is taken out first in both cases, so following cannot list it twice.
  const others = following.filter(other => other !== id)
  me.change(Users, me.id, { following: follows ? [...others, id] : others })
  happened(me, { type: 'user', action: follows ? 'subscribe' : 'unsubscribe', name: fullName(user) })
  return true
}
