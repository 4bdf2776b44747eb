import { createHmac } from 'node:crypto'
import { Journal } from 'backend/activity/kinds'
import { Deals } from 'backend/deals/kinds'
import { addIncome } from 'backend/finance/money'
import type { Backend } from 'backend/platform/backend'
import { successor } from 'backend/platform/caretakers'
import { Currencies } from 'backend/platform/kinds'
import { CompanyMe } from 'backend/platform/me'
import { isSameSecret } from 'backend/platform/secrets'
import type { WebHook } from 'backend/platform/webHooks'
import { Projects } from 'backend/projects/kinds'
import type { PulpalSettings } from 'model/payments/paymentSettings'
import { endpointsAt } from 'model/platform/endpoints'
import { Amount, Id, record, text } from 'model/platform/schema'
import type { z } from 'zod'

/** What the gateway says about a customer who has paid. The form of it is ours. */
const PaymentResult = record({
  /** The gateway's own number for it. */
  _id: Id,
  /** The deal or the project whose link was paid. */
  paymentId: Id,
  amount: Amount.positive(),
  signature: text(),
})
type PaymentResult = z.infer<typeof PaymentResult>

export const signatureOf = (
  { _id, paymentId, amount }: Omit<PaymentResult, 'signature'>,
  { key, salt }: Pick<PulpalSettings, 'key' | 'salt'>,
) =>
  createHmac('sha256', key)
    .update([salt, _id, paymentId, amount.toFixed(2)].join('\n'))
    .digest('hex')

export const pulpalResults: WebHook = {
  address: endpointsAt('').WebAPIWebHooks.Pulpal,
  token: 'pulpalSettings.deliveryToken',
  take: book,
}

/** Makes an income of it, once, however often it is told. */
function book(backend: Backend, tenant: string, message: unknown) {
  const me = new CompanyMe(backend, tenant, 'PulPal', { deals: ['show'], projects: ['show'], incomes: ['add'] })
  const { success, data: result } = PaymentResult.safeParse(message)
  const merchant = me.tenant.pulpalSettings
  if (!success || !merchant || !isSameSecret(result.signature, signatureOf(result, merchant)))
    throw Object.assign(new Error('Not signed with the key of the company'), { statusCode: 400 })
  const _id = `pulpal-${result._id}`
  // The journal remembers it for ever, also when colleagues have deleted the income since.
  if (me.entries(Journal).newest({ key: _id }, 0, 1).length > 0) return
  const deal = me.get(Deals, result.paymentId)
  // A deal is paid for through its project.
  const project = me.get(Projects, deal ? (deal.project_id ?? '') : result.paymentId)
  const paid = deal ?? project
  // The gateway knows no other money.
  const currency = me.table(Currencies).find({ name: 'AZN' })[0]!._id
  // All money of a project is in one currency.
  const isPayment = project?.currency === currency
  const { signature: _, ...told } = result
  me.transaction(() =>
    addIncome(me, {
      _id,
      name: (paid?.paymentLink?.name.az ?? 'PulPal').slice(0, 50),
      amount: result.amount,
      currency,
      date: new Date(),
      // Whoever may see what was paid for may see that it was paid.
      responsibleUser: successor(me, paid?.responsibleUser),
      groupId: paid?.groupId,
      contact: deal?.contacts,
      company: deal?.company,
      ...(isPayment && { project: project._id }),
      type: isPayment ? 'payment' : 'income',
      pulpalPaymentResult: told,
    }),
  )
}
