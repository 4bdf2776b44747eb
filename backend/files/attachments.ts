import { Notes } from 'backend/activity/kinds'
import { Papers } from 'backend/deals/kinds'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { fileKey, IncomingEmails, mailboxesOf, SentEmails } from 'backend/platform/correspondence'
import { type Kind, Tenants, Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { Products } from 'backend/products/kinds'
import { Tasks } from 'backend/tasks/kinds'
import { CallError } from 'live/CallError'
import { type Document, valueAt } from 'live/selector'
import { isHidden, type ModuleName } from 'model/accounts/rights'
import { AttachedFile, type FileRecord } from 'model/files/fileRecords'
import type { UploadCollection } from 'model/files/files'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { partOf } from 'model/platform/schema'
import { dropFiles, fileOf, keepFiles } from './files'

interface Place {
  kind: Kind<Document>
  /** Where such a record names files, and of which collection. */
  field: string
  collection: UploadCollection
  /** Whose records they are; colleagues and notes need no right of their own. */
  module?: ModuleName
}

/** Every place where a record names its files. With the record they go, and whoever sees it may open them. */
const places: Place[] = [
  { kind: Expenses, field: 'image', collection: 'expense_images', module: 'expenses' },
  { kind: Incomes, field: 'image', collection: 'income_images', module: 'incomes' },
  { kind: Notes, field: 'images', collection: 'notes_images' },
  { kind: Notes, field: 'files', collection: 'notes_file' },
  { kind: Products, field: 'images', collection: 'product_images', module: 'products' },
  { kind: Products, field: 'gallery', collection: 'product_images', module: 'products' },
  { kind: Tasks, field: 'images', collection: 'task_images', module: 'tasks' },
  { kind: Tasks, field: 'files', collection: 'task_file', module: 'tasks' },
  { kind: Tenants, field: 'profile.logo', collection: 'profile_images' },
  { kind: Users, field: 'profile.user_photo', collection: 'profile_images' },
  // Last, as thousands have the same one.
  { kind: Papers, field: 'sender.logo', collection: 'profile_images', module: 'offers' },
]

/** Whether it came or went with a mail in a mailbox that the person reads. */
function isMailed(me: Me, file: string): boolean {
  const key = mailboxesOf(me).map(owner => fileKey(owner, file))
  return [IncomingEmails, SentEmails].some(emails => me.entries<never>(emails).count({ key }) > 0)
}

/** Until a record names it, a file is for whoever sent it. */
export const mayOpen = (me: Me, { _id, collection, user_id }: FileRecord): boolean =>
  user_id === me.id ||
  (collection === 'email_attachments' && isMailed(me, _id)) ||
  places.some(
    place =>
      place.collection === collection &&
      (!place.module || (me.can(place.module, 'show') && !isHidden(me.rights, place.module, place.field))) &&
      me.lookUp(place.kind, place.field, _id).length > 0,
  )

/**
 * Keeps the files that a record names from now on, and drops those that it names no more. Without one before or after,
 * it is new or deleted.
 */
export function takeFiles<Doc extends Document>(me: Me, kind: Kind<Doc>, before?: Partial<Doc>, after?: Partial<Doc>) {
  for (const { field, collection } of places.filter(place => place.kind.name === kind.name)) {
    const namedIn = (document: object | undefined) => [valueAt(document, field) ?? []].flat() as string[]
    const [old, now] = [namedIn(before), namedIn(after)]
    const added = now.filter(id => !old.includes(id))
    // Those of another record would go with this one.
    if (added.some(id => fileOf(me, collection, id)?.temp === false))
      throw new CallError(TolvanErrorReasons.duplicateKey)
    keepFiles(me, collection, added)
    // The copies of a repeating task share their files, and papers the logo of their company.
    const isShared = (id: string) =>
      places.some(
        place => place.collection === collection && me.table(place.kind).hasOther(place.field, id, before?._id),
      )
    dropFiles(
      me,
      collection,
      old.filter(id => !now.includes(id) && !isShared(id)),
    )
  }
}

/** What people read of attached files, in their order. */
export const linesOf = (me: Me, collection: UploadCollection, ids: string[]) =>
  ids.flatMap(id => fileOf(me, collection, id) ?? []).map(file => partOf(AttachedFile, file))

/** Deletes a record with all that is attached to it. */
export function removeWithFiles<Doc extends Document>(me: Me, kind: Kind<Doc>, document: Doc): true {
  takeFiles(me, kind, document)
  return me.remove(kind, document._id)
}
