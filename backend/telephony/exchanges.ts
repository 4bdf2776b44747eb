import type { Backend } from 'backend/platform/backend'
import type { Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { CallError } from 'live/CallError'
import { isStandInHost } from 'model/platform/standIns'
import type { SipSettings } from 'model/telephony/sipSettings'
import type { Exchange } from './exchange'
import { AmiConnections } from './kinds'
import { connectManaged, managed } from './managed'
import { exchangeMe } from './runningCalls'
import { endSimulated, simulated, startSimulated } from './simulated'

const hostOf = (address = '') => (URL.canParse(address) ? new URL(address).hostname : address)

/** How Azerizone is dialled is not known, so of its calls only those are real that it tells of itself. */
export const isSimulated = ({ provider, server }: Pick<SipSettings, 'provider' | 'server'>) =>
  provider === 'sip1' || isStandInHost(hostOf(server))

export function exchangeOf(me: Me): Exchange {
  const { sipSettings } = me.tenant
  // A softphone dials by itself.
  if (!sipSettings || sipSettings.provider === 'sip2') throw new CallError('telephony.notConnected')
  return isSimulated(sipSettings) ? simulated : managed
}

/** After its settings have changed, or are gone. */
export function startExchange(me: Me) {
  const { sipSettings } = me.tenant
  const isOurs = !!sipSettings && isSimulated(sipSettings)
  // What was wrong with the one before is no matter of the new one, which tells of itself.
  for (const { _id } of me.find(AmiConnections)) me.remove(AmiConnections, _id)
  if (isOurs && sipSettings.provider !== 'sip2') startSimulated(me)
  me.afterwards(() => connectManaged(me, sipSettings?.provider === 'sip3' && !isOurs ? sipSettings : undefined))
}

/** When the back-end starts. */
export function startExchanges(backend: Backend) {
  onItsOwn(() => endSimulated(backend))
  for (const tenant of backend.tenants) {
    const me = exchangeMe(backend, tenant)
    onItsOwn(() => me.transaction(() => startExchange(me)))
  }
}
