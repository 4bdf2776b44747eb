import { mkdirSync } from 'node:fs'
import { copyFile, mkdir, open } from 'node:fs/promises'
import { join } from 'node:path'
import { FileStore } from '@tus/file-store'
import { Server, type Upload } from '@tus/server'
import type { Backend } from 'backend/platform/backend'
import { AwaitedFiles, Files } from 'backend/platform/kinds'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { CallError } from 'live/CallError'
import { FileRecord } from 'model/files/fileRecords'
import { isPicture, uploadRefusal } from 'model/files/files'
import { clean } from 'model/platform/schema'
import { folderOf, placeOf } from './files'
import { makeSmallerVersions } from './pictures'
import { readTicket } from './uploadTickets'

/** How long an upload that broke off can go on. */
const resumableFor = 86_400_000

/** The body of a refusal is a text key. */
const refuse = (key: string, status = 400) => Object.assign(new Error(key), { status_code: status, body: key })

/** Takes files in chunks; an upload that broke off goes on where it stopped. */
export async function takeUploads(http: FastifyInstance, { backend }: { backend: Backend }) {
  const store = uploadStore(backend)
  const server = new Server({
    path: '/upload',
    relativeLocation: true,
    allowedOrigins: [],
    datastore: store,
    async onUploadCreate(_request, { metadata, size }) {
      const ticket = readTicket(backend.vault, metadata?.ticket)
      if (!ticket || ticket.until < Date.now()) throw refuse('icaze_yoxdur', 403)
      // From here on no more than so many bytes are taken.
      if (size !== ticket.size) throw refuse('error')
      return {}
    },
    async onUploadFinish(_request, upload) {
      await accept(backend, store, upload)
      return {}
    },
    onResponseError(_request, error) {
      if ('status_code' in error) return
      console.error(error)
      return { status_code: 500, body: 'error' }
    },
  })

  // The bytes go on as they come.
  http.addContentTypeParser('application/offset+octet-stream', (_request, _body, done) => done(null))
  const handler = (request: FastifyRequest, reply: FastifyReply) => {
    reply.hijack()
    return server.handle(request.raw, reply.raw)
  }
  http.post('/upload', handler)
  http.route({ method: ['HEAD', 'PATCH', 'DELETE'], url: '/upload/:id', handler })
}

/** Makes a complete upload a file of the company. One that breaks the rules leaves nothing behind. */
async function accept(backend: Backend, store: FileStore, upload: Upload) {
  try {
    const ticket = readTicket(backend.vault, upload.metadata?.ticket)
    if (!ticket) throw refuse('icaze_yoxdur', 403)
    const me = backend.member(ticket.userId)
    const sent = join(store.directory, upload.id)
    const { start, size } = await lookInto(sent)
    const refusal = uploadRefusal(ticket.collection, { name: ticket.name, size, start }, true)
    if (refusal) throw refuse(refusal.key)

    const known = me.get(Files, ticket._id)
    // Sent again because the answer got lost.
    if (known?.user_id === me.id && known.collection === ticket.collection && known.size === size) return
    if (known) throw refuse('error')
    const file = clean(FileRecord, {
      ...ticket,
      versions: { original: { size, type: typeOf(start) } },
      company_id: me.tenantId,
      user_id: me.id,
    })
    await mkdir(folderOf(backend, file), { recursive: true })
    await copyFile(sent, placeOf(backend, file))
    me.transaction(() => {
      const isAwaited = me.get(AwaitedFiles, file._id) !== undefined
      me.insert(Files, { ...file, temp: !isAwaited })
      if (isAwaited) me.remove(AwaitedFiles, file._id)
    })
    makeSmallerVersions(backend, file)
  } catch (error) {
    throw error instanceof CallError ? refuse('icaze_yoxdur', 403) : error
  } finally {
    await store.remove(upload.id)
  }
}

/** What a stopped process left: complete uploads become files. */
export async function finishUploads(backend: Backend) {
  const store = uploadStore(backend)
  for (const id of (await store.configstore.list?.()) ?? []) {
    const upload = await store.getUpload(id).catch(() => undefined)
    if (upload && upload.offset === upload.size) await accept(backend, store, upload).catch(() => undefined)
  }
}

export const removeBrokenUploads = (backend: Backend) => uploadStore(backend, resumableFor).deleteExpired()

function uploadStore({ folder }: Backend, expirationPeriodInMilliseconds = 0) {
  const directory = join(folder, 'uploads')
  mkdirSync(directory, { recursive: true })
  return new FileStore({ directory, expirationPeriodInMilliseconds })
}

async function lookInto(place: string) {
  const file = await open(place)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(8), 0, 8, 0)
    return { start: buffer.subarray(0, bytesRead), size: (await file.stat()).size }
  } finally {
    await file.close()
  }
}

/** Browsers show pictures; they get everything else to keep, so its type does not matter. */
function typeOf(start: Uint8Array) {
  if (!isPicture(start)) return 'application/octet-stream'
  return start[0] === 0xff ? 'image/jpeg' : 'image/png'
}
