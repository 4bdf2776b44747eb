/*
 * Shows journal entries, narrowed by record, person and period, in a list that grows step by step.
 * The four filters go to the subscription, to the count and to `choice`, and the three have to
 * agree. Each entry becomes an EntryLine, which picks a sentence by key, fills its places with
 * text and links, and hands it to FeedLine with the look from entryLook. objectOf decides which
 * card the sentence links to, if any.
 */
import { Users } from 'client/platform/collections'
import { call, useSubscription } from 'client/platform/connection'
import { hasText, t } from 'client/platform/texts'
import { textWith } from 'client/platform/textWith'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { PersonAvatar, PersonLink } from 'client/record/people'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import { type JournalRow, journalText } from 'model/activity/journal'
import { journalPaginationLimit } from 'model/platform/codes'
import { cardPath, kindOfType } from 'model/record/recordKinds'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './ActivityFeed.module.css'
import { entryLook } from './entryLook'
import { FeedLine } from './FeedLine'

interface ActivityFeedProps {
  /** What happened to one record, by its id. */
  record?: string
  /** What one person did, by id or by user name. */
  user?: string
  /**
   * Has no default, unlike the other three: it reaches the back-end as undefined when it is left
   * out.
   */
  username?: string
  /** "01.12.2026 - 31.12.2026" */
  period?: string
}

/** What people did, the newest first. Each page shows fifteen more. */
export const ActivityFeed = observer(function ActivityFeed({
  record = 'none',
  user = 'none',
  username,
  period = '',
}: ActivityFeedProps) {
  const { feed, pager } = useGrowingList({
    step: journalPaginationLimit,
    // The filters go by position, after the limit. The count below takes the same ones in the same
    // order, without the limit.
    useNewest: limit => useSubscription('journal', limit, user, period, record, username),
    count: () => call('journalPaginatCount', user, period, record, username),
    choice: [user, period, record, username],
  })
  // The skeleton stands in before the feed is ready. While `feed.isChanging`, the list stays in
  // place and is just marked as busy.
  if (!feed.ready) return <SkeletonRows count={6} />
  return (
    <div className={`ibox-content ${styles.feed}`} aria-busy={feed.isChanging}>
      {feed.docs.length === 0 && <EmptyState text={t('melumat_yoxdur')} />}
      <ol className={`activity-stream ${styles.list}`}>
        {feed.docs.map(entry => (
          <EntryLine key={entry._id} entry={entry} />
        ))}
      </ol>
      {pager && <div className={`table-pagination_action_list ${styles.pages}`}>{pager}</div>}
    </div>
  )
})

const EntryLine = observer(function EntryLine({ entry }: { entry: JournalRow }) {
  const { object_type: type, action_user: id, action_user_name: name, createdAt, count } = entry
  // The contact's name wins over the company's. An entry with neither gives an empty string, which
  // keeps its place in the list.
  const names = entry.action_object_names?.map(({ contactname, companyname }) => contactname ?? companyname ?? '')
  // An entry with exactly one name is told as a plain deletion: one name turns `bulk_del` into
  // `del`, two leave it as it is. Text, icon and colour all follow this value.
  const action = names?.length === 1 ? 'del' : entry.action
  const key = journalText({ ...entry, action })
  // An action without a text draws nothing, rather than a line with a bare key.
  if (!hasText(key)) return null
  // What the places in the sentence are filled with, by name. A first name from the list takes
  // precedence over the linked object, even when it is empty, since `??` passes over null and
  // undefined only.
  const places = {
    user: <PersonLink id={id} name={name} className={styles.person} />,
    object: names?.[0] ?? objectOf(entry),
    objects: names?.join(', '),
    task: entry.action_object_name,
    oldPipe: entry.last_pipe,
    oldLine: entry.last_line,
    newPipe: entry.new_pipe,
    newLine: entry.new_line,
    action_object_name: entry.action_object_name,
    action_data_emails: entry.action_data_emails?.join(', ') ?? '…',
    action_data_phones: entry.action_data_phones?.join(', ') ?? '…',
  }
  return (
    <FeedLine {...entryLook(type, action)} actor={<PersonAvatar id={id} name={name} />} date={createdAt}>
      {textWith(key, places, { gender: Users.get(id ?? '')?.profile.gender, count })}
    </FeedLine>
  )
})

/** The record that the sentence speaks of: for a task or a note the one that it belongs to. */
function objectOf({ object_type, action, place, ...entry }: JournalRow): ReactNode {
  const text = object_type === 'task' ? entry.action_object_author : entry.action_object_name
  // With a `place` the link goes to the record there: place "contact" and main_object "c1" lead to
  // the card of c1, whatever the entry's own type is.
  const [type, id] = place ? [place, entry.main_object] : [object_type, entry.action_object]
  const kind = kindOfType[type]
  // A deleted record has no card to open, but one that a deleted note belonged to may still have,
  // so `place` keeps the link.
  const isGone = !place && action === 'del'
  const path = kind && id && !isGone && cardPath(kind, id)
  return path ? <Link to={path}>{text}</Link> : text
}
