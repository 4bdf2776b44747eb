import { currentUser } from 'client/platform/account'
import type { TextKey } from 'client/platform/texts'
import { customerControls } from 'client/record/search/commonControls'
import { type Control, choice, days, durations, text, tick } from 'client/record/search/controls'
import { canSeeAllCallHistory } from 'model/accounts/userHelpers'
import { callFilters } from 'model/telephony/telephony'

/** Directions and outcomes are text keys themselves. */
const entries = (values: readonly TextKey[]) => values.map(value => [value, value] as const)

const stateControls = (provider: 'sip1' | 'sip3') => {
  const { statuses, dispositions } = callFilters[provider]!
  return [
    choice('callStatus', 'callStatus', 'callDirection', {
      prompt: ['', 'callDirection'],
      entries: entries(statuses),
    }),
    choice('disposition', 'disposition', 'callStatus', { prompt: ['', 'callStatus'], entries: entries(dispositions) }),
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
    needs: rights => canSeeAllCallHistory(currentUser()!, rights),
  }),
  unseen,
]

/** The search where the exchange tells less. */
export const callSearchMinimal: readonly Control[] = [created, ...stateControls('sip1'), unseen]
