import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import type { Backend } from 'backend/platform/backend'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { fileMethods, filePublications } from 'model/files/fileMethods'
import type { FileRecord } from 'model/files/fileRecords'
import { type FileVersion, type UploadCollection, uploadRefusal } from 'model/files/files'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { AwaitedFiles, Files, RemovedFiles } from './kinds'
import { newUploadTicket } from './uploadTickets'

/** A form may stay open over a weekend; after that nobody will save it. */
const keptWithoutRecord = 3 * 86_400_000

export const fileAnswers = answers(fileMethods, {
  uploadTicket: (me, file) => {
    const refusal = uploadRefusal(file.collection, file, true)
    if (refusal) throw new CallError(refusal.key)
    return newUploadTicket(me, file)
  },
  setTempNotesFiles: (me, id, _user, group) => holdTogether(me, ['notes_images', 'notes_file'], id, group),
  setTempTaskFiles: (me, id, _user, group) => holdTogether(me, ['task_images', 'task_file'], id, group),
  removeTemporaryNotesData: (me, group) => {
    for (const { collection, _id } of me.lookUp(Files, 'notes_file_id', group)) forgetFiles(me, collection, [_id])
  },
  removeTemporaryProfileImg: (me, id) => forgetFiles(me, 'profile_images', [id]),
  'remove.tempEmailFiles': (me, ids) => forgetFiles(me, 'email_attachments', ids),
})

export const fileFeeds = feeds(filePublications, {
  temporaryProfileImages: (me, id) => ({ profile_images: atMostOne(fileOf(me, 'profile_images', id)) }),
})

/** A file of the person's company. */
export function fileOf(me: Me, collection: UploadCollection, id: string): FileRecord | undefined {
  const file = me.get(Files, id)
  return file?.collection === collection ? file : undefined
}

/** Nobody takes what a colleague has sent. */
export function ownUpload(me: Me, collection: UploadCollection, id: string): FileRecord {
  const file = fileOf(me, collection, id)
  if (file?.user_id !== me.id) throw new CallError(TolvanErrorReasons.noObjectFound)
  return file
}

/** A saved record names these files: from now on they stay. One that is still on its way is kept when it arrives. */
export function keepFiles(me: Me, collection: UploadCollection, ids: readonly string[]) {
  for (const id of ids) {
    if (fileOf(me, collection, id)) me.change(Files, id, { temp: false })
    else me.insertMissing(AwaitedFiles, [{ _id: id, createdAt: new Date() }])
  }
}

/** The record that named these files is gone, or names them no more. */
export function dropFiles(me: Me, collection: UploadCollection, ids: readonly string[]) {
  for (const id of ids) {
    const file = fileOf(me, collection, id)
    if (file) removeFile(me.backend, file)
    if (me.get(AwaitedFiles, id)) me.remove(AwaitedFiles, id)
  }
}

/** A form gave these up. What a record took meanwhile stays. */
export const forgetFiles = (me: Me, collection: UploadCollection, ids: readonly string[]) =>
  dropFiles(
    me,
    collection,
    ids.filter(id => fileOf(me, collection, id)?.temp),
  )

/** One folder a file, one entry a version. */
export const folderOf = ({ folder }: Backend, { company_id, _id }: Pick<FileRecord, '_id' | 'company_id'>) =>
  join(folder, 'files', company_id, _id)
export const pathOnDisk = (backend: Backend, file: FileRecord, version: FileVersion = 'original') =>
  join(folderOf(backend, file), version)

function removeFile(backend: Backend, { _id, company_id }: FileRecord) {
  const { store } = backend
  store.database.remove(store.table(Files, company_id), _id)
  store.database.put(store.table(RemovedFiles, company_id), { _id })
  backend.afterwards(() => removeBytes(backend, company_id, _id))
}

async function removeBytes(backend: Backend, company_id: string, _id: string) {
  // A browser may have sent it again.
  if (!backend.store.table(Files, company_id).get(_id))
    // A smaller version may be written there at this moment.
    await rm(folderOf(backend, { company_id, _id }), { recursive: true, force: true, maxRetries: 5 })
}

/** What a process that ended at that moment has left. */
export async function finishRemovals(backend: Backend) {
  const { store } = backend
  for (const tenant of backend.tenants) {
    const table = store.table(RemovedFiles, tenant)
    const removed = table.find()
    for (const { _id } of removed) await removeBytes(backend, tenant, _id)
    store.database.transaction(() => {
      for (const { _id } of removed) store.database.remove(table, _id)
    })
  }
}

/** Uploads that no record took. */
export function removeForgottenFiles(backend: Backend) {
  const { store } = backend
  const isOld = ({ createdAt }: { createdAt: Date }) => createdAt.getTime() < Date.now() - keptWithoutRecord
  for (const tenant of backend.tenants)
    store.database.transaction(() => {
      for (const file of store.table(Files, tenant).find({ temp: true })) if (isOld(file)) removeFile(backend, file)
      const awaited = store.table(AwaitedFiles, tenant)
      for (const file of awaited.find()) if (isOld(file)) store.database.remove(awaited, file._id)
    })
}

/** Puts an upload among those of the note or task that is being written. */
function holdTogether(me: Me, collections: UploadCollection[], id: string, group: string) {
  const file = me.get(Files, id)
  if (!file?.temp || !collections.includes(file.collection)) throw new CallError(TolvanErrorReasons.noObjectFound)
  me.change(Files, id, { notes_file_id: group })
}
