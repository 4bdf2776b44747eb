import { atMostOne } from 'backend/platform/answers'
import { Tenants } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { withKeptSecrets, withoutSecrets } from 'model/accounts/formSecrets'
import { WazzupSettings } from 'model/accounts/tenant'
import type { WhatsappAccount } from 'model/messaging/whatsappMethods'
import { validate } from 'model/platform/schema'

/** With the token of the address that the gateway calls: root copies it from here. */
export function shownAccount(me: Me) {
  const { wazzupSettings } = me.tenant
  if (!me.isRoot || !wazzupSettings) return []
  const { webhookToken } = wazzupSettings
  return atMostOne({ ...withoutSecrets({ wazzupSettings }).wazzupSettings, webhookToken, _id: me.tenantId })
}

export function saveAccount(me: Me, typed: WhatsappAccount): true {
  const { wazzupSettings: known } = me.needsRoot().tenant
  const kept = withKeptSecrets({ wazzupSettings: known }, { wazzupSettings: typed }).wazzupSettings
  const channels = kept.channels.map(channel => ({
    ...known?.channels.find(({ _id }) => _id === channel._id),
    ...channel,
  }))
  // The gateway calls the first address for good.
  const { apiKey = '' } = kept
  const wazzupSettings = { ...kept, apiKey, channels, webhookToken: known?.webhookToken ?? kept.webhookToken }
  const [missing] = validate(WazzupSettings, wazzupSettings)
  if (missing) throw new CallError(missing.name, 'required')
  return me.change(Tenants, me.tenantId, { wazzupSettings })
}

/** The chats stay, and are there again with the same number. */
export const deleteAccount = (me: Me): true =>
  me.needsRoot().change(Tenants, me.tenantId, { wazzupSettings: undefined })
