/*
 * Lists the queues, each with a button to join or leave it and, for members, the numbers of those
 * who wait. The person's own username is compared with the members of a queue, and the resulting
 * action decides both the button and whether the callers are shown. Nothing is changed locally
 * after a press; the new membership arrives with the next queues from the parent.
 */
import { currentUser } from 'client/platform/account'
import { SipSettings } from 'client/platform/collections'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { PhoneLink } from 'client/record/PhoneLink'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { CallQueueRow } from 'model/telephony/phoneMethods'
import { queueAction } from 'model/telephony/telephony'
import { numberName } from './callLook'
import styles from './Queues.module.css'

/** The queues of the exchange; whoever is in one sees who waits there. */
export const Queues = observer(function Queues({ queues }: { queues: CallQueueRow[] }) {
  // Covers the case of no queue at all; a queue without callers says so in its own list.
  if (queues.length === 0) return <p className={styles.empty}>{t('noCallsInQueue')}</p>
  return (
    <ul id="queue-ph">
      {queues.map(queue => (
        <Queue key={queue._id} queue={queue} />
      ))}
    </ul>
  )
})

const Queue = observer(function Queue({ queue: { _id, members, callers } }: { queue: CallQueueRow }) {
  const { busy, save } = useSave()
  // The identity is found by the user's id, since the members are matched by username. Without
  // one, queueAction still gets a string.
  const own = SipSettings.findOne()?.identities.find(({ userId }) => userId === currentUser()?._id)?.username ?? ''
  const action = queueAction(members, own)
  // Everything but "join" counts as membership, also when there is no action: then the button is
  // missing but the callers are listed. The save sends the opposite of this value, true to join
  // and false to leave.
  const isMember = action !== 'join'
  return (
    <li className={styles.queue}>
      <b>{_id}</b>
      {action && (
        <SaveButton
          className={isMember ? 'queueLogoff' : 'queueLogin'}
          variant="default"
          busy={busy}
          aria-label={`${t(action)}: ${_id}`}
          onClick={() => save('phone.queue', [_id, !isMember])}
        >
          {t(action)}
        </SaveButton>
      )}
      {isMember && (
        <ul>
          {callers.map(({ uniqueId, number }) => (
            <li key={uniqueId}>
              <PhoneLink number={number}>{numberName(number)}</PhoneLink>
            </li>
          ))}
          {callers.length === 0 && <li className={styles.nobody}>{t('noCallsInQueue')}</li>}
        </ul>
      )}
    </li>
  )
})
