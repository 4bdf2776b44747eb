/*
 * Shows four figures about calls from two subscriptions, one for today's counts and one for the
 * callers waiting now. Both take the chosen colleague as their argument, so a choice in the select
 * changes all the figures together.
 */
import { currentUser } from 'client/platform/account'
import { SipSettings } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { numberText } from 'client/platform/numbers'
import { currentRights } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import { textWith } from 'client/platform/textWith'
import { PersonSelect } from 'client/record/fields/selects'
import { observer } from 'mobx-react-lite'
import { canSeeAllCallHistory } from 'model/accounts/userHelpers'
import { useState } from 'react'
import styles from './TodaysCalls.module.css'

/** How many calls there were today: of all, or of the colleague who is chosen beside them. */
export const TodaysCalls = observer(function TodaysCalls() {
  // The empty string is the value of the prompt, so going back to the prompt also takes the choice
  // back.
  const [person, setPerson] = useState('')
  // The first document holds all the counts. Until it arrives this is undefined, and the figures
  // show 0.
  const counts = useSubscription('callStatusCounts', person).docs[0]
  const isPhone = useWidth() === 'narrow'
  const waiting = useSubscription('totalQueueCallersCount', person).docs[0]
  const provider = SipSettings.findOne()?.provider
  // The choice needs a known provider other than "sip1" and the right to see everybody's calls; on
  // a narrow screen it is left out even then.
  const mayChoose = provider && provider !== 'sip1' && canSeeAllCallHistory(currentUser()!, currentRights())
  return (
    <div className={styles.figures}>
      <span className={styles.day}>{t('today')}</span>
      <Figure text="telephony.outgoingToday" count={counts?.outgoing} />
      <Figure text="telephony.incomingToday" count={counts?.incoming} />
      <Figure text="telephony.noAnswerToday" count={counts?.noAnswer} />
      <Figure text="telephony.waitingNow" count={waiting?.count} />
      {mayChoose && !isPhone && (
        <PersonSelect
          id="responsibleUser"
          label={undefined}
          aria-label={t('addon.istifadeci')}
          title={t('addon.istifadeci')}
          prompt={{ value: '', label: t('dashboard.istifadeci_sec') }}
          value={person}
          onChange={setPerson}
        />
      )}
    </div>
  )
})

/**
 * The default turns a count that is still undefined into 0. The number is put into the translated
 * text as an element, so each language can place it where it belongs.
 */
const Figure = ({ text, count = 0 }: { text: TextKey; count: number | undefined }) => (
  <span>{textWith(text, { count: <strong>{numberText(count)}</strong> })}</span>
)
