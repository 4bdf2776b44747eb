/*
 * Declares the controls for searching calls, as a full list and a smaller one. Both take their
 * choices of status and disposition from stateControls, which differ by provider, and share the
 * controls for the date and for unseen calls.
 */
import { currentUser } from 'client/platform/account'
import { customerControls } from 'client/record/search/commonControls'
import { type Control, choice, days, durations, text, tick } from 'client/record/search/controls'
import { canSeeAllCallHistory } from 'model/accounts/userHelpers'
import { callFilters } from 'model/telephony/telephony'
import { directionKey } from './callLook'

/**
 * Each entry is a pair of the value searched for and its text key. A direction gets its key from
 * directionKey, while a disposition is its own key.
 */
const stateControls = (provider: 'sip1' | 'sip3') => {
  const { statuses, dispositions } = callFilters[provider]!
  return [
    choice('callStatus', 'callStatus', 'callDirection', {
      prompt: ['', 'callDirection'],
      entries: statuses.map(direction => [direction, directionKey(direction)]),
    }),
    choice('disposition', 'disposition', 'callStatus', {
      prompt: ['', 'callStatus'],
      entries: dispositions.map(end => [end, end]),
    }),
  ]
}

const created = days('createdAt', 'createdAtCallHistory', 'contact.createdAt', {
  names: ['callHCreatedAtS', 'callHCreatedAtE'],
})
const unseen = tick('nonRead', 'nonReadCall', 'nonRead')

export const callSearch: readonly Control[] = [
  text('from', 'fromNumber', 'fromNumber'),
  text('to', 'toNumber', 'toNumber'),
  durations('duration', '', 'callDuration', { names: ['callDurationS', 'callDurationE'] }),
  created,
  ...stateControls('sip3'),
  ...customerControls,
  choice('userId', 'inputUserId', 'user', {
    from: 'people',
    prompt: ['', 'chooseUser'],
    // Asked with the rights at hand and not at import, when there may be no current user yet.
    needs: rights => canSeeAllCallHistory(currentUser()!, rights),
  }),
  unseen,
]

/** The search where the exchange tells less. */
export const callSearchMinimal: readonly Control[] = [created, ...stateControls('sip1'), unseen]
