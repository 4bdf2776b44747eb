import { IconEyeOff } from '@tabler/icons-react'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { MethodTaking } from 'model/api'
import type { ComponentProps, ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './FollowedList.module.css'

interface Followed {
  id: string
  name: string
  to: string
  /** Behind the name, in brackets. */
  note?: string
  /** At the end of the line. */
  value?: ReactNode
}

interface Unfollowing {
  method: MethodTaking<[id: string]>
  /** Styles, tests and outside scripts know the buttons by it. */
  className: string
}

interface FollowedListProps {
  title: string
  none: string
  rows: Followed[]
  /** On one's own page. */
  unfollow: Unfollowing | false
  pages?: ComponentProps<typeof Pager>
}

/** What somebody follows of one kind. */
export const FollowedList = observer(function FollowedList({ title, none, rows, unfollow, pages }: FollowedListProps) {
  if (rows.length === 0) return <EmptyState text={none} />
  return (
    <>
      <h3 className={styles.title}>{title}:</h3>
      <ul>
        {rows.map(({ id, name, to, note, value }) => (
          <li key={id} className={styles.row}>
            <span className={styles.name}>
              <Link to={to}>{name}</Link> {note && `(${note})`}
            </span>
            {value && <span className={styles.value}>{value}</span>}
            {unfollow && <UnfollowButton id={id} name={name} {...unfollow} />}
          </li>
        ))}
      </ul>
      {pages && pages.pages > 1 && (
        <div className={styles.pages}>
          <Pager {...pages} />
        </div>
      )}
    </>
  )
})

const UnfollowButton = observer(function UnfollowButton({
  id,
  name,
  method,
  className,
}: Unfollowing & Pick<Followed, 'id' | 'name'>) {
  const { busy, save } = useSave()
  return (
    <SaveButton
      id={id}
      className={`${className} ${styles.unfollow}`}
      variant="subtle"
      color="gray"
      busy={busy}
      aria-label={`${t('users.unfollow')}: ${name}`}
      leftSection={<IconEyeOff size={16} stroke={1.75} />}
      onClick={() => save(method, [id])}
    >
      {t('users.unfollow')}
    </SaveButton>
  )
})
