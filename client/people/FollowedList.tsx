import { IconEyeOff } from '@tabler/icons-react'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { EmptyState } from 'client/ui/EmptyState'
import { Pager } from 'client/ui/Pager'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { ComponentProps, ReactNode } from 'react'
import { Link } from 'react-router'
import styles from './FollowedList.module.css'

interface Followed {
  id: string
  name: string
  /** Nothing for a page that the person may not open. */
  to?: string
  /** Stands behind the name, in brackets. */
  note?: string
  /** Stands at the end of the line. */
  value?: ReactNode
}

/** How one of each kind is unfollowed. Styles, tests and outside scripts know buttons and pagers by their classes. */
const lists = {
  kadr: { method: 'unFollowThisUser', button: 'unFollowThisUserFromProfile', pager: '' },
  contact: {
    method: 'unFollowThisContact',
    button: 'unFollowThisContact',
    pager: 'table-pagination_profile_contact',
  },
  company: {
    method: 'unFollowThisCompany',
    button: 'unFollowThisCompany',
    pager: 'table-pagination_profile_company',
  },
  lead: { method: 'unFollowThisLead', button: 'unFollowThisLead', pager: 'table-pagination_profile_lead' },
} as const
type ListName = keyof typeof lists

interface FollowedListProps {
  of: ListName
  /** On one's own page, where he is spoken to and can unfollow. */
  isOwn: boolean
  rows: Followed[]
  pages?: Omit<ComponentProps<typeof Pager>, 'className'>
}

/** What somebody follows of one kind. */
export const FollowedList = observer(function FollowedList({ of, isOwn, rows, pages }: FollowedListProps) {
  const whose = isOwn ? '_my' : ''
  if (rows.length === 0) return <EmptyState text={t(`profile.${of}_none${whose}`)} />
  return (
    <>
      <h3 className={styles.title}>{t(`profile.${of}_abune${whose}`)}:</h3>
      <ul>
        {rows.map(({ id, name, to, note, value }) => (
          <li key={id} className={styles.row}>
            <span className={styles.name}>
              {to ? <Link to={to}>{name}</Link> : name} {note && `(${note})`}
            </span>
            {value && <span className={styles.value}>{value}</span>}
            {isOwn && <UnfollowButton of={of} id={id} name={name} />}
          </li>
        ))}
      </ul>
      {pages && pages.pages > 1 && (
        <div className={styles.pages}>
          <Pager {...pages} className={lists[of].pager} />
        </div>
      )}
    </>
  )
})

interface UnfollowButtonProps extends Pick<Followed, 'id' | 'name'> {
  of: ListName
}

const UnfollowButton = observer(function UnfollowButton({ of, id, name }: UnfollowButtonProps) {
  const { busy, save } = useSave()
  return (
    <SaveButton
      id={id}
      className={`${lists[of].button} ${styles.unfollow}`}
      variant="subtle"
      color="gray"
      busy={busy}
      aria-label={`${t('users.unfollow')}: ${name}`}
      leftSection={<IconEyeOff />}
      onClick={() => save(lists[of].method, [id])}
    >
      {t('users.unfollow')}
    </SaveButton>
  )
})
