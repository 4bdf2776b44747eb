/*
 * Draws the offered menu items as a row of tabs, a column of icons or a full list, depending on
 * `form`. Navigation owns the state for all of them: `toggled` remembers the groups a person
 * folded or unfolded, `openBar` names the one bar that flies out or covers the page. Openers
 * report back through `toggle`, which updates both, and `closeBar` is handed down to links and
 * titles so that following one puts the bar away. The parts are observers, so marks and counts
 * follow what they read while rendering.
 */
import { FocusTrap, Popover, Tooltip } from '@mantine/core'
import { useFocusReturn } from '@mantine/hooks'
import { IconChevronRight, IconX } from '@tabler/icons-react'
import { route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { CountBadge } from 'client/ui/CountBadge'
import { useStepBack } from 'client/ui/useStepBack'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { Link } from 'react-router'
import { menu, phoneMenu } from './menu'
import type { MenuForm } from './menuForm'
import {
  isCurrent,
  isGroup,
  linkOf,
  type MenuEntry,
  type MenuGroup,
  type MenuItem,
  type Opener,
  offered,
} from './menuItems'
import styles from './Navigation.module.css'
import { loadPage } from './templates'

/** The main menu in the form that the window has room for. All three are drawn from one table. */
export const Navigation = observer(function Navigation({ form }: { form: MenuForm }) {
  const items = offered(menu)
  // Kept from the first render on. The path of arrival decides which group starts unfolded; later
  // navigation does not fold or unfold anything by itself.
  const [firstPath] = useState(route.path)
  // A missing key means nobody has touched the group yet, and the first path decides. A stored
  // value wins over it, also when it is false: whoever arrives inside a group and folds it has
  // false stored, which ?? respects and || would not.
  const [toggled, setToggled] = useState<Record<string, boolean>>({})
  /** Whoever comes by an address sees where he is, also where that entry is offered later. */
  const isUnfolded = ({ bar }: Opener) =>
    toggled[bar] ?? items.some(item => isGroup(item) && item.bar === bar && isCurrent(item, firstPath))
  const [openBar, setOpenBar] = useState<string>()
  const closeBar = () => setOpenBar(undefined)
  useStepBack(openBar !== undefined, closeBar)

  /** What is open as a bar is unfolded too, for whoever changes to the full menu. */
  function toggle(opener: Opener) {
    const { bar } = opener
    setToggled({ ...toggled, [bar]: !isUnfolded(opener) })
    // The full menu only folds and has no bars. Elsewhere a second click on the same opener closes
    // its bar, and a click on another one replaces it, because openBar holds a single id.
    if (form !== 'full') setOpenBar(openBar === bar ? undefined : bar)
  }

  const bars = { openBar, closeBar, toggle }
  // The choice of form comes after all hooks, as React needs them in the same order on each
  // render. What is unfolded and which bar is open therefore outlast a change of form.
  if (form === 'bottom') return <BottomMenu items={items} {...bars} />
  return (
    <nav className={styles.side} data-form={form} aria-label={t('menu.menu')}>
      <Link className={styles.logo} to="/" aria-label="Tolvan">
        <img src="/logo.svg" width={22} height={22} alt="" />
        {form === 'full' && 'Tolvan'}
      </Link>
      {form === 'icons' ? (
        <IconMenu items={items} {...bars} />
      ) : (
        <ul className={styles.entries}>
          {items.map(item =>
            isGroup(item) ? (
              <FoldingGroup key={item.bar} group={item} isOpen={isUnfolded(item)} toggle={() => toggle(item)} />
            ) : (
              <EntryItem key={item.path} entry={item} />
            ),
          )}
        </ul>
      )}
    </nav>
  )
})

interface Bars {
  items: MenuItem[]
  /** The id of the one bar that is open. */
  openBar: string | undefined
  /**
   * May be called with nothing open, as the plain links do on each click; it then sets undefined
   * once more.
   */
  closeBar(): void
  toggle(opener: Opener): void
}

const mark = (item: MenuItem) => (isCurrent(item) ? 'active' : '')

const EntryItem = observer(function EntryItem({ entry, onClick }: { entry: MenuEntry; onClick?(): void }) {
  // The empty default keeps the word "undefined" out of the class name. `count` is a function
  // called during rendering, so this entry alone is drawn again when observable data behind its
  // number changes.
  const { text, detail, icon: Icon, itemClass = '' } = entry
  return (
    <li className={`${itemClass} ${mark(entry)}`}>
      <Link
        className={styles.entry}
        to={linkOf(entry)}
        aria-current={isCurrent(entry) ? 'page' : undefined}
        onPointerEnter={() => loadPage(entry.path)}
        onClick={onClick}
      >
        {Icon && <Icon size={18} aria-hidden />}
        <span className={styles.text}>
          {t(text)} {detail && <small className={styles.detail}>{t(detail)}</small>}
        </span>
        <CountBadge count={entry.count?.()} isNew className="notification_tabs_mail" />
      </Link>
    </li>
  )
})

interface GroupProps {
  group: MenuGroup
  isOpen: boolean
  toggle(): void
}

/**
 * The inner list stays in place while folded and merely has no entries. They are mounted on
 * opening, so the keyboard cannot reach links that nobody sees.
 */
const FoldingGroup = observer(function FoldingGroup({ group, isOpen, toggle }: GroupProps) {
  return (
    <li className={mark(group)}>
      <GroupButton group={group} isOpen={isOpen} toggle={toggle} />
      <ul className={`${group.list} ${styles.folded} ${isOpen ? 'openedMenuBlock' : ''}`}>
        {isOpen && group.entries.map(entry => <EntryItem key={entry.path} entry={entry} />)}
      </ul>
    </li>
  )
})

const GroupButton = observer(function GroupButton({ group, isOpen, toggle }: GroupProps) {
  const { icon: Icon } = group
  return (
    <button type="button" className={`${group.opener} ${styles.entry}`} aria-expanded={isOpen} onClick={toggle}>
      <Icon size={18} aria-hidden />
      <span className={styles.text}>{t(group.text)}</span>
      <CountBadge count={group.count?.()} isNew className="notification_tabs_mail" />
      <IconChevronRight
        size={14}
        className={`faArrowMenu ${group.arrow} ${styles.arrow} ${isOpen ? 'downArrowIcon' : ''}`}
        aria-hidden
      />
    </button>
  )
})

/** Icons at the edge; a group's entries fly out beside it. */
const IconMenu = observer(function IconMenu({ items, openBar, closeBar, toggle }: Bars) {
  return (
    <ul className={`menu ${styles.icons}`}>
      {items.map(item => {
        const { icon: Icon, text } = item
        // An icon shows no words, so this text serves both the tooltip and the accessible name. A
        // text "Mail" with the detail "New" gives "Mail · New"; without a detail, filter(Boolean)
        // drops the gap and "Mail" stands alone, as it does for a group.
        const label = [t(text), !isGroup(item) && item.detail && t(item.detail)].filter(Boolean).join(' · ')
        const picture = (
          <>
            {Icon && <Icon size={18} aria-hidden />}
            <CountBadge count={item.count?.()} isNew className={`notification_tabs_mail ${styles.count}`} />
          </>
        )
        // Plain entries end here, so everything after this return deals with a group and may use
        // its bar and opener.
        if (!isGroup(item))
          return (
            <li key={item.path} className={`${item.itemClass} ${mark(item)}`}>
              <Tooltip label={label} position="right">
                <Link
                  className={`menu_button1 ${styles.icon}`}
                  to={linkOf(item)}
                  aria-label={label}
                  aria-current={isCurrent(item) ? 'page' : undefined}
                  onClick={closeBar}
                >
                  {picture}
                </Link>
              </Tooltip>
            </li>
          )
        // Here openBar decides and not isUnfolded, so a group unfolded in the full menu does not
        // fly out by itself. Popover reports a click outside or Escape through onChange, which
        // clears the shared state. The tooltip is off while the bar is open, so that it does not
        // lie over it.
        const isOpen = openBar === item.bar
        return (
          <li key={item.bar} className={mark(item)}>
            <Popover
              opened={isOpen}
              onChange={closeBar}
              position="right-start"
              offset={16}
              width={220}
              transitionProps={{ duration: 0 }}
              trapFocus
              returnFocus
            >
              <Popover.Target>
                <Tooltip label={label} position="right" disabled={isOpen}>
                  <button
                    type="button"
                    className={`${item.opener} ${styles.icon}`}
                    aria-label={label}
                    aria-haspopup="dialog"
                    aria-expanded={isOpen}
                    onClick={() => toggle(item)}
                  >
                    {picture}
                  </button>
                </Tooltip>
              </Popover.Target>
              <Popover.Dropdown className={styles.flyOut} aria-label={label}>
                <MenuBar bar={item} closeBar={closeBar} toggle={toggle} />
              </Popover.Dropdown>
            </Popover>
          </li>
        )
      })}
    </ul>
  )
})

/** Six icons along the bottom of a phone; an open bar covers the page above them. */
const BottomMenu = observer(function BottomMenu({ items, openBar, closeBar, toggle }: Bars) {
  // Whatever is not marked for the phone, entries and groups alike, moves into one additional bar
  // behind phoneMenu, so no offered item is lost for lack of room.
  const others = items.filter(item => !item.onPhone)
  // Adds up what is hidden behind the phoneMenu tab. Items with the counts 3, none and 2 make its
  // badge show 5.
  const waiting = others.reduce((sum, item) => sum + (item.count?.() ?? 0), 0)
  // Takes in every group, also those among `others`. Such a group is listed inside the phoneMenu
  // bar, and a tap on it opens a bar of its own, which has to be found here.
  const bars = [{ ...phoneMenu, entries: others }, ...items.filter(isGroup)]
  // Undefined when nothing is open, and also when the open bar belongs to a group that is no
  // longer offered; no sheet is drawn then.
  const open = bars.find(({ bar }) => bar === openBar)
  // Gives the focus back to where it was once the sheet closes. It looks only at open or not, so a
  // change from one bar to another does not count as closing. The key on FocusTrap does change
  // with the bar, which starts a new trap and brings the focus into the new sheet.
  useFocusReturn({ opened: !!open })
  const openerItem = (opener: Opener, isActive: boolean, count = 0) => (
    <li key={opener.bar} className={isActive ? 'active' : ''}>
      <button
        type="button"
        className={`${opener.opener} ${styles.tab}`}
        aria-expanded={openBar === opener.bar}
        onClick={() => toggle(opener)}
      >
        <opener.icon size={22} aria-hidden />
        <span>{t(opener.text)}</span>
        <CountBadge count={count} isNew className={`notification_tabs_mail ${styles.count}`} />
      </button>
    </li>
  )

  // In the tab row, isCurrent is wrapped in a function of its own for `some`, which would
  // otherwise pass the index as its second argument, where a path belongs.
  return (
    <nav
      className={styles.bottom}
      aria-label={t('menu.menu')}
      onKeyDown={({ key }) => {
        // Key events bubble up to the nav, so Escape closes the bar from inside the sheet as well
        // as from the tabs.
        if (key === 'Escape') closeBar()
      }}
    >
      {open && (
        <FocusTrap key={open.bar}>
          <div className={styles.sheet}>
            <MenuBar bar={open} closeBar={closeBar} toggle={toggle} />
          </div>
        </FocusTrap>
      )}
      <ul className={`menu ${styles.tabs}`}>
        {openerItem(
          phoneMenu,
          others.some(item => isCurrent(item)),
          waiting,
        )}
        {items
          .filter(item => item.onPhone)
          .map(item =>
            isGroup(item) ? (
              openerItem(item, isCurrent(item))
            ) : (
              <li key={item.path} className={`${item.itemClass} ${mark(item)}`}>
                <Link
                  className={`menu_button1 ${styles.tab}`}
                  to={linkOf(item)}
                  aria-current={isCurrent(item) ? 'page' : undefined}
                  onClick={closeBar}
                >
                  {item.icon && <item.icon size={22} aria-hidden />}
                  <span>{t(item.text)}</span>
                </Link>
              </li>
            ),
          )}
      </ul>
    </nav>
  )
})

interface MenuBarProps {
  /**
   * Wide enough for a real group and for the bar made up from phoneMenu. Only the latter can hold
   * groups among its entries.
   */
  bar: Opener & { entries: MenuItem[] }
  closeBar(): void
  toggle(opener: Opener): void
}

/**
 * A group inside a bar never unfolds in place, hence the fixed isOpen={false}. Its button calls
 * toggle, which puts the group's id into openBar, so its bar takes the place of this one. The
 * title and the plain entries close the bar altogether.
 */
const MenuBar = observer(function MenuBar({ bar, closeBar, toggle }: MenuBarProps) {
  return (
    <div id={bar.bar} className={`menu-bar openMenu ${styles.bar}`}>
      <button type="button" className={styles.barTitle} onClick={closeBar}>
        {t(bar.text)}
        <IconX className={styles.close} size={20} aria-label={t('close')} />
      </button>
      <ul>
        {bar.entries.map(item =>
          isGroup(item) ? (
            <li key={item.bar} className={mark(item)}>
              <GroupButton group={item} isOpen={false} toggle={() => toggle(item)} />
            </li>
          ) : (
            <EntryItem key={item.path} entry={item} onClick={closeBar} />
          ),
        )}
      </ul>
    </div>
  )
})
