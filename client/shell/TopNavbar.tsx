/*
 * Draws the bar above the pages: a menu switch or a back button at one side, and the tools for
 * adding, notices, the own profile and signing out at the other. The parent chooses the form
 * through `onToggleMenu` and gets hold of an empty element through `phoneTools`, which nothing
 * here fills. The menu for new records and the sign-out button keep their own state, so opening or
 * leaving redraws just them. The bar needs a signed-in person, because the own picture reads the
 * account without a check.
 */
import { ActionIcon, Button, Menu } from '@mantine/core'
import { IconArrowLeft, IconChevronDown, IconLogout, IconMenu2, IconPlus } from '@tabler/icons-react'
import { NavbarNotification } from 'client/activity/NavbarNotification'
import { NavbarTaskNotify } from 'client/activity/NavbarTaskNotify'
import { logout } from 'client/activity/push'
import { currentUser } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { can } from 'client/platform/rights'
import { goBack } from 'client/platform/route'
import { type TextKey, t } from 'client/platform/texts'
import { fileLink } from 'client/platform/uploads'
import { Avatar } from 'client/ui/Avatar'
import { LeaveDialog } from 'client/ui/ConfirmDialog'
import { isAnythingTyped, isTypedElsewhere } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { useLast } from 'client/ui/useLast'
import { useStepBack } from 'client/ui/useStepBack'
import { observer } from 'mobx-react-lite'
import { fullName, profilePath } from 'model/accounts/userHelpers'
import { type Ref, useState } from 'react'
import { Link } from 'react-router'
import { newEntries } from './menu'
import { linkOf, offered } from './menuItems'
import styles from './TopNavbar.module.css'

interface TopNavbarProps {
  /** Missing where the window has room for one form of the menu only: a phone goes back instead. */
  onToggleMenu?: () => void
  /**
   * Announced as the pressed state of the switch; without `onToggleMenu` it has no effect.
   */
  isMenuNarrow: boolean
  /** Gets the place where the phone puts its button and the running call. */
  phoneTools: Ref<HTMLDivElement>
}

export const TopNavbar = observer(function TopNavbar({ onToggleMenu, isMenuNarrow, phoneTools }: TopNavbarProps) {
  // The results of these two subscriptions are not read in this component; it only asks for them
  // while it is mounted.
  useSubscription('thisUserCompany')
  useSubscription('thisComaniesResponsibleUsers')
  return (
    <header className={styles.bar}>
      {onToggleMenu ? (
        <div className="btn_back_desktop">
          <ActionIcon
            className="toggleDesktopMenu"
            size={32}
            aria-label={t('menu.narrow')}
            aria-pressed={isMenuNarrow}
            title={t('menu.narrow')}
            onClick={onToggleMenu}
          >
            <IconMenu2 size={18} />
          </ActionIcon>
        </div>
      ) : (
        <div className="btn_back_phone">
          <Button className={styles.button} variant="subtle" color="gray" aria-label={t('menu.back')} onClick={goBack}>
            <IconArrowLeft size={18} aria-hidden />
            <span className={`noPhone ${styles.noPhone}`}>{t('menu.back')}</span>
          </Button>
        </div>
      )}
      <div className={styles.end}>
        <NewMenu />
        <div ref={phoneTools} className={styles.phone} />
        {can('tasks', 'show') && <NavbarTaskNotify />}
        <NavbarNotification />
        <OwnPicture />
        <Logout />
      </div>
    </header>
  )
})

/** Shown exactly when there is something that the person may add. */
const NewMenu = observer(function NewMenu() {
  const [opened, setOpened] = useState(false)
  useStepBack(opened, () => setOpened(false))
  // `offered` keeps an entry only if its gate and its own condition both answer exactly true.
  // Rights that are not known yet answer undefined, so the button is missing until they are there.
  const entries = offered(newEntries)
  // This exit has to stay below the hooks: React needs them in the same order at each render, also
  // when the list goes from empty to filled.
  if (entries.length === 0) return null
  return (
    <Menu opened={opened} onChange={setOpened} position="bottom-end" width={220}>
      <Menu.Target>
        <Button className={`${styles.button} ${styles.new}`} variant="subtle" color="gray" aria-label={t('menu.new')}>
          <IconPlus aria-hidden />
          <span className={`noPhone ${styles.noPhone}`}>{t('menu.new')}</span>
          <IconChevronDown className={styles.noPhone} aria-hidden />
        </Button>
      </Menu.Target>
      <Menu.Dropdown>
        {entries.map(entry => (
          <Menu.Item
            key={entry.path}
            component={Link}
            to={linkOf(entry)}
            state={entry.state}
            className={entry.itemClass}
            leftSection={entry.icon && <entry.icon />}
          >
            {t(entry.text)}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </Menu>
  )
})

const OwnPicture = observer(function OwnPicture() {
  // Without an account the next reads of `user` would throw, so this may be drawn only after the
  // sign-in.
  const user = currentUser()!
  const [photo] = useSubscription('profileImageNavigation').docs
  // Undefined both when the subscription has no document and when the photo has no preview
  // version; the avatar then gets just the id and the name. The optional chain covers a missing
  // photo only, so a photo document must have `versions`.
  const picture = photo?.versions.preview && fileLink(photo, 'preview')
  return (
    <Link className={styles.picture} to={profilePath(user.username)} aria-label={fullName(user)}>
      <Avatar id={user._id} name={fullName(user)} picture={picture} size="medium" />
    </Link>
  )
})

const Logout = observer(function Logout() {
  // Holds the text of the warning and opens the dialog at the same time: undefined means closed.
  const [loss, setLoss] = useState<TextKey>()
  const [isLeaving, setLeaving] = useState(false)
  // Reached straight from the click when nothing is typed, or from the dialog once the person
  // confirms. The loading cover is asked for before the sign-out starts.
  function leave() {
    setLeaving(true)
    void logout()
  }
  return (
    <>
      <ActionIcon
        component="a"
        className="logout"
        href="/login"
        size={32}
        aria-label={t('accounts.log_out')}
        title={t('accounts.log_out')}
        data-once
        onClick={async event => {
          // Must come before the first await: by the time the other tabs have answered, the
          // browser would already have followed the link to the login. This tab is asked first, as
          // that needs no waiting, so with text typed both here and elsewhere the warning speaks
          // of this tab.
          event.preventDefault()
          if (isAnythingTyped()) setLoss('typedWillBeLost')
          else if (await isTypedElsewhere()) setLoss('typedInOtherTab')
          else leave()
        }}
      >
        <IconLogout size={18} />
      </ActionIcon>
      <LeaveDialog opened={!!loss} loss={useLast(loss)} onClose={() => setLoss(undefined)} onConfirm={leave} />
      {isLeaving && (
        <div className={`logout-loading ${styles.leaving}`}>
          <Loading />
        </div>
      )}
    </>
  )
})
