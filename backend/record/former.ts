import type { Guarded, Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import type { Document } from 'live/selector'
import { Former } from './kinds'

/** What is deleted is still named where something speaks of days gone by, for whoever saw it. */
export function keepName(
  me: Me,
  { _id, name, groupId, responsibleUser, followers, author }: Document & Guarded & { name?: string },
): true {
  me.backend.store.database.put(me.table(Former), { _id, name, groupId, responsibleUser, followers, author })
  return true
}

/** The person sees the record, or saw it until it was deleted. */
export const seesOrSaw = <Doc extends Document>(me: Me, kind: Kind<Doc>, id = '') =>
  !!(me.get(kind, id) ?? me.get(Former, id))
