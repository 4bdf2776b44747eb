import { type Kind, UserGroups, Users } from 'backend/platform/kinds'
import { checkLinks, replacements } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { store } from 'backend/record/newRecords'
import type { Document } from 'live/selector'
import { fullName } from 'model/accounts/userHelpers'

/** What stores, branches, legal entities and suppliers have in common. */
interface Place {
  _id: string
  responsibleUser?: string
  groupId: string
  author?: string
}

export function addPlace<Doc extends Place>(me: Me, kind: Kind<Doc>, place: Doc): true {
  store(me, kind, { ...place, author: me.id })
  return true
}

/** Of fields that hold others only those change that were sent: two people may save at the same moment. */
export function editPlace<Doc extends Place>(me: Me, kind: Kind<Doc>, id: string, sent: object): true {
  const before = me.wants(kind, id)
  const changes = Object.entries(sent).map(([name, value]) => {
    const stored = before[name as keyof Doc]
    return [name, isGroup(stored) && isGroup(value) ? { ...stored, ...value } : value]
  })
  const changed = Object.fromEntries(changes) as Partial<Doc>
  checkLinks(me, kind, changed, before)
  return me.change(kind, id, changed)
}

const isGroup = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date)

/** What names it stays, and names nothing in its place. */
export function deletion<Doc extends Document>(me: Me, kind: Kind<Doc>, id: string) {
  me.needs('settings', 'show').wants(kind, id)
  return { changes: () => replacements(me, kind as unknown as Kind<Document>, id), last: () => me.remove(kind, id) }
}

export const placesPage = <Doc extends Place>(
  me: Me,
  kind: Kind<Doc>,
  rows: number,
  page: number,
  nameField = 'name',
): Doc[] => me.page(kind, { sort: { [nameField]: 1 } }, (Math.max(1, page) - 1) * rows, rows)

/** "none" is everybody, which the client says in its own words. */
export function namesIn(me: Me, { responsibleUser = '', groupId }: Place) {
  const person = me.get(Users, responsibleUser)
  return {
    responsibleUser: person && fullName(person),
    responsibleUserId: person?._id,
    groupId: groupId === 'none' ? groupId : me.get(UserGroups, groupId)?.name,
  }
}
