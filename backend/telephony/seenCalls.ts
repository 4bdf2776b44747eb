/*
 * Decides which stored calls a person may read: whoever may see none gets an error, whoever may
 * see only his own gets his id compared with the call's owner.
 */
import { Calls } from 'backend/platform/correspondence'
import { forbidden, type Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { canSeeAllCallHistory, canSeeCallHistory } from 'model/accounts/userHelpers'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { CallRecord } from 'model/telephony/calls'

/** Whose calls alone the person may see; nothing where it is everybody's. */
export function ownerOfCalls(me: Me): string | undefined {
  if (!canSeeCallHistory(me.user, me.rights)) throw forbidden()
  return canSeeAllCallHistory(me.user, me.rights) ? undefined : me.id
}

export function seenCall(me: Me, id: string): CallRecord | undefined {
  const owner = ownerOfCalls(me)
  const call = me.entries(Calls).get(id)
  // To whoever is limited to his own, a call without a `userId` is hidden too, and looks like one
  // that does not exist.
  return owner && call?.userId !== owner ? undefined : call
}

export function wantedCall(me: Me, id: string): CallRecord {
  const call = seenCall(me, id)
  if (!call) throw new CallError(TolvanErrorReasons.noObjectFound)
  return call
}
