import type { Backend } from 'backend/platform/backend'
import type { PaymentRequest } from 'model/payments/paymentMethods'
import type { PulpalSettings } from 'model/payments/paymentSettings'

/** A service that takes money from customers. Each has a file of its own beside this one. */
export interface PaymentGateway {
  /** The address where the customer pays. It throws when the service makes none. */
  linkFor(payment: PaymentRequest, merchant: PulpalSettings, backend: Backend): Promise<string>
}
