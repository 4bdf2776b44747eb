/*
 * Keeps the company's WhatsApp account in its tenant record and shows it to root. Saving lays the
 * typed form over what is stored and validates the sum; deleting passes no settings at all. Both
 * end in `connect`, which writes the account and the list of closed numbers in one change, so the
 * two agree.
 */
import { Chats } from 'backend/messaging/kinds'
import { atMostOne } from 'backend/platform/answers'
import { Tenants } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { withKeptSecrets, withoutSecrets } from 'model/accounts/formSecrets'
import type { WhatsappAccount } from 'model/messaging/whatsappMethods'
import { WazzupSettings } from 'model/messaging/whatsappSettings'
import { validate } from 'model/platform/schema'

/** It has the token of the address that the gateway calls: root copies it from here. */
export function shownAccount(me: Me) {
  const { wazzupSettings } = me.tenant
  if (!me.isRoot || !wazzupSettings) return []
  const { webhookToken } = wazzupSettings
  return atMostOne({ ...withoutSecrets({ wazzupSettings }).wazzupSettings, webhookToken, _id: me.tenantId })
}

export function saveAccount(me: Me, typed: WhatsappAccount): true {
  const { wazzupSettings: known } = me.needsRoot().tenant
  const kept = withKeptSecrets({ wazzupSettings: known }, { wazzupSettings: typed }).wazzupSettings
  // The typed fields win, and a field that the form does not send stays as stored. Channels pair
  // up by `_id`, so one with a new `_id` starts from the form alone.
  const channels = kept.channels.map(channel => ({
    ...known?.channels.find(({ _id }) => _id === channel._id),
    ...channel,
  }))
  // The gateway calls the first address for good.
  const { apiKey = '' } = kept
  const wazzupSettings = { ...kept, apiKey, channels, webhookToken: known?.webhookToken ?? kept.webhookToken }
  const [missing] = validate(WazzupSettings, wazzupSettings)
  if (missing) throw new CallError(missing.name, 'required')
  return connect(me, wazzupSettings)
}

export const deleteAccount = (me: Me): true => connect(me.needsRoot(), undefined)

/** What was written over numbers that are not there any more stays with their people. */
function connect(me: Me, wazzupSettings: WazzupSettings | undefined): true {
  const { wazzupSettings: before, closedWhatsapp = [] } = me.tenant
  const connected = new Set(wazzupSettings?.channels.map(({ from }) => from))
  // Say A and B were connected and only A is saved: B joins the closed ones if it has a chat, and
  // is dropped if it has none. Saving B again takes it off the list.
  const closed = [...closedWhatsapp, ...(before?.channels ?? [])].filter(
    ({ from }) => !connected.has(from) && me.lookUp(Chats, 'channel', from).length > 0,
  )
  return me.change(Tenants, me.tenantId, { wazzupSettings, closedWhatsapp: closed })
}
