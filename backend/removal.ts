import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { TolvanErrorReasons } from 'model/errorReasons'
import { recordKinds } from 'model/recordKinds'
import { ClientCompanies, Contacts, Deals, Incomes, type Kind, Notes, Projects, Tasks } from './kinds'
import type { Me } from './me'
import { removeNote } from './notes'

interface Removable {
  kind: Kind<Document>
  /** The fields of other records that name this one. */
  namedIn: [Kind<Document>, field: string][]
}

const removable: Record<'contact' | 'company', Removable> = {
  contact: {
    kind: Contacts,
    namedIn: [
      [ClientCompanies, 'contacts'],
      [Deals, 'contacts'],
      [Projects, 'contacts'],
      [Tasks, 'contact_id'],
      [Incomes, 'contact'],
    ],
  },
  company: {
    kind: ClientCompanies,
    namedIn: [
      [Contacts, 'company'],
      [Deals, 'company'],
      [Projects, 'company'],
      [Tasks, 'company_id'],
      [Incomes, 'company'],
    ],
  },
}

/** One record, or a refusal when the person does not see it. */
export function removeRecord(me: Me, record: keyof typeof removable, id: string): true {
  if (removeRecords(me, record, [id]) === 0) throw new CallError(TolvanErrorReasons.noObjectFound)
  return true
}

/**
 * Deletes records with their notes, which are read nowhere else, and takes them out of all that names them. Gives back
 * how many there were.
 */
export function removeRecords(me: Me, record: keyof typeof removable, ids: string[]): number {
  const { module, ownerField } = recordKinds[record]
  const { kind, namedIn } = removable[record]
  me.needs(module, 'delete')
  const found = [...new Set(ids)].filter(id => me.get(kind, id))
  for (const id of found) {
    for (const [other, field] of namedIn) me.pull(other, field, id)
    for (const note of me.lookUp(Notes, ownerField, id)) removeNote(me, note)
    me.remove(kind, id)
  }
  return found.length
}
