import { Outgoing } from 'backend/outgoing/kinds'
import type { Backend } from 'backend/platform/backend'
import { Tenants } from 'backend/platform/kinds'
import { CompanyMe, type Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import type { SmsAccount } from 'model/messaging/smsMethods'
import { smsAccountOf, smsGatewayOf } from './gateway'
import { smsChannel } from './sending'

export async function saveAccount(me: Me, account: SmsAccount): Promise<true> {
  me.needsRoot()
  let balance: number
  try {
    balance = await smsGatewayOf(account).balanceOf(account, me)
  } catch (error) {
    console.error(error)
    throw new CallError('smsSettingsError')
  }
  return me.transaction(() => me.change(Tenants, me.tenantId, { smsSettings: { ...account, balance } }))
}

/** What has been paid stays with the company. */
export function deleteAccount(me: Me): true {
  const { balance } = me.needsRoot().tenant.smsSettings ?? {}
  return me.change(Tenants, me.tenantId, { smsSettings: { balance } })
}

/** Companies pay for more at their services, and may send from elsewhere with the same account. */
export async function followBalances(backend: Backend) {
  await Promise.all(backend.tenants.map(tenant => followBalance(new CompanyMe(backend, tenant)).catch(console.error)))
}

async function followBalance(me: Me) {
  const account = smsAccountOf(me)
  // The service does not know yet of those that are on their way.
  if (!account || me.lookUp(Outgoing, 'channel', smsChannel.name).length > 0) return
  const { smsSettings } = me.tenant
  const balance = await smsGatewayOf(account).balanceOf(account, me)
  // Somebody has sent SMS meanwhile, or connected another account.
  if (me.backend.store.isClosed || me.tenant.smsSettings !== smsSettings || balance === smsSettings?.balance) return
  me.transaction(() => me.change(Tenants, me.tenantId, { smsSettings: { ...smsSettings, balance } }))
}
