import type { FastifyInstance } from 'fastify'
import { valueAt } from 'live/selector'
import type { Backend } from './backend'
import { Tenants } from './kinds'
import { isSameSecret } from './secrets'

export interface WebHook {
  /** As `endpointsAt` names it, with the name of its token: "/wazzup/webhook?secret=". */
  address: string
  /** Where the company keeps the token. */
  token: string
  /** Stores what has happened. It may be told twice. */
  take(backend: Backend, tenant: string, message: unknown): unknown
  /** The service wants to know what `take` gives back. */
  isQuestion?: true
}

/** Takes messages of an outside service. Their token says which company they are for; without it nobody learns of one. */
export function takeWebHook(http: FastifyInstance, backend: Backend, { address, token, take, isQuestion }: WebHook) {
  const [path = '', name = ''] = address.split(/[?=]/)
  http.post(path, async ({ query, body }, reply) => {
    const shown = (query as Record<string, unknown>)[name]
    const company = backend.store
      .table(Tenants, '')
      .find()
      .filter(tenant => {
        const own = valueAt(tenant, token)
        return typeof own === 'string' && own !== '' && typeof shown === 'string' && isSameSecret(own, shown)
      })[0]
    if (!company) return reply.code(404).send({ error: 'Not found' })
    const answer = await take(backend, company._id, body)
    return isQuestion ? answer : { ok: true }
  })
}
