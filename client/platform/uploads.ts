import { CallError, lostConnection } from 'live/CallError'
import { when } from 'mobx'
import type { AnnouncedFile } from 'model/files/fileMethods'
import type { FileRecord } from 'model/files/fileRecords'
import { type FileVersion, type Refusal, type UploadCollection, uploadRefusal } from 'model/files/files'
import { newId } from 'model/platform/ids'
import type { DetailedError } from 'tus-js-client'
import { currentUser } from './account'
import { call, connection } from './connection'
import { hasText, textOf } from './texts'

/** A file that the back-end has, as a record names it. */
export type StoredFile = Pick<FileRecord, '_id' | 'collection' | 'name' | 'size'>

interface UploadOptions {
  /** The part that has arrived, from 0 to 1. */
  onProgress?(part: number): void
  /** What the form says about the file. */
  meta?: Record<string, unknown>
  /** Chosen by a form whose record names the file before it has arrived. */
  id?: string
  signal?: AbortSignal
}

const chunk = 5 * 1024 * 1024
/** Two minutes without a connection; each chunk that arrives starts them anew. */
const retryDelays = [0, 1, 2, 4, 8, 15, 15, 15, 15, 15, 15, 15].map(seconds => seconds * 1000)
const reconnectTimeout = 120_000

/**
 * Sends a file; one that broke off goes on when the connection is back. A refusal is thrown as a CallError whose `error`
 * is a text key and whose `reason` says it in the person's language.
 */
export async function uploadFile(
  collection: UploadCollection,
  file: File,
  { onProgress, meta, id = newId(), signal }: UploadOptions = {},
): Promise<StoredFile> {
  const { name, size } = file
  const stored = { _id: id, collection, name, size }
  const refusal = uploadRefusal(collection, { name, size, start: await startOf(file) }, currentUser() !== undefined)
  if (refusal) throw refused(refusal)
  try {
    const ticket = await ticketFor({ ...stored, meta })
    await send(file, ticket, onProgress, signal)
    return stored
  } catch (error) {
    const key = error instanceof CallError ? error.error : undefined
    if (key === lostConnection) throw refused({ key: 'task.uploadBrokeOff' })
    throw refused({ key: typeof key === 'string' && hasText(key) ? key : 'error' })
  }
}

/** Asking twice changes nothing, so it is done again when the connection is back. */
async function ticketFor(file: AnnouncedFile): Promise<string> {
  try {
    return await call('uploadTicket', file)
  } catch (error) {
    if (!(error instanceof CallError && error.error === lostConnection)) throw error
    await when(() => connection.connected, { timeout: reconnectTimeout }).catch(() => Promise.reject(error))
    return call('uploadTicket', file)
  }
}

/** Nothing for what cannot be read, like a folder: sending it will fail. */
const startOf = (file: File) =>
  file
    .slice(0, 8)
    .arrayBuffer()
    .then(start => new Uint8Array(start))
    .catch(() => undefined)

async function send(file: File, ticket: string, onProgress?: UploadOptions['onProgress'], signal?: AbortSignal) {
  const { Upload } = await import('tus-js-client')
  signal?.throwIfAborted()
  await new Promise<void>((resolve, reject) => {
    const upload = new Upload(file, {
      endpoint: '/upload',
      metadata: { ticket },
      chunkSize: chunk,
      retryDelays,
      storeFingerprintForResuming: false,
      onShouldRetry: ({ originalResponse }) => isPassing(originalResponse?.getStatus()),
      onProgress: (sent, total) => onProgress?.(sent / total),
      onSuccess: () => resolve(),
      onError: error => reject(new CallError(keyOf(error))),
    })
    signal?.addEventListener('abort', () => {
      void upload.abort(true).catch(() => undefined)
      reject(signal.reason)
    })
    upload.start()
  })
}

/** Whether it may work later: there was no answer, the back-end failed, or it still holds the broken connection. */
const isPassing = (status = 0) => status < 400 || status >= 500 || status === 409 || status === 423

const keyOf = ({ originalRequest, originalResponse }: Partial<DetailedError>) =>
  originalResponse?.getBody() || (originalRequest ? lostConnection : 'error')

const refused = ({ key, values }: Refusal) => new CallError(key, textOf(key, { ...values }))

/** Where the browser fetches a file. Only the company's own people can: the link carries their token. */
export function fileLink(
  { _id, collection }: Pick<FileRecord, '_id' | 'collection'>,
  version: FileVersion = 'original',
  { download = false } = {},
): string {
  const token = currentUser()?.profile.refreshToken
  const query = new URLSearchParams({
    ...(download && { download: 'true' }),
    ...(token && { xmtok: token }),
  }).toString()
  return `/cdn/storage/${collection}/${_id}/${version}${query && `?${query}`}`
}

/** What makes an `<a>` store the file on the person's device. */
export const downloadLink = (file: Pick<FileRecord, '_id' | 'collection' | 'name'>) => ({
  href: fileLink(file, 'original', { download: true }),
  download: file.name,
  target: '_blank',
  rel: 'noopener',
})
