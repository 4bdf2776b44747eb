/*
 * Makes payment links that lead to pages of this backend, and serves those pages. The caller of
 * linkFor stores the link on a deal or project; a visit rebuilds the full address from the token
 * and looks it up there. Both sides must therefore use the same publicUrl and path. Failed visits
 * are counted by the address they come from.
 */
import { Deals } from 'backend/deals/kinds'
import { addressOf } from 'backend/platform/addressOf'
import { Attempts } from 'backend/platform/attempts'
import type { Backend } from 'backend/platform/backend'
import { newToken } from 'backend/platform/secrets'
import { Projects } from 'backend/projects/kinds'
import { html } from 'backend/sites/html'
import { sendPage } from 'backend/sites/page'
import type { FastifyInstance } from 'fastify'
import type { PaymentLink } from 'model/deals/deals'
import type { PaymentGateway } from './gateway'

const path = '/pay/'

/** In place of a payment service: its pages lie here, say what is to be paid, and take no money. */
export const paymentStandIn: PaymentGateway = {
  linkFor: async (_payment, _merchant, { backend }) => backend.publicUrl + path + newToken(),
}

/** Nobody finds a payment of somebody else by trying. */
const guesses = new Attempts(30)

export async function servePayments(http: FastifyInstance, { backend }: { backend: Backend }) {
  http.get(`${path}:token`, ({ params, raw }, reply) => {
    const address = addressOf(raw)
    const link = backend.publicUrl + path + (params as { token: string }).token
    // Whoever has used up his guesses gets 404 even for a link that exists. Successful visits are
    // not counted, so a customer may reload his page.
    const payment = guesses.exceeded(address) ? undefined : paymentAt(backend, link)
    if (!payment) guesses.add(address)
    const body = payment ? pageOf(payment) : notFound
    return sendPage(reply, { status: payment ? 200 : 404, language: 'az', title: 'Tolvan', body })
  })
}

function paymentAt({ store, tenants }: Backend, link: string): PaymentLink | undefined {
  // A visitor is not signed in and the token names no company, so the deals and projects of all
  // tenants are searched.
  const found = tenants.flatMap(tenant =>
    [Deals, Projects].flatMap(kind =>
      store.table<{ _id: string; paymentLink?: PaymentLink }>(kind, tenant).lookUp('paymentLink.link', link),
    ),
  )
  return found[0]?.paymentLink
}

const languages = ['az', 'en', 'ru'] as const

/**
 * The html template escapes the texts, so markup in a name shows as plain characters. AZN is
 * written out because withLink makes links for no other currency.
 */
const pageOf = ({ name, description, amount }: PaymentLink) => html`${languages.map(
  language =>
    html`<section lang="${language}"><h1>${name[language]}</h1><p class="words">${description[language]}</p></section>`,
)}
<p><strong>${amount.toFixed(2)} AZN</strong></p>
<p lang="az">Ödəniş xidməti qoşulmayıb: pul çıxılmır.</p>
<p lang="en">No payment service is connected: nothing is charged.</p>
<p lang="ru">Платёжный сервис не подключён: деньги не списываются.</p>`

const notFound = html`<p lang="az">Belə ödəniş yoxdur.</p>
<p lang="en">There is no such payment.</p>
<p lang="ru">Такого платежа нет.</p>`
