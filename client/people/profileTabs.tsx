import { ActivityFeed } from 'client/activity/feed/ActivityFeed'
import { currentUser } from 'client/platform/account'
import { Users } from 'client/platform/collections'
import { lazy } from 'client/platform/lazy'
import { centsText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { CardTab } from 'client/record/card/cardSpec'
import { currencyName } from 'client/record/names'
import { PhoneLink } from 'client/record/PhoneLink'
import { pipelineName, stageOf } from 'client/record/pipelines'
import { SkeletonRows } from 'client/ui/SkeletonRows'
import { fullName } from 'model/accounts/userHelpers'
import type {
  FollowedCompany,
  FollowedContact,
  FollowedDeal,
  ProfileCounts,
  ProfileRow,
} from 'model/people/peopleMethods'
import { profilePagination } from 'model/platform/codes'
import { recordKinds } from 'model/record/recordKinds'
import { FollowedList } from './FollowedList'
import styles from './Profile.module.css'

const PersonCalendar = lazy(async () => ({ default: (await import('client/tasks/PersonCalendar')).PersonCalendar }))
const TaskList = lazy(async () => ({ default: (await import('client/tasks/TaskList')).TaskList }))

interface Pages {
  contacts: number
  companies: number
  leads: number
}

interface ProfileTabsProps {
  person: ProfileRow
  counts: ProfileCounts
  contacts: FollowedContact[]
  companies: FollowedCompany[]
  deals: FollowedDeal[]
  /** How far each list goes. */
  pages: Pages
  onTurn(pages: Partial<Pages>): void
}

/** What somebody has to do, what he did and what he follows, as far as the person who looks may see such records. */
export function profileTabs({
  person,
  counts,
  contacts,
  companies,
  deals,
  pages,
  onTurn,
}: ProfileTabsProps): CardTab[] {
  const isOwn = person._id === currentUser()?._id
  const pagesOf = (list: keyof Pages, limit: number) => ({
    page: pages[list],
    pages: Math.ceil((counts[list] ?? 0) / limit),
    onTurn: (page: number) => onTurn({ [list]: page }),
  })
  const { FollowContactLimit, FollowCompanyLimit, FollowLeadLimit } = profilePagination
  const tabs: (CardTab | false | undefined)[] = [
    can('tasks', 'show') && {
      pane: 'tab-10',
      text: 'profile.to_do_task',
      draw: () => (
        <div className={styles.day}>
          <PersonCalendar userId={person._id} waiting={<SkeletonRows />} />
        </div>
      ),
    },
    can('tasks', 'show') && {
      pane: 'tab-4',
      text: 'profile.task',
      count: counts.uncompletedTasks,
      draw: () => <TaskList kind="person" id={person.username} waiting={<SkeletonRows />} />,
    },
    can('journal', 'show') && {
      pane: 'tab-5',
      text: 'profile.jurnal',
      draw: () => <ActivityFeed username={person.username} />,
    },
    can('users', 'list') && {
      pane: 'tab-6',
      text: 'profile.kadrlar',
      draw: () => (
        <FollowedList
          title={t(isOwn ? 'profile.kadr_abune_my' : 'profile.kadr_abune')}
          none={t(isOwn ? 'profile.kadr_none_my' : 'profile.kadr_none')}
          unfollow={isOwn && { method: 'unFollowThisUser', className: 'unFollowThisUserFromProfile' }}
          rows={person.following.flatMap(id => {
            const colleague = Users.get(id)
            if (!colleague) return []
            return { id, name: fullName(colleague), to: `/user/${encodeURIComponent(colleague.username)}` }
          })}
        />
      ),
    },
    can('contacts', 'show') && {
      pane: 'tab-7',
      text: 'profile.contacts',
      draw: () => (
        <FollowedList
          title={t(isOwn ? 'profile.contact_abune_my' : 'profile.contact_abune')}
          none={t(isOwn ? 'profile.contact_none_my' : 'profile.contact_none')}
          unfollow={isOwn && { method: 'unFollowThisContact', className: 'unFollowThisContact' }}
          rows={contacts.map(({ _id, contactname, phones = [] }) => ({
            ...{ id: _id, name: contactname, to: recordKinds.contact.path + _id },
            value: phones[0] && <PhoneLink number={phones[0].number} />,
          }))}
          pages={{ ...pagesOf('contacts', FollowContactLimit), className: 'table-pagination_profile_contact' }}
        />
      ),
    },
    can('companies', 'show') && {
      pane: 'tab-8',
      text: 'profile.companies',
      draw: () => (
        <FollowedList
          title={t(isOwn ? 'profile.company_abune_my' : 'profile.company_abune')}
          none={t(isOwn ? 'profile.company_none_my' : 'profile.company_none')}
          unfollow={isOwn && { method: 'unFollowThisCompany', className: 'unFollowThisCompany' }}
          rows={companies.map(({ _id, companyname, phones = [] }) => ({
            ...{ id: _id, name: companyname, to: recordKinds.company.path + _id },
            value: phones[0] && <PhoneLink number={phones[0].number} />,
          }))}
          pages={{ ...pagesOf('companies', FollowCompanyLimit), className: 'table-pagination_profile_company' }}
        />
      ),
    },
    can('deals', 'show') && {
      pane: 'tab-9',
      text: 'profile.lead',
      draw: () => (
        <FollowedList
          title={t(isOwn ? 'profile.lead_abune_my' : 'profile.lead_abune')}
          none={t(isOwn ? 'profile.lead_none_my' : 'profile.lead_none')}
          unfollow={isOwn && { method: 'unFollowThisLead', className: 'unFollowThisLead' }}
          rows={deals.map(({ _id, leadname, pipe, line, budget, currency }) => ({
            ...{ id: _id, name: leadname, to: recordKinds.deal.path + _id },
            note: [pipe && pipelineName('deal', pipe), line && stageOf('deal', line)?.name].filter(Boolean).join(' – '),
            value: budget !== undefined && `${centsText(budget)} ${currencyName(currency)}`,
          }))}
          pages={{ ...pagesOf('leads', FollowLeadLimit), className: 'table-pagination_profile_lead' }}
        />
      ),
    },
  ]
  return tabs.filter(tab => !!tab)
}
