import { PaymentLink } from 'model/deals/deals'
import { done, method } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import type { z } from 'zod'
import { PulpalSettings } from './paymentSettings'

/** What a customer is to pay for; the address is made by the back-end. */
export const PaymentRequest = PaymentLink.omit({ link: true }).extend({ paymentId: Id })
export type PaymentRequest = z.infer<typeof PaymentRequest>

/** Makes a link for the record that the request names, or a new one in place of the old. */
const makeLink = method([PaymentRequest], done)

export const paymentMethods = {
  'lead.paymentLink': makeLink,
  'project.paymentLink': makeLink,
  /** Key, salt and token come with the first save alone. */
  'save.pulpalSettings': method([PulpalSettings.partial()], done),
  'delete.pulpalSettings': method([], done),
}
