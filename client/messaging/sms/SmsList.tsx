/*
 * Lists the SMS sent to one record, in a list that grows by `smsLimit` at a step. `useGrowingList`
 * is given two sources, a subscription for the rows and a call for their total, and returns the
 * feed with the control that shows more.
 */
import { call, useSubscription } from 'client/platform/connection'
import { language, t } from 'client/platform/texts'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { profilePagination } from 'model/platform/codes'
import { getReadableDateTime } from 'model/platform/dates'
import type { OwnerKind } from 'model/record/recordKinds'
import styles from './SmsList.module.css'
import { SmsState } from './SmsState'

interface SmsListProps {
  kind: OwnerKind
  id: string
}

/** What was sent to a record, the newest first. Each page shows so many more. */
export const SmsList = observer(function SmsList({ kind, id }: SmsListProps) {
  const { feed, pager } = useGrowingList({
    step: profilePagination.smsLimit,
    // This is a hook passed as an option, hence the name with `use`: it has to be called on every
    // render, in the same order, with the limit of the moment.
    useNewest: limit => useSubscription('thisObjSms', kind, id, limit),
    // Asked separately, because the subscription is bound by its limit and cannot tell how many
    // there are in total.
    count: () => call('thisObjSmsCount', kind, id),
  })
  // Must come before the check for an empty list, or a list still loading would claim that nothing
  // was sent.
  if (!feed.ready) return <SkeletonRows count={4} />
  if (feed.docs.length === 0) return <EmptyState text={t('gonderilmis_sms_yoxdur')} />
  // A row without a number leaves that line out. `createdAt` has to be a real Date, as
  // `toISOString` is called on it.
  return (
    <>
      <ul>
        {feed.docs.map(({ _id, number, text, result, createdAt }) => (
          <li key={_id} className={styles.sms}>
            {number && <p className={styles.muted}>{number}</p>}
            <p className={styles.text}>{text}</p>
            <p className={styles.foot}>
              <SmsState result={result} />
              <time className={styles.muted} dateTime={createdAt.toISOString()}>
                {getReadableDateTime(createdAt, language.ofDates)}
              </time>
            </p>
          </li>
        ))}
      </ul>
      {pager && <div className={`table-pagination_profile_sms ${styles.pages}`}>{pager}</div>}
    </>
  )
})
