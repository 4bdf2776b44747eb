import { existsSync, rmSync, statSync } from 'node:fs'
import { rename, rm, statfs } from 'node:fs/promises'
import { join } from 'node:path'
import { clockAt, momentOf } from 'model/platform/dates'
import type { Backend } from './backend'
import { databaseFile } from './storage'

/** It lies in the data folder. */
export const copyFile = 'tolvan-copy.db'
/** Whoever puts such a file there wants a copy; it goes when that is done. */
export const wishFile = 'copy-wanted'

const copyHour = 3

const writing = new WeakSet<Backend>()

/** Writes all records, as they are now, into one plain file. It takes the place of the last one when it is sound. */
async function writeCopy(backend: Backend) {
  const { store, settings } = backend
  const { dataDir } = settings
  if (!dataDir || writing.has(backend)) return
  writing.add(backend)
  const [copy, unchecked] = [join(dataDir, copyFile), join(dataDir, `${copyFile}.new`)]
  try {
    const { bavail, bsize } = await statfs(dataDir)
    // Nobody shall be kept from saving by it.
    if (bavail * bsize < 1.5 * statSync(join(dataDir, databaseFile)).size)
      throw Object.assign(new Error(`There is no space for ${copy}`), { code: 'ENOSPC' })
    await store.storage.copyTo(unchecked)
    if (!store.isClosed) await rename(unchecked, copy)
  } catch (error) {
    // Its end changes the file while it is read.
    if (!store.isClosed) throw error
  } finally {
    await rm(unchecked, { force: true })
    writing.delete(backend)
  }
}

/** Writes one each night, or as soon as it runs again. */
export async function copyEachNight(backend: Backend) {
  const { dataDir = '' } = backend.settings
  const last = statSync(join(dataDir, copyFile), { throwIfNoEntry: false })?.mtime ?? 0
  const due = momentOf(clockAt(Date.now()).subtract(copyHour, 'hour').startOf('day').add(copyHour, 'hour'))
  if (last < due) await writeCopy(backend)
}

export async function copyWhenWanted(backend: Backend) {
  const { dataDir } = backend.settings
  if (!dataDir || writing.has(backend) || !existsSync(join(dataDir, wishFile))) return
  await writeCopy(backend).finally(() => rmSync(join(dataDir, wishFile), { force: true }))
}
