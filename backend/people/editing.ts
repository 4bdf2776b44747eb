/*
 * Changes a person's account: name and photo, address and phone number, and settings. The record
 * is fetched through editable, which decides who may touch it, and written through change, which
 * stays silent when nothing differs. New names, addresses and numbers pass mustBeFreeToTake in
 * between. Only editSettings has to wait, for a password hash, and therefore repeats its checks.
 */
import { askToVerify, changePassword } from 'backend/accounts/accounts'
import { takeFiles } from 'backend/files/attachments'
import { ownUpload } from 'backend/files/files'
import { Attempts } from 'backend/platform/attempts'
import { Users } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { hashPassword, passwordTurns } from 'backend/platform/secrets'
import { happened } from 'backend/record/happened'
import { leaveQueues } from 'backend/telephony/phone'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { fullName } from 'model/accounts/userHelpers'
import type { UserRecord } from 'model/accounts/users'
import {
  type EmployeeSettings,
  type PersonName,
  type PersonReach,
  rootSettings,
  type UniqueField,
} from 'model/people/account'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { z } from 'zod'
import { mustBeFree } from './accountRules'

/** One's own account, or for administrators that of a colleague. */
function editable(me: Me, id: string): UserRecord {
  if (id !== me.id) me.needsRoot()
  return me.wants(Users, id)
}

/** The journal tells of it, unless all is as it was. */
function change(me: Me, before: UserRecord, changes: Partial<UserRecord>): true {
  // Changes replace whole top-level fields. A caller who alters one part of the profile must pass
  // the complete profile, or the rest is lost.
  const after = { ...before, ...changes }
  if (isSame(after, before)) return true
  me.change(Users, before._id, changes)
  happened(me, { type: 'user', action: 'edit', name: fullName(after) })
  return true
}

/** A name or number that stays is free, even if somebody else has had it from earlier times. */
function mustBeFreeToTake(me: Me, { _id, username, emails, profile }: UserRecord, typed: Taken) {
  const own: Taken = { username, email: emails[0]?.address, mobile: profile.mobile }
  // The comparison is exact. One's own number written in another way stays in the list, but
  // mustBeFree leaves out the person with this _id.
  const taken = Object.entries(typed).filter(([field, value]) => value !== own[field as UniqueField])
  mustBeFree(me, Object.fromEntries(taken), _id)
}
type Taken = Partial<Record<UniqueField, string>>

export function editName(me: Me, name: z.infer<typeof PersonName>, photo: string | null, id: string): true {
  const before = editable(me, id)
  const profile = { ...before.profile, ...name }
  // Without a photo the old one stays, since the profile was copied from the record. An upload of
  // somebody else is refused by ownUpload.
  if (photo) profile.user_photo = ownUpload(me, 'profile_images', photo)._id
  takeFiles(me, Users, before, { profile })
  return change(me, before, { profile })
}

export function removePhoto(me: Me, username: string, photo: string): true {
  const before = editable(me, me.colleague(username)?._id ?? '')
  // A request that comes late must not remove a newer photo, so it has to name the present one.
  if (before.profile.user_photo !== photo) throw new CallError(TolvanErrorReasons.noObjectFound)
  const profile = { ...before.profile, user_photo: null }
  takeFiles(me, Users, before, { profile })
  return change(me, before, { profile })
}

/** Each new address is written to, whoever it belongs to. */
const newAddresses = new Attempts(30)

export function editReach(me: Me, { email, mobile }: z.infer<typeof PersonReach>, id: string): true {
  const before = editable(me, id)
  const [address, ...others] = before.emails
  // Capitals count here: the same address written differently is new and has to be verified again.
  const isNew = email !== undefined && email !== address?.address
  if (isNew) {
    if (newAddresses.exceeded(me.id)) throw new CallError(429, 'Too many requests')
    // Counted before the address is checked, so tries with addresses that are taken use up the
    // limit too.
    newAddresses.add(me.id)
  }
  mustBeFreeToTake(me, before, { ...(email && { email }), ...(mobile && { mobile }) })
  // This stands behind the check, so no letter is asked for when the address is taken.
  if (isNew) me.afterwards(() => askToVerify(me.backend, id, email))
  return change(me, before, {
    emails: isNew ? [{ address: email, verified: false }, ...others] : before.emails,
    profile: { ...before.profile, ...(mobile && { mobile }) },
  })
}

/**
 * The name alone decides: a root setting sent with its present value needs the right as well.
 */
const isForRoot = (changes: object) => Object.keys(rootSettings).some(name => name in changes)

export async function editSettings(me: Me, changes: EmployeeSettings, id: string): Promise<true> {
  // What remains in given is stored in the profile under its own name. The others go elsewhere or
  // are renamed, as emailStatus becomes emailActive.
  const { password, username, email_notification, push_notification, emailStatus, callStatus, ...given } = changes
  const check = () => {
    if (isForRoot(changes)) me.needsRoot()
    const before = editable(me, id)
    if (username) mustBeFreeToTake(me, before, { username })
    checkLinks(me, Users, { profile: given }, before)
    // An administrator has to lose his rights before his account can be made inactive, so this way
    // cannot take the last one.
    if (before.profile.isRoot && given.isActive === false) throw new CallError('users.deactivateFirst')
    return before
  }
  check()
  // The hash is awaited outside, as the work within the transaction is synchronous.
  const hash = password && (await passwordTurns.take(me.id, () => hashPassword(password)))
  return me.transaction(() => {
    // Much may have happened while the password was made.
    const before = check()
    const { notifications } = before.settings
    // With ?? a false is stored and only a missing value keeps the old one: push_notification
    // false switches off, undefined changes nothing.
    change(me, before, {
      username: username ?? before.username,
      profile: {
        ...before.profile,
        ...given,
        emailActive: emailStatus ?? before.profile.emailActive,
        callActive: callStatus ?? before.profile.callActive,
      },
      settings: {
        ...before.settings,
        notifications: {
          email: email_notification ?? notifications.email,
          push: push_notification ?? notifications.push,
        },
      },
    })
    if (given.isActive === false) leaveQueues(me, id)
    if (hash) changePassword(me.backend, id, hash, me.session)
    return true
  })
}
