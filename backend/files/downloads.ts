/*
 * Sends stored files to the people who may see them. The token in the address finds the person,
 * the person's company holds the file record, and mayOpen compares that record with what the
 * person may see. Without a valid token the answer is 403; a missing file, a wrong collection and
 * a file that the person may not open all give the same 404.
 */
import { join } from 'node:path'
import serveFolder from '@fastify/static'
import type { Backend } from 'backend/platform/backend'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import type { FastifyInstance } from 'fastify'
import { CallError } from 'live/CallError'
import type { FileVersion } from 'model/files/files'
import { mayOpen } from './attachments'
import { Files } from './kinds'

interface Address {
  Params: { collection: string; id: string; version: FileVersion }
  Querystring: { xmtok?: string; download?: string }
}

/** Files of a company, for its own people. */
export async function serveFiles(http: FastifyInstance, { backend }: { backend: Backend }) {
  await http.register(serveFolder, { serve: false })

  http.get<Address>('/cdn/storage/:collection/:id/:version', ({ params, query }, reply) => {
    const me = ownerOfToken(backend, query.xmtok)
    if (!me) return reply.code(403).send({ error: 'Forbidden' })
    const file = me.get(Files, params.id)
    if (file?.collection !== params.collection || !mayOpen(me, file)) return reply.callNotFound()

    // A picture stands in for its smaller version until that is made.
    const version = Object.hasOwn(file.versions, params.version) ? params.version : 'original'
    const { type } = file.versions[version]!
    // A preview that is not made yet gives the original with no-store, so the browser asks again
    // later and gets the real one.
    reply.headers({
      'content-type': type,
      'x-content-type-options': 'nosniff',
      'cache-control': version === params.version ? 'private, max-age=31536000, immutable' : 'no-store',
    })
    // Both are off so that the headers set above stand.
    const options = { root: join(backend.folder, 'files', me.tenantId), contentType: false, cacheControl: false }
    const place = `${file._id}/${version}`
    // Even an empty download parameter makes a picture a download, as only undefined shows it.
    const isShown = type.startsWith('image/') && query.download === undefined
    return isShown ? reply.sendFile(place, options) : reply.download(place, file.name, options)
  })
}

/** The person whose links carry this token, when his account is in order. */
function ownerOfToken(backend: Backend, token: string | undefined): Me | undefined {
  const [user] = token ? backend.store.table(Users, '').lookUp('profile.refreshToken', token) : []
  if (!user) return
  try {
    return backend.member(user._id)
  } catch (error) {
    // The person may not come in, which ends as 403. Other errors go on to the server.
    if (!(error instanceof CallError)) throw error
  }
}
