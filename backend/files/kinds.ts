import { kind } from 'backend/platform/kinds'
import type { FileRecord } from 'model/files/fileRecords'

export const Files = kind<FileRecord>('files', {
  keys: { unnamedOf: ({ temp, user_id }) => (temp ? [user_id] : []) },
})
/** Files whose record is gone, until their bytes are too. */
export const RemovedFiles = kind<{ _id: string }>('removed_files')
/** Files that a saved record names already, while their bytes are still on the way. */
export const AwaitedFiles = kind<{ _id: string; createdAt: Date }>('awaited_files')
