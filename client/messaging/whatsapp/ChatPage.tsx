/*
 * Lays out the WhatsApp page: the list of chats on one side and the open chat, or an empty one to
 * begin, on the other. The address holds the state: contactId names the open chat, and a click in
 * the list only changes the address. Whether the company has WhatsApp settings and whether any
 * channel is open decide between the chats and a hint that leads to the integrations.
 */
import { Button } from '@mantine/core'
import { IconPencil } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { WzSettings } from 'client/platform/collections'
import { connection, useStillRows, useSubscription } from 'client/platform/connection'
import { useWidth } from 'client/platform/device'
import { route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { NothingCame } from 'client/record/list/NothingCame'
import { CountBadge } from 'client/ui/CountBadge'
import { EmptyState } from 'client/ui/EmptyState'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { useNewHeading } from 'client/ui/useNewHeading'
import { useTabTitle } from 'client/ui/useTabTitle'
import { observer } from 'mobx-react-lite'
import type { ChatRow } from 'model/messaging/whatsappMethods'
import { Link } from 'react-router'
import styles from './ChatPage.module.css'
import { openChannels } from './channels'
import { chatNumber, chatPath, partnerOf } from './chatNames'
import { OpenChat } from './OpenChat'
import { useLongList } from './useLongList'

/** Chats over WhatsApp, and the one that the address names. A phone shows one at a time. */
export const ChatPage = observer(function ChatPage() {
  const heading = useNewHeading()
  useTabTitle(t('whatsappMessages'))
  const isPhone = useWidth() === 'narrow'
  const id = route.query.get('contactId') ?? undefined
  // On a phone the list gives way as soon as the address has contactId or new. That is why the
  // button for a new message adds "?new=true" there, while on a wider screen the plain path
  // already shows the empty chat beside the list.
  const isListAlone = isPhone && !id && !route.query.has('new')
  // Without settings the hint waits until companyWazzupSettings has arrived, or it would flash up
  // while the page is still loading.
  const hasChats = WzSettings.count() > 0
  // Settings alone are not enough to write. Without an open channel an existing chat can still be
  // opened by its id, but the place of a new one shows the hint.
  const mayWrite = openChannels().length > 0
  // The key on OpenChat makes React mount a new one for each id, so the receiver, the typed text
  // and the remembered scroll height of one chat do not pass to the next.
  return (
    <div className={styles.page} data-alone={isPhone ? (isListAlone ? 'list' : 'chat') : undefined}>
      <section className={styles.list}>
        <header className={styles.head}>
          <h1 {...heading}>{t('whatsappMessages')}</h1>
          {mayWrite && (
            <Button
              component={Link}
              id="newMessage"
              variant="default"
              to={isPhone ? '/wazzupMessages?new=true' : '/wazzupMessages'}
              title={t('writeMessage')}
              aria-label={t('writeMessage')}
              px={8}
            >
              <IconPencil />
            </Button>
          )}
        </header>
        {hasChats ? <ChatList current={id} /> : connection.hasArrived('companyWazzupSettings') && <NoChannel />}
      </section>
      {hasChats &&
        !isListAlone &&
        (id || mayWrite ? (
          <OpenChat key={id ?? ''} id={id} />
        ) : (
          <div className={styles.none}>
            <NoChannel />
          </div>
        ))}
    </div>
  )
})

/** Leads to where one is connected. */
const NoChannel = observer(function NoChannel() {
  // Where isRoot() is false, no path is handed on and the text stands without a way to the
  // integrations.
  return (
    <NothingCame isSearched={false} missing={{ text: t('whatsapp.noChannel'), page: isRoot() && '/integrations' }} />
  )
})

const ChatList = observer(function ChatList({ current }: { current: string | undefined }) {
  // The callback calls a hook, so useLongList has to run it in every render and not only when the
  // limit grows.
  const { area, feed, onScroll } = useLongList(limit => useSubscription('wazzupContacts', limit))
  // Stands above the early return because hooks must run in the same order in each render.
  useStillRows(feed.keepStill)
  if (!feed.ready) return <SkeletonRows />
  return (
    <nav
      ref={area}
      className={`contactListScroll ${styles.chats}`}
      aria-label={t('whatsappMessages')}
      onScroll={onScroll}
    >
      {feed.docs.length === 0 && <EmptyState text={t('yeterince_melumat_yoxdur')} />}
      {feed.docs.map(chat => (
        <ChatItem key={chat._id} chat={chat} isOpen={chat._id === current} />
      ))}
    </nav>
  )
})

const ChatItem = observer(function ChatItem({ chat, isOpen }: { chat: ChatRow; isOpen: boolean }) {
  const { _id, phone, channel, unreadCount, contacts, companies, isKnown } = chat
  // Without a partner the number takes the bold line, and the first entry of the small line below
  // drops out, so the number is not shown twice.
  const name = partnerOf(chat)?.name
  const number = chatNumber(phone)
  // Entries that do not apply come out as undefined or false and are filtered away. A named
  // contact with a company gives "number · company"; where nothing is left, the line is not drawn
  // at all.
  const about = [
    name && number,
    contacts.length > 0 && companies[0]?.companyname,
    isKnown && t('telephony.knownCustomer'),
  ].filter(Boolean)
  return (
    <Link to={chatPath(_id)} className={styles.chat} aria-current={isOpen ? 'page' : undefined}>
      <b data-new={unreadCount > 0 || undefined}>{name ?? number}</b>
      <CountBadge count={unreadCount} isNew />
      {about.length > 0 && <small>{about.join(' · ')}</small>}
      <small>
        {t('channel')}: {chatNumber(channel)}
      </small>
    </Link>
  )
})
