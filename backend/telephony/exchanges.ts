import { isStandInHost } from 'backend/platform/mayReach'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import type { SipSettings } from 'model/accounts/tenant'
import type { Exchange } from './exchange'
import { simulated, startSimulated } from './simulated'

const hostOf = (address = '') => (URL.canParse(address) ? new URL(address).hostname : address)

/** How Azerizone is dialled is not known, so of its calls only those are real that it tells of itself. */
export const isSimulated = ({ provider, server }: Pick<SipSettings, 'provider' | 'server'>) =>
  provider === 'sip1' || isStandInHost(hostOf(server))

export function exchangeOf(me: Me): Exchange {
  const { sipSettings } = me.tenant
  if (sipSettings && sipSettings.provider !== 'sip2' && isSimulated(sipSettings)) return simulated
  throw new CallError('telephony.notConnected')
}

/** After its settings have changed, or are gone. */
export function startExchange(me: Me) {
  const { sipSettings } = me.tenant
  if (sipSettings && sipSettings.provider !== 'sip2' && isSimulated(sipSettings)) startSimulated(me)
}
