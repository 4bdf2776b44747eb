import { type Icon, IconPhoneCall, IconPhoneIncoming, IconPhoneOutgoing, IconPhonePause } from '@tabler/icons-react'
import { SipSettings, Users } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { profileOf } from 'client/record/people'
import { fullName } from 'model/accounts/userHelpers'
import { shownNumber } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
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
  id: string
  name: string
  /** Nothing for a page that the person may not open. */
  path?: string
}

/** Whom the person talks to: a colleague, a contact, or a company where no contact is known. */
export function partnersOf({ number, caller }: OwnCall): Partner[] {
  const colleague = SipSettings.findOne()?.identities.find(({ username }) => username === number)?.userId
  const user = colleague && Users.get(colleague)
  if (user) return [{ id: user._id, name: fullName(user), path: profileOf(user._id) }]
  const { contacts = [], companies = [] } = caller ?? {}
  const { contact, company } = recordKinds
  if (contacts.length > 0)
    return contacts.map(({ _id, contactname }) => ({ id: _id, name: contactname, path: contact.path + _id }))
  return companies.map(({ _id, companyname }) => ({ id: _id, name: companyname, path: company.path + _id }))
}

export const numberName = (number?: string) => shownNumber(number) || t('telephony.withheld')

export const callerName = (call: OwnCall) => partnersOf(call)[0]?.name ?? numberName(call.number)
