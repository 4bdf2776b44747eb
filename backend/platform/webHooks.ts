import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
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

/** In bytes: what has happened in thousands of chats may come at once. */
const longestMessage = 1_048_576

/** Takes messages of an outside service. Their token says which company they are for; without it nobody learns of one. */
export function takeWebHook(http: FastifyInstance, backend: Backend, { address, token, take, isQuestion }: WebHook) {
  const [path = '', name = ''] = address.split(/[?=]/)
  const companyAt = (query: unknown) => {
    const shown = (query as Record<string, unknown>)[name]
    return backend.store
      .table(Tenants, '')
      .find()
      .filter(tenant => {
        const own = valueAt(tenant, token)
        return typeof own === 'string' && own !== '' && typeof shown === 'string' && isSameSecret(own, shown)
      })[0]
  }
  const refuse = (reply: FastifyReply) => reply.code(404).send({ error: 'Not found' })
  /** Before anything long is read, for which all others wait. */
  async function refuseStrangers({ query }: FastifyRequest, reply: FastifyReply) {
    if (!companyAt(query)) return refuse(reply)
  }
  http.post(path, { bodyLimit: longestMessage, onRequest: refuseStrangers }, async ({ query, body }, reply) => {
    const company = companyAt(query)
    if (!company) return refuse(reply)
    const answer = await take(backend, company._id, body)
    return isQuestion ? answer : { ok: true }
  })
}
