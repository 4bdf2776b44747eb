/*
 * Says how a call looks and what its other end is called. A number is resolved in a fixed order: a
 * colleague with that extension, then contacts, then companies, then the number itself, and last a
 * text for a withheld one. The settings and users are read at each call, so nothing is kept here
 * between calls.
 */
import { type Icon, IconPhoneCall, IconPhoneIncoming, IconPhoneOutgoing, IconPhonePause } from '@tabler/icons-react'
import { SipSettings, Users } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { profileOf } from 'client/record/people'
import { fullName } from 'model/accounts/userHelpers'
import { shownNumber } from 'model/platform/phones'
import { recordKinds } from 'model/record/recordKinds'
import type { CallState } from 'model/telephony/followCalls'
import type { OwnCall } from 'model/telephony/phoneMethods'
import type { CallStatus } from 'model/telephony/telephony'

/**
 * The Record type demands an entry for every CallState, so a new state does not compile until it
 * has an icon and a look.
 */
export const stateLooks: Record<CallState, { icon: Icon; look: 'rings' | 'on' | 'held' }> = {
  callStatusConnecting: { icon: IconPhoneOutgoing, look: 'rings' },
  callStatusRinging: { icon: IconPhoneOutgoing, look: 'rings' },
  callStatusRingRing: { icon: IconPhoneIncoming, look: 'rings' },
  callStatusInCall: { icon: IconPhoneCall, look: 'on' },
  callStatusOnHold: { icon: IconPhonePause, look: 'held' },
}

/** Each is a text key itself, but for one that says something else. */
export const directionKey = (direction: CallStatus) => (direction === 'error' ? 'telephony.error' : direction)

interface Partner {
  id: string
  name: string
  /** Nothing for a page that the person may not open. */
  path?: string
}

/** Whose extension it is. */
export function colleagueOn(extension?: string): Partner | undefined {
  // The extension has to equal the username exactly. An identity without a user, or a user who is
  // not in the collection, gives undefined, and partnersOf goes on to the contacts.
  const colleague = SipSettings.findOne()?.identities.find(({ username }) => username === extension)?.userId
  const user = colleague && Users.get(colleague)
  return user ? { id: user._id, name: fullName(user), path: profileOf(user._id) } : undefined
}

/** Whom the person talks to: a colleague, a contact, or a company where no contact is known. */
export function partnersOf({ number, caller }: OwnCall): Partner[] {
  const colleague = colleagueOn(number)
  if (colleague) return [colleague]
  // The caller is missing until the lookup has answered; the empty defaults then lead to an empty
  // list.
  const { contacts = [], companies = [] } = caller ?? {}
  const { contact, company } = recordKinds
  // Several contacts can share a number, and all of them are returned.
  if (contacts.length > 0)
    return contacts.map(({ _id, contactname }) => ({ id: _id, name: contactname, path: contact.path + _id }))
  return companies.map(({ _id, companyname }) => ({ id: _id, name: companyname, path: company.path + _id }))
}

export const numberName = (number?: string) => shownNumber(number) || t('telephony.withheld')

/**
 * With two contacts the first one's name is taken; with no partner at all it is the number.
 */
export const callerName = (call: OwnCall) => partnersOf(call)[0]?.name ?? numberName(call.number)
