/*
 * Lists the employees as cards, in the same order as everybody(). The list takes its rows from one
 * subscription, sorts them and hands each to an Employee, which looks up the name of the user
 * group by the id in the profile. Skeleton rows show until the people are ready, and an
 * administrator also gets a button that leads to the form for a new colleague.
 */
import { Button } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { isRoot } from 'client/platform/account'
import { User_Groups_Data } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { WholeEmailLink } from 'client/record/EmailLink'
import { PhoneLink } from 'client/record/PhoneLink'
import { everybody, PersonAvatar, PersonLink } from 'client/record/people'
import { Page } from 'client/ui/Page'
import { Properties, Property } from 'client/ui/Properties'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { Tag } from 'client/ui/TagList'
import { observer } from 'mobx-react-lite'
import { fullName } from 'model/accounts/userHelpers'
import type { EmployeeRow } from 'model/people/peopleMethods'
import { fullNumber } from 'model/platform/phones'
import { Link } from 'react-router'
import styles from './EmployeeList.module.css'
import { FollowPerson } from './FollowPerson'

/** Everybody who works for the company. */
export const EmployeeList = observer(function EmployeeList() {
  // `ready` speaks for the people alone, not for the groups subscribed below. The total stays
  // empty until then, so that a half-loaded count is not taken for the real one.
  const { ready, docs } = useSubscription('allCompaniesUser')
  useSubscription('user_group_settings')
  // Turns the order into a lookup from id to position, so that the sort need not search the whole
  // list at each comparison.
  const places = new Map(everybody().map(({ _id }, index) => [_id, index]))
  // toSorted makes a new array and leaves that of the subscription as it is. If everybody() gives
  // b, a, then b has place 0 and a has place 1; rows a, b compare as 1 - 0 = 1 and come out as b,
  // a. The `!` relies on each row being in everybody().
  const employees = docs.toSorted((one, other) => places.get(one._id)! - places.get(other._id)!)
  return (
    <Page
      title={t('users.personnel')}
      total={ready ? numberText(docs.length) : ''}
      actions={
        isRoot() && (
          <Button component={Link} to="/adduser" leftSection={<IconPlus />}>
            {t('users.add')}
          </Button>
        )
      }
    >
      {!ready && <SkeletonRows count={6} />}
      <ul className={styles.employees}>
        {employees.map(employee => (
          <Employee key={employee._id} employee={employee} />
        ))}
      </ul>
    </Page>
  )
})

const Employee = observer(function Employee({ employee }: { employee: EmployeeRow }) {
  const { _id, emails, profile } = employee
  // The first address is the one shown. An empty list gives undefined, and the card then leaves
  // out the email line.
  const [email] = emails
  // data-off is present on inactive people alone, because undefined drops the attribute. An
  // administrator has no group line; for others an id that finds no group ends in the text
  // users.noGroup.
  return (
    <li className={styles.employee} data-off={!profile.isActive || undefined}>
      <PersonAvatar id={_id} size="portrait" />
      <div className={styles.about}>
        <div className={styles.head}>
          <h2 className={styles.name}>
            <PersonLink id={_id} />
          </h2>
          {!profile.isActive && (
            <ul>
              <Tag name={t('users.deactive')} />
            </ul>
          )}
        </div>
        <Properties>
          {email && (
            <Property label={t('profile.email')} isLong>
              <WholeEmailLink address={email.address} />
            </Property>
          )}
          {profile.mobile && (
            <Property label={t('accounts.phone')}>
              <PhoneLink number={profile.mobile}>{fullNumber(profile.mobile)}</PhoneLink>
            </Property>
          )}
          {!profile.isRoot && (
            <Property label={t('users.istifadeci_kategorisi')}>
              {User_Groups_Data.get(profile.groupId ?? '')?.name ?? t('users.noGroup')}
            </Property>
          )}
        </Properties>
      </div>
      <FollowPerson id={_id} name={fullName(employee)} size="xs" className={styles.follow} />
    </li>
  )
})
