import { existsSync } from 'node:fs'
import { rename, rm, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import serveFolder from '@fastify/static'
import { leaveSpace } from 'backend/files/uploadStore'
import type { Backend } from 'backend/platform/backend'
import { fetchOutside } from 'backend/platform/mayReach'
import { forbidden, type Me } from 'backend/platform/me'
import { temporaryFolder } from 'backend/platform/temporaryFolder'
import { newTicket, readTicket } from 'backend/platform/tickets'
import type { FastifyInstance } from 'fastify'
import { CallError } from 'live/CallError'
import { canSeeRecording } from 'model/accounts/userHelpers'
import { endpointsAt } from 'model/platform/endpoints'
import { isStandInHost } from 'model/platform/standIns'
import type { CallRecord } from 'model/telephony/calls'
import { wantedCall } from './seenCalls'

/** A long call, with pauses. */
const validFor = 2 * 60 * 60_000

/** For the address of a recording, since players know no login. */
interface RecordingTicket {
  userId: string
  callId: string
  until: number
}

/** Opens the recording of a call to this person. Where there is none, he hears so now. */
export async function openRecording(me: Me, callId: string): Promise<string> {
  await recordingOf(me, callId)
  const ticket: RecordingTicket = { userId: me.id, callId, until: Date.now() + validFor }
  return newTicket(me.backend.vault, 'recording', ticket)
}

/** What the simulated exchange records. */
const standIn = fileURLToPath(new URL('../demo/files/call.wav', import.meta.url))

/** Where it can be heard. A folder of an exchange is out of our reach, and so is what one simulated that is gone. */
function sourceOf(me: Me, recordingUrl: string | undefined): URL | 'standIn' | undefined {
  if (!recordingUrl) return undefined
  const address = URL.canParse(recordingUrl) ? new URL(recordingUrl) : undefined
  const host = address?.hostname ?? me.tenant.sipSettings?.server ?? ''
  return isStandInHost(host) ? 'standIn' : address
}

export const canBeHeard = (me: Me, { recordingUrl }: Pick<CallRecord, 'recordingUrl'>) =>
  !!canSeeRecording(me.rights) && !!sourceOf(me, recordingUrl)

/** A file of this machine. */
async function recordingOf(me: Me, callId: string): Promise<string> {
  const call = wantedCall(me, callId)
  if (!canSeeRecording(me.rights)) throw forbidden()
  const address = sourceOf(me, call.recordingUrl)
  if (!address) throw new CallError('noAudioFound')
  if (address === 'standIn') return standIn
  const [form = '.mp3'] = /\.(mp3|ogg|wav)$/.exec(address.pathname) ?? []
  return fetchRecording(me.backend, address.href, `${me.tenantId} ${encodeURIComponent(callId)}${form}`)
}

let folder: string | undefined

/** Several people may ask for one at a time. */
const coming = new Map<string, Promise<string>>()

/** Keeps it while somebody may go on listening: players ask for it piece by piece. */
async function fetchRecording(backend: Backend, address: string, name: string): Promise<string> {
  folder ??= temporaryFolder()
  const file = join(folder, name)
  if (existsSync(file)) return file
  const fetched = coming.get(file) ?? fetchTo(file, backend, address).finally(() => coming.delete(file))
  coming.set(file, fetched)
  return fetched
}

async function fetchTo(file: string, backend: Backend, address: string): Promise<string> {
  const part = `${file}.part`
  await leaveSpace(dirname(file))
  try {
    const status = await fetchOutside(backend, address, part)
    if (status !== 200 || (await stat(part)).size === 0) throw new CallError('noAudioFound')
    await rename(part, file)
  } finally {
    await rm(part, { force: true })
  }
  setTimeout(() => rm(file, { force: true }).catch(console.error), validFor).unref()
  return file
}

interface Address {
  Querystring: { token?: string; download?: string }
}

export async function serveRecordings(http: FastifyInstance, { backend }: { backend: Backend }) {
  await http.register(serveFolder, { serve: false })
  const [path = ''] = endpointsAt('').Telephony_Service.HTTPFileEndpoint.split('?')

  http.get<Address>(path, async ({ query: { token, download } }, reply) => {
    const ticket = readTicket<RecordingTicket>(backend.vault, 'recording', token)
    if (!ticket || ticket.until < Date.now()) return reply.code(403).send({ error: 'Forbidden' })
    try {
      // He may have lost the right since.
      const file = await recordingOf(backend.member(ticket.userId), ticket.callId)
      reply.headers({ 'x-content-type-options': 'nosniff', 'cache-control': 'no-store' })
      const options = { root: dirname(file), cacheControl: false }
      if (download === undefined) return reply.sendFile(basename(file), options)
      return reply.download(basename(file), `${ticket.callId}${extname(file)}`, options)
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      return reply.callNotFound()
    }
  })
}
