import { ClientCompanies } from 'backend/companies/kinds'
import { Contacts } from 'backend/contacts/kinds'
import type { Backend } from 'backend/platform/backend'
import { worksHere } from 'backend/platform/caretakers'
import { CompanyMe } from 'backend/platform/me'
import type { WebHook } from 'backend/platform/webHooks'
import { callerOf } from 'backend/staged/reach'
import { CallError } from 'live/CallError'
import { endpointsAt } from 'model/platform/endpoints'
import { AzerizoneMessage, azerizoneNews } from 'model/telephony/exchangeNews'
import type { Exchange } from './exchange'
import { RunningCalls } from './kinds'
import { leaveCall, tellCall } from './runningCalls'

const { AzerizoneEventEndpoint, AzerizoneRedirectEndpoint } = endpointsAt('').Telephony_Service
const token = 'sipSettings.apiWebhookToken'

/** How it is dialled is not known: people use their phones, and it tells of their calls. */
export const azerizone: Exchange = {
  dial: refuse,
  hangUp: leaveCall,
  queue: refuse,
}

function refuse(): never {
  throw new CallError('telephony.dialOnPhone')
}

function read(message: unknown): AzerizoneMessage {
  const { success, data } = AzerizoneMessage.safeParse(message)
  if (!success) throw Object.assign(new Error('This is no message about a call'), { statusCode: 400 })
  return data
}

/** Azerizone tells of each change of a call. */
export const azerizoneCalls: WebHook = {
  address: AzerizoneEventEndpoint,
  token,
  take(backend, tenant, sent) {
    const message = read(sent)
    const news = azerizoneNews(message)
    if (!news) return
    const me = new CompanyMe(backend, tenant)
    const isOurs = ({ username }: { username: string }) => username === message.internalNumber
    const called = me.tenant.sipSettings?.identities.find(isOurs)?.username
    const ringing = me.find(RunningCalls).find(({ calls }) => calls.some(({ names }) => names.includes(news.name)))?._id
    me.transaction(() => {
      // It may go on to another extension, where somebody answers.
      if (ringing && called && ringing !== called) tellCall(me, ringing, { name: news.name, outcome: 'elsewhere' })
      const extension = called ?? ringing
      // A customer who gave up before any phone rang is a missed call all the same.
      if (extension || !news.state) tellCall(me, extension ?? '', news)
    })
  },
}

/** Azerizone asks where a customer is to be put through: to whom looks after him, if that person wants it so. */
export const azerizoneRedirects: WebHook = {
  address: AzerizoneRedirectEndpoint,
  token,
  isQuestion: true,
  take: (backend, tenant, sent) => ({ internalNumber: extensionFor(backend, tenant, read(sent).source ?? '') }),
}

function extensionFor(backend: Backend, tenant: string, number: string): string | null {
  const me = new CompanyMe(backend, tenant, '', { contacts: ['show'], companies: ['show'] })
  const { contacts, companies } = callerOf(me, number)
  const responsible = [
    ...contacts.map(({ _id }) => me.get(Contacts, _id)?.responsibleUser),
    ...companies.map(({ _id }) => me.get(ClientCompanies, _id)?.responsibleUser),
  ]
  const identity = me.tenant.sipSettings?.identities.find(
    ({ userId, autoTransfer }) => autoTransfer && responsible.includes(userId) && worksHere(me, userId),
  )
  return identity?.username ?? null
}
