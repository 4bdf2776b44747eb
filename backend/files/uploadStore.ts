import { createWriteStream, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { FileStore } from '@tus/file-store'
import type { Backend } from 'backend/platform/backend'
import { privateFolder } from 'backend/platform/privateFolder'

/** Of one person. When there are more, those that have rested for a while give way. */
const mostUnfinished = 100
const restsAfter = 3_600_000

/** Uploads on their way. The name of each begins with the person who sends it. */
export class UploadStore extends FileStore {
  constructor({ folder }: Backend) {
    super({ directory: privateFolder(join(folder, 'uploads')) })
  }

  /** The library's own would not say why it failed, such as that the disk is full. */
  override async write(bytes: Readable, id: string, offset: number) {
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

  /** Whether the person may begin one more. */
  takePlace(id: string, userId: string): boolean {
    const isFree = () => this.ids(userId).filter(other => other !== id).length < mostUnfinished
    if (!isFree()) this.removeResting(restsAfter, userId)
    if (!isFree()) return false
    // At once, so that those that begin at the same moment are counted.
    writeFileSync(this.placeOf(id), '', { flag: 'a' })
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
