import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { visiblePart } from 'model/accounts/rights'
import { type Owned, ownersOf } from 'model/activity/notes'
import { type CustomerKind, nameOf, recordKinds } from 'model/record/recordKinds'
import type { ConnectedRecord } from 'model/tasks/taskMethods'

/** What the record is called that a task belongs to, if the person sees it. */
export function targetName(me: Me, task: Owned): string | undefined {
  const [target] = ownersOf(task)
  const record = target && seenRecord(me, target.kind, target.id)
  return record && nameOf(target.kind, record)
}

/** Whom that record has to do with: the company of a contact, the people of a company, the customers of a deal. */
export function connectedWith(me: Me, task: Owned): ConnectedRecord[] {
  const [target] = ownersOf(task)
  const record = target && seenRecord(me, target.kind, target.id)
  if (!record) return []
  const seen = visiblePart(me.rights, recordKinds[target.kind].module, record) as {
    contacts?: string | string[]
    company?: string | null
  }
  const named: [CustomerKind, string | null | undefined][] = [
    ...[seen.contacts].flat().map((id): [CustomerKind, string | undefined] => ['contact', id]),
    ['company', seen.company],
  ]
  return named.flatMap(([kind, id]) => {
    const found = id ? seenRecord(me, kind, id) : undefined
    return found ? { _id: found._id, kind, name: nameOf(kind, found) } : []
  })
}
