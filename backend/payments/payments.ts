/*
 * Turns a request for payment into a link, for deals and projects alike. A stored record goes
 * through makeLink, which writes the link and reports the edit; a record still to be stored goes
 * through firstLink, which only returns the link to its caller. Both rely on withLink to check
 * merchant and currency before the gateway is asked.
 */
import { answers, slow } from 'backend/platform/answers'
import { Currencies, type Kind, Tenants } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { recordTables } from 'backend/platform/recordTables'
import { mustEdit } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { sentBefore } from 'backend/record/newRecords'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import type { DealRecord, PaymentLink } from 'model/deals/deals'
import { type PaymentRequest, paymentMethods } from 'model/payments/paymentMethods'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import type { StagedKind } from 'model/record/recordKinds'
import { paymentGatewayOf } from './gateway'
import { saveMerchant } from './merchant'

/** Makes the link for a record that is there. */
export async function makeLink(me: Me, kind: StagedKind, request: PaymentRequest): Promise<PaymentLink> {
  mustEdit(me, kind, 'paymentLink')
  const table: Kind<Pick<DealRecord, '_id' | 'currency' | 'paymentLink'>> = recordTables[kind]
  // The currency is read from the stored record, so the request cannot choose it.
  const { currency } = me.wants(table, request.paymentId)
  const paymentLink = await withLink(me, request, currency)
  // The gateway has answered by now. Only the write and its event share the transaction, and the
  // record is read again so that the event carries the new link.
  me.transaction(() => {
    me.change(table, request.paymentId, { paymentLink })
    happened(me, {
      type: kind === 'deal' ? 'lead' : kind,
      action: 'edit',
      record: me.wants(table, request.paymentId),
    })
  })
  return paymentLink
}

const askFor = (kind: StagedKind) =>
  slow(async (me: Me, request: PaymentRequest): Promise<true> => {
    await makeLink(me, kind, request)
    return true
  })

/**
 * Once the settings are deleted, withLink refuses further links for this tenant.
 */
export const paymentAnswers = answers(paymentMethods, {
  'lead.paymentLink': askFor('deal'),
  'project.paymentLink': askFor('project'),
  'save.pulpalSettings': saveMerchant,
  'delete.pulpalSettings': me => me.needsRoot().change(Tenants, me.tenantId, { pulpalSettings: undefined }),
})

/**
 * The link of a new record, which is asked for before that is stored. When the same form comes again, a customer may have
 * the address already.
 */
export async function firstLink(
  me: Me,
  kind: StagedKind,
  { _id, currency, paymentLink }: { _id: string; currency: string; paymentLink?: Omit<PaymentRequest, 'paymentId'> },
): Promise<PaymentLink | undefined> {
  if (!paymentLink) return undefined
  const request = { ...paymentLink, paymentId: _id }
  const sent: Partial<DealRecord> = sentBefore(me, recordTables[kind] as Kind<DealRecord>, _id) ?? {}
  // After a change of currency the old link does not count, and withLink checks the new one.
  const known = sent.currency === currency ? sent.paymentLink : undefined
  // The request is laid over the known link: if that changes nothing, the address stays. An amount
  // of 10 sent again as 10 keeps it, while 12 gets a new one.
  return known && isSame({ ...known, ...request }, known) ? known : withLink(me, request, currency)
}

/** The request with the address where the customer pays. */
async function withLink(me: Me, request: PaymentRequest, currency: string | undefined): Promise<PaymentLink> {
  const { pulpalSettings } = me.tenant
  const refused = new CallError(TolvanErrorReasons.paymentError)
  // The service knows no other money.
  if (!pulpalSettings || me.table(Currencies).get(currency ?? '')?.name !== 'AZN') throw refused
  try {
    // The link stands behind the spread, so an address that came with the request is overwritten.
    return { ...request, link: await paymentGatewayOf(pulpalSettings).linkFor(request, pulpalSettings, me) }
  } catch (error) {
    console.error(error)
    throw refused
  }
}
