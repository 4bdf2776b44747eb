import type { Backend } from 'backend/platform/backend'
import { CompanyMe, type Me } from 'backend/platform/me'
import { onItsOwn } from 'backend/platform/onItsOwn'
import { CallError } from 'live/CallError'
import { isStandInHost } from 'model/platform/standIns'
import type { SipSettings } from 'model/telephony/sipSettings'
import { azerizone } from './azerizone'
import type { Exchange } from './exchange'
import { AmiConnections, CallQueues } from './kinds'
import { connectManaged, managed } from './managed'
import { endSimulated, simulated, startSimulated } from './simulated'

const hostOf = (address = '') => (URL.canParse(address) ? new URL(address).hostname : address)

export const isSimulated = ({ server }: Pick<SipSettings, 'server'>) => isStandInHost(hostOf(server))

export function exchangeOf(me: Me): Exchange {
  const { sipSettings } = me.tenant
  // A softphone dials by itself.
  if (!sipSettings || sipSettings.provider === 'sip2') throw new CallError('telephony.notConnected')
  if (sipSettings.provider === 'sip1') return azerizone
  return isSimulated(sipSettings) ? simulated : managed
}

/** After its settings have changed, or are gone. Before, it was heard of until a moment ago. */
export function startExchange(me: Me, heardUntil = new Date()) {
  const { sipSettings } = me.tenant
  const isOurs = !!sipSettings && isSimulated(sipSettings)
  // What was wrong with the one before is no matter of the new one, which tells of itself.
  for (const { _id } of me.find(AmiConnections)) me.remove(AmiConnections, _id)
  if (isOurs && sipSettings.provider === 'sip3') startSimulated(me)
  else for (const { _id } of me.find(CallQueues)) me.remove(CallQueues, _id)
  const isManaged = sipSettings?.provider === 'sip3' && !isOurs
  me.afterwards(() => connectManaged(me, isManaged ? sipSettings : undefined, heardUntil))
}

/** When the back-end starts. */
export function startExchanges(backend: Backend) {
  onItsOwn(() => endSimulated(backend))
  for (const tenant of backend.tenants) {
    const me = new CompanyMe(backend, tenant)
    onItsOwn(() => me.transaction(() => startExchange(me, backend.store.storage.lastWrite)))
  }
}
