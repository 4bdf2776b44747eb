import { Tenants } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { PulpalSettings } from 'model/payments/paymentSettings'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { validate } from 'model/platform/schema'

/**
 * The company's account at the payment gateway. What it shares with the gateway is set once: links that customers have
 * already are signed with it.
 */
export function saveMerchant(me: Me, typed: Partial<PulpalSettings>): true {
  const { pulpalSettings: known } = me.needsRoot().tenant
  const { merchantName, merchantId, ...secrets } = typed
  // Somebody else has set it up while this form was open.
  if (known && secrets.deliveryToken && secrets.deliveryToken !== known.deliveryToken)
    throw new CallError(TolvanErrorReasons.duplicateKey)
  const pulpalSettings = { ...secrets, ...known, merchantName, merchantId }
  const [missing] = validate(PulpalSettings, pulpalSettings)
  if (missing) throw new CallError(missing.name, 'required')
  return me.change(Tenants, me.tenantId, { pulpalSettings: pulpalSettings as PulpalSettings })
}
