import type { Document } from 'live/selector'
import { type OwnerKind, recordKinds } from 'model/record/recordKinds'
import type { Kind } from './kinds'
import type { Me } from './me'
import { seenRecord } from './recordTables'

/** What hangs on a record that the person does not see, like its notes, is hidden with it. */
export const seesOwner = (me: Me, record: OwnerKind, id: string) => seenRecord(me, record, id) !== undefined

/** The notes or tasks of a record. */
export const ownedBy = <Doc extends Document>(me: Me, record: OwnerKind, id: string, kind: Kind<Doc>): Doc[] =>
  seesOwner(me, record, id) ? me.lookUp(kind, recordKinds[record].ownerField, id) : []
