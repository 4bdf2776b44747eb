/*
 * Lists a customer's chats as links, each with its unread count, the text of a message, its
 * channel and the time of its last update. One subscription brings both the chats and the
 * messages, and the two are joined only while the rows are drawn.
 */
import { useSubscription } from 'client/platform/connection'
import { language, t } from 'client/platform/texts'
import { CountBadge } from 'client/ui/CountBadge'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { observer } from 'mobx-react-lite'
import type { WazzupMessageRecord } from 'model/messaging/messages'
import type { Chat } from 'model/messaging/whatsappMethods'
import { getReadableDateTime } from 'model/platform/dates'
import type { CustomerKind } from 'model/record/recordKinds'
import { Link } from 'react-router'
import styles from './CardChats.module.css'
import { chatNumber, chatPath } from './chatNames'

/**
 * Names the record whose card is open. The card's tabs build it once and spread it into CardChat
 * as well as CardChats.
 */
export interface CustomerCard {
  kind: CustomerKind
  id: string
}

/** The chats with a customer's numbers, each with what was written last. */
export const CardChats = observer(function CardChats({ kind, id }: CustomerCard) {
  const feed = useSubscription('wazzupContactsByNumber', kind, id)
  const chats = feed.documents<Chat>('wpContacts')
  // A row takes the first message whose phone and channel both match. The same phone may have a
  // chat on each of two channels, and matching by phone alone could show the text of one under the
  // other.
  const messages = feed.documents<WazzupMessageRecord>('wpMessages')
  // This has to come before the check for an empty list: until the feed is ready, a lack of chats
  // may only mean that they have not arrived.
  if (!feed.ready) return <SkeletonRows count={4} />
  if (chats.length === 0) return <EmptyState text={t('yeterince_melumat_yoxdur')} />
  return (
    <ul>
      {chats.map(({ _id, phone, channel, unreadCount, updatedAt }) => (
        <li key={_id}>
          <Link to={chatPath(_id)} className={styles.chat}>
            <b>{chatNumber(phone)}</b>
            <CountBadge count={unreadCount} isNew className={styles.count} />
            <span className={styles.text}>
              {messages.find(message => message.phone === phone && message.channel === channel)?.text}
            </span>
            <small>
              {t('channel')}: {chatNumber(channel)}
            </small>
            <time dateTime={updatedAt.toISOString()}>{getReadableDateTime(updatedAt, language.ofDates)}</time>
          </Link>
        </li>
      ))}
    </ul>
  )
})
