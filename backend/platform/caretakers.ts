import type { UserRecord } from 'model/accounts/users'
import { Users } from './kinds'
import type { Me } from './me'

/** Whoever was made inactive, or has not finished his registration, sees nothing of what he is given. */
const canWork = ({ profile }: UserRecord) => profile.isActive && profile.completedProfile

/** Whether a colleague with this id is here and can. */
export function worksHere(me: Me, id = ''): boolean {
  const user = me.get(Users, id)
  return !!user && canWork(user)
}

/** Somebody who may do everything, and can. */
export const administrator = (me: Me) => me.colleagues().find(user => user.profile.isRoot && canWork(user))

/**
 * Who takes care of what comes without a colleague who says so, such as an answer to a web form: the first of these who can,
 * else an administrator.
 */
export const caretaker = (me: Me, ...ids: (string | undefined)[]): string | undefined =>
  ids.find(id => worksHere(me, id)) ?? administrator(me)?._id

/** The same for what follows from a record that somebody looks after, or nobody. */
export const successor = (me: Me, id: string | undefined, ...others: (string | undefined)[]) =>
  id && id !== 'none' ? caretaker(me, id, ...others) : id
