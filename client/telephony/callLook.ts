import { type Icon, IconPhoneCall, IconPhoneIncoming, IconPhoneOutgoing, IconPhonePause } from '@tabler/icons-react'
import { SipSettings, Users } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { fullName } from 'model/accounts/userHelpers'
import { shownNumber } from 'model/platform/phones'
import type { CallState } from 'model/telephony/followCalls'
import type { OwnCall } from 'model/telephony/phoneMethods'

export const stateLooks: Record<CallState, { icon: Icon; look: 'rings' | 'on' | 'held' }> = {
  callStatusConnecting: { icon: IconPhoneOutgoing, look: 'rings' },
  callStatusRinging: { icon: IconPhoneOutgoing, look: 'rings' },
  callStatusRingRing: { icon: IconPhoneIncoming, look: 'rings' },
  callStatusInCall: { icon: IconPhoneCall, look: 'on' },
  callStatusOnHold: { icon: IconPhonePause, look: 'held' },
}

interface Partner {
  name: string
  path: string
}

/** Whom the person talks to: a colleague, a contact, or a company where no contact is known. */
export function partnersOf({ number, caller }: OwnCall): Partner[] {
  const colleague = SipSettings.findOne()?.identities.find(({ username }) => username === number)?.userId
  const user = colleague && Users.get(colleague)
  if (user) return [{ name: fullName(user), path: `/user/${encodeURIComponent(user.username)}` }]
  const contacts = caller?.contacts ?? []
  if (contacts.length > 0)
    return contacts.map(({ _id, contactname }) => ({ name: contactname, path: `/contact/${_id}` }))
  return (caller?.companies ?? []).map(({ _id, companyname }) => ({ name: companyname, path: `/company/${_id}` }))
}

export const numberName = (number?: string) => shownNumber(number) || t('telephony.withheld')

export const callerName = (call: OwnCall) => partnersOf(call)[0]?.name ?? numberName(call.number)
