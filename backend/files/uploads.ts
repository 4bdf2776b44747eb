import { existsSync } from 'node:fs'
import { copyFile, mkdir, open, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Server, type Upload } from '@tus/server'
import type { Backend } from 'backend/platform/backend'
import { Me } from 'backend/platform/me'
import { isDiskFull } from 'backend/platform/storage'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { CallError } from 'live/CallError'
import { FileRecord } from 'model/files/fileRecords'
import { isPicture, readableName, type UploadCollection, uploadRefusal } from 'model/files/files'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { clean } from 'model/platform/schema'
import { folderOf, pathOnDisk } from './files'
import { AwaitedFiles, Files } from './kinds'
import { makeSmallerVersions } from './pictures'
import { leaveSpace, UploadStore } from './uploadStore'
import { readUploadTicket } from './uploadTickets'

/** How long an upload that broke off can go on. */
const resumableFor = 86_400_000

/** So many bytes one person may have in files that no saved record names yet. */
const mostUnnamed = 500_000_000

/** The body of a refusal is a text key. */
const refuse = (key: string, status = 400) => Object.assign(new Error(key), { status_code: status, body: key })

/** Takes files in chunks; an upload that broke off goes on where it stopped. */
export async function takeUploads(http: FastifyInstance, { backend }: { backend: Backend }) {
  const store = new UploadStore(backend)
  const server = new Server({
    path: '/upload',
    relativeLocation: true,
    allowedOrigins: [],
    datastore: store,
    // A file has one upload: a browser that begins again starts it afresh.
    namingFunction(_request, metadata) {
      const { userId, _id } = ticketIn(backend, metadata)
      return `${userId}.${backend.vault.sign(`upload of ${_id}`)}`
    },
    async onUploadCreate(_request, { id, metadata, size }) {
      const ticket = ticketIn(backend, metadata)
      if (ticket.until < Date.now()) throw refuse('icaze_yoxdur', 403)
      // From here on no more than so many bytes are taken.
      if (size !== ticket.size) throw refuse('error')
      if (unnamedBytes(backend, ticket.userId) + store.announced(ticket.userId, id) + size > mostUnnamed)
        throw refuse('tooMuchUploaded', 413)
      // The browser asks again for a while, so that more files arrive one after the other.
      if (!store.takePlace(id, ticket.userId, size)) throw refuse('tooManyUploads', 503)
      return {}
    },
    async onUploadFinish(_request, upload) {
      // Whatever comes of it: a browser that found all its bytes again would take the file for stored.
      await accept(backend, store, upload).finally(() => store.remove(upload.id))
      return {}
    },
    onResponseError(_request, error) {
      if ('status_code' in error) return
      console.error(error)
      return { status_code: 500, body: isDiskFull(error) ? TolvanErrorReasons.diskFull : 'error' }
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

/** Whether a request brings the bytes of an upload that has begun, which may take long. */
export function isUpload(backend: Backend, url: string): boolean {
  const [, id] = /^\/upload\/([\w-]+\.[\w-]+)$/.exec(url) ?? []
  return id !== undefined && existsSync(join(backend.folder, 'uploads', id))
}

function unnamedBytes(backend: Backend, userId: string): number {
  const me = new Me(backend, userId)
  return me.lookUp(Files, 'unnamedOf', userId).reduce((sum, { size }) => sum + size, 0)
}

function ticketIn({ vault }: Backend, metadata: Upload['metadata']) {
  const ticket = readUploadTicket(vault, metadata?.ticket)
  if (!ticket) throw refuse('icaze_yoxdur', 403)
  return ticket
}

/** Makes a complete upload a file of the company, unless it breaks the rules. */
async function accept(backend: Backend, store: UploadStore, upload: Upload) {
  try {
    const ticket = ticketIn(backend, upload.metadata)
    const me = backend.member(ticket.userId)
    const sent = store.placeOf(upload.id)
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
    try {
      await mkdir(folderOf(backend, file), { recursive: true })
      await copyFile(sent, pathOnDisk(backend, file))
      me.transaction(() => {
        const isAwaited = me.get(AwaitedFiles, file._id) !== undefined
        me.insert(Files, { ...file, temp: !isAwaited })
        if (isAwaited) me.remove(AwaitedFiles, file._id)
      })
    } catch (error) {
      // On a full disk half a copy would take what little there is.
      if (!me.get(Files, file._id)) await rm(folderOf(backend, file), { recursive: true, force: true })
      throw error
    }
    makeSmallerVersions(backend, file)
  } catch (error) {
    throw error instanceof CallError ? refuse('icaze_yoxdur', 403) : error
  }
}

/** Keeps a file that came from outside. Until a record takes it, it is like an upload that nobody has saved. */
export async function storeArrived(me: Me, collection: UploadCollection, name: string, content: Buffer) {
  const { backend } = me
  await leaveSpace(backend.folder)
  const size = content.length
  const versions = { original: { size, type: typeOf(content.subarray(0, 8)) } }
  const file = clean(FileRecord, { collection, name: readableName(name), size, versions, company_id: me.tenantId })
  me.transaction(() => me.insert(Files, file))
  await mkdir(folderOf(backend, file), { recursive: true })
  await writeFile(pathOnDisk(backend, file), content)
  makeSmallerVersions(backend, file)
  return file._id
}

/** What a stopped process left: complete uploads become files. */
export async function finishUploads(backend: Backend) {
  const store = new UploadStore(backend)
  for (const id of store.ids()) {
    const upload = await store.getUpload(id).catch(() => undefined)
    if (!upload || upload.offset !== upload.size) continue
    // The next start may find space for it.
    const waits = await accept(backend, store, upload).then(() => false, isDiskFull)
    if (!waits) await store.remove(id)
  }
}

export const removeBrokenUploads = (backend: Backend) => new UploadStore(backend).removeResting(resumableFor)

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
