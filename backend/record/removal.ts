import { removeNote } from 'backend/activity/notes'
import { ClientCompanies, Contacts, Deals, Incomes, type Kind, Notes, Projects, Tasks } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'

/** The fields of other records that name such a one. */
const namedIn: Record<CustomerKind, [Kind<Document>, field: string][]> = {
  contact: [
    [ClientCompanies, 'contacts'],
    [Deals, 'contacts'],
    [Projects, 'contacts'],
    [Tasks, 'contact_id'],
    [Incomes, 'contact'],
  ],
  company: [
    [Contacts, 'company'],
    [Deals, 'company'],
    [Projects, 'company'],
    [Tasks, 'company_id'],
    [Incomes, 'company'],
  ],
}

/** One record, or a refusal when the person does not see it. */
export function removeRecord(me: Me, record: CustomerKind, id: string): true {
  if (removeRecords(me, record, [id]) === 0) throw new CallError(TolvanErrorReasons.noObjectFound)
  return true
}

/**
 * Deletes records with their notes, which are read nowhere else, and takes them out of all that names them. Gives back
 * how many there were.
 */
export function removeRecords(me: Me, record: CustomerKind, ids: string[]): number {
  const { module, ownerField } = recordKinds[record]
  me.needs(module, 'delete')
  const found = [...new Set(ids)].filter(id => me.get<Document>(recordTables[record], id))
  for (const id of found) {
    for (const [other, field] of namedIn[record]) me.pull(other, field, id)
    for (const note of me.lookUp(Notes, ownerField, id)) removeNote(me, note)
    me.remove<Document>(recordTables[record], id)
  }
  return found.length
}
