import { createWriteStream, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { statfs } from 'node:fs/promises'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { FileStore } from '@tus/file-store'
import type { Backend } from 'backend/platform/backend'
import { privateFolder } from 'backend/platform/privateFolder'

/** Of one person. When there are more, those that have rested for a while give way. */
const mostUnfinished = 100
const restsAfter = 3_600_000

/** So much of the disk stays free of uploads: with none left, nobody could save or sign in. */
const keptFree = 200_000_000

/** Comes before anything that others may send without end. */
export async function leaveSpace(folder: string) {
  const { bavail, bsize } = await statfs(folder)
  if (bavail * bsize < keptFree) throw Object.assign(new Error('Uploads leave the rest free'), { code: 'ENOSPC' })
}

/** Uploads on their way. The name of each begins with the person who sends it. */
export class UploadStore extends FileStore {
  constructor({ folder }: Backend) {
    super({ directory: privateFolder(join(folder, 'uploads')) })
  }

  /** The library's own would not say why it failed, such as that the disk is full. */
  override async write(bytes: Readable, id: string, offset: number) {
    await leaveSpace(this.directory)
    const file = createWriteStream(this.placeOf(id), { flags: 'r+', start: offset })
    await pipeline(bytes, file)
    return offset + file.bytesWritten
  }

  placeOf(id: string) {
    return join(this.directory, id)
  }

  ids(userId?: string) {
    const ids = readdirSync(this.directory).filter(name => !name.endsWith('.json'))
    return userId ? ids.filter(id => id.startsWith(`${userId}.`)) : ids
  }

  /** The bytes of all others that the person has begun. */
  announced(userId: string, id: string): number {
    const others = this.ids(userId).filter(other => other !== id)
    return others.reduce((sum, other) => sum + sizeIn(`${this.placeOf(other)}.json`), 0)
  }

  /** Whether the person may begin one more. */
  takePlace(id: string, userId: string, size: number): boolean {
    const isFree = () => this.ids(userId).filter(other => other !== id).length < mostUnfinished
    if (!isFree()) this.removeResting(restsAfter, userId)
    if (!isFree()) return false
    // At once, so that those that begin at the same moment are counted.
    writeFileSync(this.placeOf(id), '', { flag: 'a' })
    writeFileSync(`${this.placeOf(id)}.json`, JSON.stringify({ id, size }))
    return true
  }

  /** Those that nobody has gone on with for so long. */
  removeResting(time: number, userId?: string) {
    for (const id of this.ids(userId)) {
      const place = this.placeOf(id)
      const touched = statSync(place, { throwIfNoEntry: false })?.mtimeMs ?? 0
      if (touched < Date.now() - time) for (const each of [place, `${place}.json`]) rmSync(each, { force: true })
    }
  }
}

/** It may be gone by now. */
function sizeIn(file: string): number {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).size
  } catch {
    return 0
  }
}
