import type { Document } from 'live/selector'
import { type OwnerKind, recordKinds } from 'model/recordKinds'
import { ClientCompanies, Contacts, Deals, type Kind, Projects } from './kinds'
import type { Me } from './me'

/** Where the records lie that notes and tasks can belong to. */
export const ownerTables = { contact: Contacts, company: ClientCompanies, deal: Deals, project: Projects } as Record<
  OwnerKind,
  Kind<Document>
>

/** The record, if the person sees it at all. What hangs on a hidden one, like its notes, is hidden with it. */
export const seenOwner = (me: Me, record: OwnerKind, id: string): Document | undefined =>
  me.can(recordKinds[record].module, 'show') ? me.get(ownerTables[record], id) : undefined

export const seesOwner = (me: Me, record: OwnerKind, id: string) => seenOwner(me, record, id) !== undefined

/** The notes or tasks of a record. */
export const ownedBy = <Doc extends Document>(me: Me, record: OwnerKind, id: string, kind: Kind<Doc>): Doc[] =>
  seesOwner(me, record, id) ? me.lookUp(kind, recordKinds[record].ownerField, id) : []
