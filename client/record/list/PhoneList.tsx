import { IconPhone } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { PhoneLink } from 'client/record/PhoneLink'
import { useNextEntry } from 'client/ui/useNextEntry'
import type { Document } from 'live/selector'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './PhoneList.module.css'

export interface PhoneItem {
  title: string
  /** Left out for what has no page of its own. */
  path?: string
  /** Opens it in place of a page. */
  open?(): void
  /** What tells the record from others of that name. */
  about: ReactNode
  /** Nobody has looked at it yet. */
  isNew?: boolean
  /** Can be called from the list. */
  phone?: string
  /** Stands before both lines, and may be pressed by itself. */
  mark?: ReactNode
  /** Stands at the end of the first line. */
  amount?: ReactNode
  /** Stands at the end of the second line. */
  date?: ReactNode
}

interface PhoneListProps<Row> {
  rows: readonly Row[]
  item(row: Row): PhoneItem
}

/** Records as two lines each, for the width of a phone. */
export const PhoneList = observer(function PhoneList<Row extends Document>({ rows, item }: PhoneListProps<Row>) {
  const nextEntry = useNextEntry<HTMLUListElement>()
  return (
    <ul {...nextEntry}>
      {rows.map(row => {
        const { title, path, open, about, isNew, phone, mark, amount, date } = item(row)
        return (
          <li key={row._id} className={styles.item} data-marked={!!mark || undefined} data-new={isNew || undefined}>
            {mark}
            <RowLink path={path} open={open}>
              <span className={styles.title}>{title}</span>
              {amount && <span className={styles.amount}>{amount}</span>}
              <span className={styles.about}>{about}</span>
              {date && <span className={styles.date}>{date}</span>}
            </RowLink>
            {phone && (
              <PhoneLink number={phone} className={styles.call} label={`${t('contact.zeng')}: ${title}`}>
                <IconPhone size={20} />
              </PhoneLink>
            )}
          </li>
        )
      })}
    </ul>
  )
})

function RowLink({ path, open, children }: Pick<PhoneItem, 'path' | 'open'> & { children: ReactNode }) {
  if (path)
    return (
      <Link to={path} className={styles.link}>
        {children}
      </Link>
    )
  return open ? (
    <button type="button" className={styles.link} onClick={open}>
      {children}
    </button>
  ) : (
    <div className={styles.link}>{children}</div>
  )
}
