import { accountOf } from 'backend/accounts/accounts'
import { Attempts } from 'backend/platform/attempts'
import { administrator } from 'backend/platform/caretakers'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import type { UserRecord } from 'model/accounts/users'
import { takenTexts, type UniqueField } from 'model/people/account'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { samePhone } from 'model/platform/phones'

/** Enough for a day of new employees; whoever wants to know who has an account elsewhere gets no further. */
const hints = new Attempts(200)

/** Whether somebody else has it. Each person may ask for his own account, and an administrator for any. */
export function hintTaken(me: Me, field: UniqueField, typed: string, userId?: string): boolean {
  if (userId !== me.id) me.needsRoot()
  if (hints.exceeded(me.id)) throw new CallError(429, 'Too many requests')
  hints.add(me.id)
  return isTaken(me, field, typed, userId)
}

/** Refuses an account with what somebody else has, and says in which field. */
export function mustBeFree(me: Me, typed: Partial<Record<UniqueField, string>>, userId?: string) {
  for (const [field, value] of Object.entries(typed) as [UniqueField, string][])
    if (isTaken(me, field, value, userId)) throw new CallError(takenTexts[field], field)
}

/** Names and addresses are for signing in, so no two people of any company share one. */
function isTaken(me: Me, field: UniqueField, typed: string, userId?: string): boolean {
  const isOther = ({ _id }: UserRecord) => _id !== userId
  if (field === 'mobile') return me.colleagues().some(user => isOther(user) && samePhone(user.profile.mobile, typed))
  const owner = accountOf(me.backend, typed)
  return !!owner && isOther(owner)
}

/**
 * One administrator stays who can work: otherwise nobody could ever let anybody in again. Ask it behind every change that
 * takes rights, an account or its activity, in the same transaction.
 */
export function mustKeepRoot(me: Me) {
  if (!administrator(me)) throw new CallError(TolvanErrorReasons.lastAdministrator)
}
