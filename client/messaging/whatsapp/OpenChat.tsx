/*
 * Shows one chat: its partner, the thread of messages and the bar to answer, or the choice of a
 * receiver where there is no chat yet. A single feed brings the chat and its messages, and
 * useLongList governs how many. Two effects go along with it: one marks the chat as read while the
 * page is visible, the other holds the scroll position when messages arrive.
 */
import { useDocumentVisibility } from '@mantine/hooks'
import { now } from 'client/platform/clock'
import { call, useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import type { WazzupMessageRecord } from 'model/messaging/messages'
import type { ChatRow } from 'model/messaging/whatsappMethods'
import { messageTimestamp } from 'model/platform/dates'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { Link } from 'react-router'
import { openChannels } from './channels'
import { chatNumber, partnerOf } from './chatNames'
import { MessageMark } from './MessageMark'
import { NewChat, useReceiver } from './NewChat'
import styles from './OpenChat.module.css'
import { SendBar } from './SendBar'
import { useLongList } from './useLongList'

/** What was written, and a field to go on. Without a chat it asks first whom to write to. */
export const OpenChat = observer(function OpenChat({ id }: { id: string | undefined }) {
  const { area, feed, onScroll } = useLongList(limit => useSubscription('wazzupMessages', id, limit))
  const [chat] = feed.documents<ChatRow>('wpContacts')
  // Stays undefined without a chat, so a new one keeps its bar. An existing chat counts as closed
  // when none of the open channels has its number, and then a note stands in place of the bar.
  const isClosed = chat && openChannels().every(({ from }) => from !== chat.channel)
  // Called even when a chat exists, as a hook must be. SendBar takes the phone of the chat first
  // and this one only without a chat.
  const receiver = useReceiver()
  useReading(chat)
  const messages = feed.docs as WazzupMessageRecord[]
  useSteadyView(area, messages)
  return (
    <section className={styles.open} aria-label={chat && (partnerOf(chat)?.name ?? chatNumber(chat.phone))}>
      {chat && <Partner chat={chat} />}
      {feed.ready && !chat && <NewChat receiver={receiver} />}
      <div ref={area} className={`chatScroll ${styles.thread}`} onScroll={onScroll}>
        <ol role="log">
          {messages.toReversed().map(message => (
            <Message key={message._id} message={message} />
          ))}
        </ol>
        {feed.ready && messages.length === 0 && (
          <div className={styles.empty}>
            <EmptyState text={t('whatsapp.noMessages')} />
          </div>
        )}
      </div>
      {isClosed && <p className={styles.closed}>{t('whatsapp.closed')}</p>}
      {feed.ready && !isClosed && (
        <SendBar chat={chat} phone={chat?.phone ?? receiver.phone} onSent={() => area.current?.scrollTo({ top: 0 })} />
      )}
    </section>
  )
})

/** Whoever has it before his eyes takes its count away, for everybody. */
function useReading(chat: ChatRow | undefined) {
  const isVisible = useDocumentVisibility() === 'visible'
  const unread = chat?.unreadCount
  // Runs again when a new message raises the count in an open chat, and when a hidden page comes
  // back into view. A failed call is dropped without a word, and the next such change tries again.
  useEffect(() => {
    if (chat && unread && isVisible) call('wazzup.read', chat._id).catch(() => {})
  }, [chat?._id, unread, isVisible])
}

/**
 * The thread begins at its lower end, and stays there. Whoever reads further up keeps what he reads in view when a new
 * message comes.
 */
function useSteadyView(area: RefObject<HTMLDivElement | null>, messages: readonly WazzupMessageRecord[]) {
  // A ref, because remembering the height must not cause another render.
  const last = useRef({ newest: '', height: 0 })
  useLayoutEffect(() => {
    const thread = area.current!
    const newest = messages[0]?._id ?? ''
    // The scroll position is 0 at the lower end and negative further up. At -300, when the height
    // grows from 1000 to 1080, it becomes -380 and the same lines stay in view. Within 20 pixels
    // of the end nothing is moved. Older messages leave the newest id as it was, so loading them
    // shifts nothing either.
    if (last.current.newest !== newest && thread.scrollTop < -20)
      thread.scrollTop -= thread.scrollHeight - last.current.height
    // Stored even when nothing was moved, or the next difference would also count the height that
    // older messages have added.
    last.current = { newest, height: thread.scrollHeight }
  }, [messages])
}

const Partner = observer(function Partner({ chat }: { chat: ChatRow }) {
  const partner = partnerOf(chat)
  return (
    <header className={styles.head}>
      {partner && <Link to={partner.path}>{partner.name}</Link>}
      <span data-alone={!partner || undefined}>{chatNumber(chat.phone)}</span>
      {chat.isKnown && <span>{t('telephony.knownCustomer')}</span>}
    </header>
  )
})

const Message = observer(function Message({ message }: { message: WazzupMessageRecord }) {
  const { text, createdAt, status } = message
  // Status 99 is the one that is not marked as our own. For it the attribute is undefined, and
  // React leaves it out.
  return (
    <li className={styles.message} data-own={status !== 99 || undefined}>
      {text}
      <span className={styles.foot}>
        <time dateTime={createdAt.toISOString()}>{messageTimestamp(createdAt, now())}</time>
        <MessageMark status={status} />
      </span>
    </li>
  )
})
