import type { Backend } from 'backend/platform/backend'
import { Deals, Projects } from 'backend/platform/kinds'
import { newToken } from 'backend/platform/secrets'
import type { FastifyInstance } from 'fastify'
import type { PaymentLink } from 'model/deals/deals'
import type { PaymentGateway } from './gateway'

const path = '/pay/'

/** In place of a payment service: its pages lie here, say what is to be paid, and take no money. */
export const standIn: PaymentGateway = {
  linkFor: async (_payment, _merchant, { publicUrl }) => publicUrl + path + newToken(),
}

export async function servePayments(http: FastifyInstance, { backend }: { backend: Backend }) {
  http.get(`${path}:token`, ({ params }, reply) => {
    const payment = paymentAt(backend, backend.publicUrl + path + (params as { token: string }).token)
    if (!payment) return reply.callNotFound()
    return reply
      .headers({ 'content-security-policy': "default-src 'none'", 'referrer-policy': 'no-referrer' })
      .type('text/html; charset=utf-8')
      .send(pageOf(payment))
  })
}

function paymentAt({ store, tenants }: Backend, link: string): PaymentLink | undefined {
  const found = tenants.flatMap(tenant =>
    [Deals, Projects].flatMap(kind =>
      store.table<{ _id: string; paymentLink?: PaymentLink }>(kind, tenant).lookUp('paymentLink.link', link),
    ),
  )
  return found[0]?.paymentLink
}

const pageOf = ({ name, description, amount }: PaymentLink) =>
  [
    '<!doctype html><meta name="viewport" content="width=device-width"><title>Tolvan</title>',
    ...(['az', 'en', 'ru'] as const).map(
      language =>
        `<section lang="${language}"><h1>${escaped(name[language])}</h1><p>${escaped(description[language])}</p></section>`,
    ),
    `<p><strong>${amount.toFixed(2)} AZN</strong></p>`,
    '<p lang="az">Ödəniş xidməti qoşulmayıb: pul çıxılmır.</p>',
    '<p lang="en">No payment service is connected: nothing is charged.</p>',
    '<p lang="ru">Платёжный сервис не подключён: деньги не списываются.</p>',
  ].join('\n')

const escaped = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)
