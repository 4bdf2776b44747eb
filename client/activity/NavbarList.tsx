import { ActionIcon, Popover } from '@mantine/core'
import { type Icon, IconArrowRight } from '@tabler/icons-react'
import { useStillRows } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { useNextEntry } from 'client/ui/useNextEntry'
import { useStepBack } from 'client/ui/useStepBack'
import { observer } from 'mobx-react-lite'
import { type ReactElement, type ReactNode, useRef, useState } from 'react'
import { Link } from 'react-router'
import styles from './NavbarList.module.css'

const rowsAtOnce = 25

interface NavbarListProps<Row> {
  icon: Icon
  title: string
  /** Outside scripts and styles know the title and the rows by these. */
  names: { title: string; rows: string }
  count: number
  /** They stand beside or under the title. */
  tools(close: () => void): ReactNode
  rows: Row[]
  keepStill: Parameters<typeof useStillRows>[0]
  row(row: Row, close: () => void): ReactElement
  /** Stands in place of the rows. */
  empty: string
  /** The page on which all of them stand. */
  allAt: string
}

/** An icon of the top bar with a count; a list drops out of it and grows when it is scrolled to its end. */
export const NavbarList = observer(function NavbarList<Row>({
  icon: Icon,
  title,
  names,
  count,
  tools,
  rows,
  keepStill,
  row,
  empty,
  allAt,
}: NavbarListProps<Row>) {
  const [opened, setOpened] = useState(false)
  const [shown, setShown] = useState(rowsAtOnce)
  const toggle = useRef<HTMLButtonElement>(null)
  /** The button has the focus then, and gets it back from a dialog. */
  const close = () => {
    toggle.current?.focus()
    setOpened(false)
  }
  useStepBack(opened, close)
  useStillRows(keepStill, opened && 'places')

  return (
    <Popover
      opened={opened}
      onChange={setOpened}
      position="bottom-end"
      width="min(400px, calc(100vw - 16px))"
      trapFocus
      returnFocus
    >
      <Popover.Target>
        <ActionIcon
          ref={toggle}
          className={`dropdown-toggle count-info ${styles.toggle}`}
          size={32}
          aria-label={`${title}: ${count}`}
          title={title}
          onClick={() => setOpened(!opened)}
        >
          <Icon size={18} />
          <span className={`label ${styles.count}`} data-new={count > 0 || undefined}>
            {count > 98 ? '99+' : count}
          </span>
        </ActionIcon>
      </Popover.Target>
      <Popover.Dropdown className={styles.list}>
        <div className={styles.head}>
          <h2 className={names.title}>{title}</h2>
          {tools(close)}
        </div>
        <div
          className={`${names.rows} ${styles.rows}`}
          onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
            const isAtEnd = scrollTop + clientHeight >= scrollHeight - 1
            if (isAtEnd && shown < rows.length) setShown(shown + rowsAtOnce)
          }}
        >
          {rows.length === 0 ? (
            <p className={styles.empty}>{empty}</p>
          ) : (
            <Rows>{rows.slice(0, shown).map(each => row(each, close))}</Rows>
          )}
        </div>
        <Link className={`button_show_all ${styles.all}`} to={allAt} onClick={close}>
          {t('menu.hamisini_goster')}
          <IconArrowRight aria-hidden />
        </Link>
      </Popover.Dropdown>
    </Popover>
  )
})

const Rows = ({ children }: { children: ReactNode }) => <ul {...useNextEntry<HTMLUListElement>()}>{children}</ul>

interface NavbarRowProps {
  icon?: Icon
  /** A class of the state colours: "text-danger", "text-green" … */
  colour?: string
  isNew: boolean
  isGone?: boolean
  time: string
  text: string
  /** Without it the row leads nowhere. */
  to?: string
  onOpen(): void
  /** Small buttons at its end. */
  tools?: ReactNode
}

export function NavbarRow({ icon: Icon, colour = '', isNew, isGone, time, text, to, onOpen, tools }: NavbarRowProps) {
  const about = (
    <>
      <span className="notifications_list">{text}</span>
      <time className={`date_notifications ${styles.time}`}>{time}</time>
    </>
  )
  return (
    <li className={`notifications_li ${styles.row} ${isNew ? 'readMessagesBackground' : ''}`} inert={isGone}>
      <span className={`block_icon_notifications ${colour} ${styles.icon}`}>{Icon && <Icon aria-hidden />}</span>
      {to ? (
        <Link className={`read_notifyDiv ${styles.about}`} to={to} onClick={onOpen}>
          {about}
        </Link>
      ) : (
        <button type="button" className={styles.about} onClick={onOpen}>
          {about}
        </button>
      )}
      {tools && <span className={styles.tools}>{tools}</span>}
    </li>
  )
}
