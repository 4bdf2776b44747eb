import type { Backend } from 'backend/platform/backend'
import type { FileRecord } from 'model/files/fileRecords'
import { type FileVersion, smallerVersions, uploadRules } from 'model/files/files'
import { pathOnDisk } from './files'
import { Files } from './kinds'

const sizes = Object.entries(smallerVersions) as [keyof typeof smallerVersions, number][]

/** A small file can hold a picture that fills the memory. Larger ones are shown as they are. */
const mostPoints = 50_000_000
/** Of a picture that is stored in layers, all of it is in memory before the first line is done. */
const mostBytesInLayers = 100_000_000

let last: Promise<unknown> = Promise.resolve()

/** Makes the smaller versions that a picture still lacks. One picture at a time: a large one needs much memory. */
export function makeSmallerVersions(backend: Backend, file: FileRecord) {
  const missing = sizes.filter(([version]) => !file.versions[version])
  if (!('pictures' in uploadRules[file.collection]) || missing.length === 0) return
  last = last.then(async () => {
    if (!isThere(backend, file)) return
    try {
      const { default: sharp } = await import('sharp')
      let source = pathOnDisk(backend, file)
      const { width, height, channels, depth, isProgressive } = await sharp(source, {
        limitInputPixels: false,
      }).metadata()
      const bytes = width * height * channels * (depth === 'ushort' ? 2 : 1)
      if (width * height > mostPoints || (isProgressive && bytes > mostBytesInLayers)) return
      // From the large one to the small ones: only the first is made of the whole picture.
      for (const [version, size] of missing) {
        const smaller = sharp(source, { limitInputPixels: false })
          .autoOrient()
          .resize(size, size, { fit: 'inside', withoutEnlargement: true })
        source = pathOnDisk(backend, file, version)
        addVersion(backend, file, version, await smaller.toFile(source))
      }
    } catch (error) {
      // Its links lead to the picture itself.
      if (isThere(backend, file)) console.error(`No smaller versions of the picture ${file._id}:`, error)
    }
  })
}

/** Somebody may delete it, or stop Tolvan, while others are made smaller. */
const isThere = ({ store }: Backend, { company_id, _id }: FileRecord) =>
  !store.isClosed && !!store.table(Files, company_id).get(_id)

function addVersion({ store }: Backend, file: FileRecord, version: FileVersion, { size }: { size: number }) {
  store.database.transaction(() => {
    const files = store.table(Files, file.company_id)
    const now = files.get(file._id)
    const { type } = file.versions.original!
    if (now) store.database.put(files, { ...now, versions: { ...now.versions, [version]: { size, type } } })
  })
}

/** Goes on with what a stopped process had not made yet. */
export function finishPictures(backend: Backend) {
  for (const tenant of backend.tenants)
    for (const file of backend.store.table(Files, tenant).find()) makeSmallerVersions(backend, file)
}
