import { type Answer, can, canSee, type Rights } from './rights'
import type { TenantRow } from './tenant'
import type { UserProfile } from './users'

/** A colleague or the signed-in person, as far as these questions need to know. */
interface Person<Known extends keyof UserProfile> {
  profile: Pick<UserProfile, Known>
}

export const fullName = ({ profile }: Person<'firstname' | 'lastname'>) => `${profile.firstname} ${profile.lastname}`

/** The person's user group, whose rights apply. */
export const groupId = ({ profile }: Person<'groupId'>) =>
  profile.groupId && profile.groupId !== 'none' ? profile.groupId : undefined

// Each person is let onto a channel by a switch of their own, whatever the group may do

export const canSendEmail = ({ profile }: Person<'isRoot' | 'emailActive'>) => profile.isRoot || profile.emailActive
export const smsActive = ({ profile }: Person<'isRoot' | 'smsActive'>) => profile.isRoot || profile.smsActive
const callActive = ({ profile }: Person<'isRoot' | 'callActive'>) => profile.isRoot || profile.callActive

export const canSeeCallHistory = (user: Person<'isRoot' | 'callActive'>, rights: Rights): Answer =>
  callActive(user) && (can(rights, 'calls', 'showAll') || can(rights, 'calls', 'showOwn'))

export const canSeeAllCallHistory = (user: Person<'isRoot' | 'callActive'>, rights: Rights): Answer =>
  callActive(user) && can(rights, 'calls', 'showAll')

/** Whether the person may hear the calls that he sees. */
export const canSeeRecording = (rights: Rights): Answer => canSee(rights, 'calls', 'recordingUrl')

/** Whoever answers call-back requests sees them too. */
export const canSeeCallbacks = (user: { _id: string }, rights: Rights, company?: TenantRow): Answer =>
  !!responsibleForCallback(user, company) || can(rights, 'callbacks', 'show')

/** The person's entry among those who answer call-back requests. */
export const responsibleForCallback = ({ _id }: { _id: string }, company?: TenantRow) =>
  company?.callbackSettings?.assigned.find(({ userId }) => userId === _id)

/** Where somebody's profile stands. */
export const profilePath = (username: string) => `/user/${encodeURIComponent(username)}`

/** Everybody may open their own profile. */
export const canSeeProfile = (user: { username: string }, rights: Rights, username: string): Answer =>
  username === user.username || can(rights, 'users', 'profile')

// What has been set up

export const SMSSettingsExist = (company?: TenantRow) => !!company?.smsSettings?.login && !!company.smsSettings.provider
