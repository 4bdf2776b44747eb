/*
 * Puts a bell with a dropdown into the top bar. It subscribes to thisNavbarNotify, reads
 * Notify_Navbar with the newest first and gives the rows to NavbarList, which calls back for the
 * drawing of each one. Marking as read goes out through save, deleting a single one through
 * useDeletion. The dialog for deleting all stands beside the list, not in it, so it can stay open
 * when the dropdown closes.
 */
import { ActionIcon, Button } from '@mantine/core'
import { IconBell, IconCircle, IconCircleFilled, IconX } from '@tabler/icons-react'
import { Notify_Navbar } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { isDesktop } from 'client/platform/device'
import { useSave } from 'client/platform/save'
import { language, t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import type { NotificationRecord } from 'model/activity/notifications'
import { notificationLink } from 'model/activity/notificationText'
import { displayFromNow } from 'model/platform/dates'
import { useState } from 'react'
import { DeleteAllNotifications } from './DeleteAllNotifications'
import type { FeedColour } from './feed/FeedLine'
import { NavbarList, NavbarRow } from './NavbarList'
import { notificationLook, notificationText } from './notificationLine'
import { useDeletion } from './useDeletion'

/** The bell of the top bar, with what the person has not read yet. */
export const NavbarNotification = observer(function NavbarNotification() {
  const { keepStill } = useSubscription('thisNavbarNotify')
  const { save } = useSave()
  const [isDeleting, setDeleting] = useState(false)
  // Takes whatever the collection holds, read or not, while the count on the bell takes only those
  // with read set to false. The two numbers may differ.
  const notifications = Notify_Navbar.find({}, { sort: { createdAt: -1 } })
  return (
    <>
      <NavbarList
        icon={IconBell}
        title={t('menu.bildirish_header')}
        names={{ title: 'header_notifications', rows: 'scroll_notifications' }}
        count={Notify_Navbar.count({ read: false })}
        tools={close =>
          notifications.length > 0 && (
            <span className="block_all">
              <Button
                className="readAllNotify"
                size="compact-sm"
                variant="subtle"
                onClick={() => save('readAllNotify', [])}
              >
                {t('menu.hamisin_oxunmuw_kimi_qeyd_et')}
              </Button>
              <Button
                className="notification_remove removeAllNotify"
                size="compact-sm"
                variant="subtle"
                color="red"
                onClick={() => {
                  // Closing comes first, because it puts the focus on the bell; the dialog that
                  // opens next can then give it back there.
                  close()
                  setDeleting(true)
                }}
              >
                {t('menu.hamisin_sil')}
              </Button>
            </span>
          )
        }
        rows={notifications}
        keepStill={keepStill}
        row={(notification, close) => (
          <NotificationRow key={notification._id} notification={notification} close={close} />
        )}
        empty={t('menu.no_notifications')}
        allAt="/notifications"
      />
      <DeleteAllNotifications opened={isDeleting} onClose={() => setDeleting(false)} />
    </>
  )
})

/**
 * A table and not a change of prefix, since two names do not match: "bg-primary" becomes
 * "text-green" and "bg-default" becomes "text-muted". The Record type demands an entry for each
 * FeedColour.
 */
const textColours: Record<FeedColour, string> = {
  'bg-success': 'text-success',
  'bg-warning': 'text-warning',
  'bg-danger': 'text-danger',
  'bg-info': 'text-info',
  'bg-primary': 'text-green',
  'bg-default': 'text-muted',
}

interface NotificationRowProps {
  notification: NotificationRecord
  close(): void
}

const NotificationRow = observer(function NotificationRow({ notification, close }: NotificationRowProps) {
  const { save } = useSave()
  const { _id, read, createdAt } = notification
  // As long as isGone is set, NavbarRow makes the row inert, so a deleted notification takes no
  // further clicks.
  const { isGone, remove } = useDeletion(_id)
  // May be undefined; NavbarRow then draws a button in place of a link.
  const link = notificationLink(notification)
  const { icon, colour } = notificationLook(notification)
  // The same flag picks this label and the second argument of readNotify below, "true" for a read
  // one and null for an unread one. They have to change together.
  const readLabel = t(read ? 'menu.oxunmuamis_kimi_qeyd_et' : 'menu.oxunmus_kimi_qeyd_et')
  return (
    <NavbarRow
      icon={icon}
      colour={colour && textColours[colour]}
      isNew={!read}
      isGone={isGone}
      time={displayFromNow(createdAt, language.current)}
      text={notificationText(notification)}
      to={link}
      onOpen={() => {
        // Not awaited, so that following the link does not wait for the server. One that is read
        // already causes no call.
        if (!read) void save('readNotifyDiv', [_id])
        // Without a link nobody leaves the page, so the list stays open.
        if (link) close()
      }}
      tools={
        isDesktop() && (
          <>
            <ActionIcon
              className="read_notify"
              size={24}
              aria-label={readLabel}
              title={readLabel}
              onClick={() => save('readNotify', [_id, read ? 'true' : null])}
            >
              {read ? <IconCircle size={10} /> : <IconCircleFilled size={10} />}
            </ActionIcon>
            <ActionIcon
              className="delete_notification"
              size={24}
              aria-label={t('menu.bildirish_sil')}
              title={t('menu.bildirish_sil')}
              onClick={remove}
            >
              <IconX size={14} />
            </ActionIcon>
          </>
        )
      }
    />
  )
})
