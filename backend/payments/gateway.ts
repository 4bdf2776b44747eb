import type { Me } from 'backend/platform/me'
import type { PaymentRequest } from 'model/payments/paymentMethods'
import type { PulpalSettings } from 'model/payments/paymentSettings'
import { paymentStandIn } from './standIn'

/** A service that takes money from customers. */
export interface PaymentGateway {
  /** The address where the customer pays. It throws when the service makes none. */
  linkFor(payment: PaymentRequest, merchant: PulpalSettings, me: Me): Promise<string>
}

export const paymentGatewayOf = (_merchant: PulpalSettings): PaymentGateway => paymentStandIn
