/*
 * Draws the notifications as a list that grows step by step. useGrowingList hands a limit to the
 * subscription and gives back the documents in `feed` together with the `pager`. Each document
 * becomes a NotificationLine, which works out a link, the values of the sentence and a look, and
 * passes them to FeedLine. The line holds the actions on one record, while the page itself keeps
 * just one piece of state: whether the dialog for deleting everything is open.
 */
import { ActionIcon } from '@mantine/core'
import { IconEye, IconEyeOff, IconTrash } from '@tabler/icons-react'
import { call, useSubscription } from 'client/platform/connection'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { textWith } from 'client/platform/textWith'
import { useGrowingList } from 'client/record/list/useGrowingList'
import { QuietDelete } from 'client/ui/DeleteButton'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Panel } from 'client/ui/Panel'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useNextEntry } from 'client/ui/useNextEntry'
import { observer } from 'mobx-react-lite'
import type { NotificationRecord } from 'model/activity/notifications'
import { formOf, notificationLink, notificationValues } from 'model/activity/notificationText'
import { notifyPaginationLimit } from 'model/platform/codes'
import { useState } from 'react'
import { Link } from 'react-router'
import { DeleteAllNotifications } from './DeleteAllNotifications'
import styles from './feed/ActivityFeed.module.css'
import { FeedLine } from './feed/FeedLine'
import { notificationLook } from './notificationLine'
import { useDeletion } from './useDeletion'

/** Everything that the person was told, the newest first. Each page shows fifteen more. */
export const NotificationsPage = observer(function NotificationsPage() {
  const [isDeleting, setDeleting] = useState(false)
  const { feed, pager } = useGrowingList({
    step: notifyPaginationLimit,
    // Subscribes through a hook, so it has to run while the page renders, in the same order each
    // time, and never from an event handler.
    useNewest: limit => useSubscription('allNotify', limit),
    count: () => call('allNotifyCount'),
  })
  // Empty also while the first answer is still on its way. The markup therefore checks
  // `feed.ready` before it says that there are no notifications, and shows the skeleton until
  // then.
  const notifications = feed.docs
  const nextEntry = useNextEntry()
  return (
    <Page
      title={t('notifications.notifications_header')}
      className={styles.page}
      tools={
        notifications.length > 0 && (
          <QuietDelete className="edit_delete removeAllNotify" onClick={() => setDeleting(true)}>
            {t('notifications.hamisin_sil')}
          </QuietDelete>
        )
      }
    >
      <Panel isFlush>
        {!feed.ready && <SkeletonRows count={6} />}
        {feed.ready && notifications.length === 0 && <EmptyState text={t('menu.no_notifications')} />}
        <ol {...nextEntry} className={`activity-stream ${styles.list}`}>
          {notifications.map(notification => (
            <NotificationLine key={notification._id} notification={notification} />
          ))}
        </ol>
        {pager && <div className={`table-pagination_action_list ${styles.pages}`}>{pager}</div>}
      </Panel>
      <DeleteAllNotifications opened={isDeleting} onClose={() => setDeleting(false)} />
    </Page>
  )
})

const NotificationLine = observer(function NotificationLine({ notification }: { notification: NotificationRecord }) {
  const { save } = useSave()
  const { _id, read, createdAt } = notification
  // `isGone` makes the whole line inert in FeedLine, so its buttons and link cannot be used again.
  const { isGone, remove } = useDeletion(_id)
  // Undefined where there is no card to open, as for a deleted deal. The name then stands in the
  // sentence as plain text.
  const link = notificationLink(notification)
  const values = notificationValues(notification)
  const readLabel = t(read ? 'notifications.oxunmuamis_kimi_qeyd_et' : 'notifications.oxunmus_kimi_qeyd_et')
  // Tells the same button apart from line to line for a screen reader: the label "Delete" and the
  // object "Acme" give "Delete: Acme". Without an object the label stands alone. The tooltip stays
  // short in both cases.
  const named = (label: string) => ({
    title: label,
    'aria-label': values.object ? `${label}: ${values.object}` : label,
  })
  // Chosen by the present state, as the label is, so the two must be changed together.
  const ReadIcon = read ? IconEyeOff : IconEye
  return (
    <FeedLine
      {...notificationLook(notification)}
      date={createdAt}
      isGone={isGone}
      className={`stream_notifications ${read ? '' : 'readMessagesBackgroundPageNotify'}`}
      tools={
        <>
          <ActionIcon
            className="edit_delete read_notify_page"
            {...named(readLabel)}
            onClick={() => save('readNotify', [_id, read ? 'true' : null])}
          >
            <ReadIcon />
          </ActionIcon>
          <ActionIcon
            className="edit_delete delete_notification_page"
            {...named(t('notifications.bildirish_sil'))}
            onClick={remove}
          >
            <IconTrash />
          </ActionIcon>
        </>
      }
    >
      {textWith(
        notification.lng_key,
        { ...values, object: link ? <Link to={link}>{values.object}</Link> : values.object },
        formOf(notification),
      )}
    </FeedLine>
  )
})
