/*
 * Builds the tabs of a profile, leaving out those whose records the viewer has no right to see.
 * Calendar, tasks and journal get only the person's id or username, while the followed records
 * come in as rows from the caller. The caller also keeps how many pages of each long list are
 * open: turning a page reports the new numbers, from which wantedRows tells how many rows to ask
 * for.
 */
import { ActivityFeed } from 'client/activity/feed/ActivityFeed'
import { currentUser } from 'client/platform/account'
import { Users } from 'client/platform/collections'
import { lazy } from 'client/platform/lazy'
import { centsText } from 'client/platform/numbers'
import { can } from 'client/platform/rights'
import type { CardTab } from 'client/record/card/cardSpec'
import { currencyName } from 'client/record/names'
import { PhoneLink } from 'client/record/PhoneLink'
import { profileOf } from 'client/record/people'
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

/**
 * These two are imported on demand, and the skeleton rows passed to them as waiting fill the gap.
 */
const PersonCalendar = lazy(() => import('client/tasks/PersonCalendar'), 'PersonCalendar')
const TaskList = lazy(() => import('client/tasks/TaskList'), 'TaskList')

/**
 * Rows per page for each long list. The same keys index the open pages and the counts, so a key
 * added here needs a count of that name too.
 */
const limits = {
  contacts: profilePagination.FollowContactLimit,
  companies: profilePagination.FollowCompanyLimit,
  leads: profilePagination.FollowLeadLimit,
}
type LongList = keyof typeof limits
/** How many pages of each list are open. */
type OpenPages = Record<LongList, number>

/** So many of the newest are asked for. */
export const wantedRows = (pages: OpenPages, list: LongList) => pages[list] * limits[list]

interface ProfileTabsProps {
  person: ProfileRow
  counts: ProfileCounts
  contacts: FollowedContact[]
  companies: FollowedCompany[]
  deals: FollowedDeal[]
  /**
   * Page numbers work cumulatively: with 2 open, twice the list's limit is asked for, so earlier
   * rows stay in the result.
   */
  pages: OpenPages
  onTurn(pages: OpenPages): void
}

/** What somebody has to do, what he did and what he follows, as far as the person who looks may see such records. */
export function profileTabs(props: ProfileTabsProps): CardTab[] {
  const { person, counts, contacts, companies, deals, pages, onTurn } = props
  const isOwn = person._id === currentUser()?._id
  // A part of a page counts as a whole one: if the limit were 20, 45 records would make 3 pages. A
  // missing count is taken as zero and gives no pages.
  const pagesOf = (list: LongList) => ({
    page: pages[list],
    pages: Math.ceil((counts[list] ?? 0) / limits[list]),
    // The other lists keep their pages, since the caller receives the whole object and not just
    // the changed number.
    onTurn: (page: number) => onTurn({ ...pages, [list]: page }),
  })
  // A missing right leaves a falsy entry in its place, which the last line removes. The contents
  // are wrapped in draw functions, so building the tabs does not yet render any of them.
  const tabs: (CardTab | false | undefined)[] = [
    can('tasks', 'show') && {
      paneId: 'tab-10',
      text: 'profile.to_do_task',
      draw: () => (
        <div className={styles.day}>
          <PersonCalendar userId={person._id} waiting={<SkeletonRows />} />
        </div>
      ),
    },
    can('tasks', 'show') && {
      paneId: 'tab-4',
      text: 'profile.task',
      count: counts.uncompletedTasks,
      // The task list finds the person by username, unlike the calendar above, which takes the id.
      draw: () => <TaskList kind="person" id={person.username} waiting={<SkeletonRows />} />,
    },
    can('journal', 'show') && {
      paneId: 'tab-5',
      text: 'profile.jurnal',
      draw: () => <ActivityFeed username={person.username} />,
    },
    can('users', 'list') && {
      paneId: 'tab-6',
      text: 'profile.kadrlar',
      draw: () => (
        <FollowedList
          of="kadr"
          isOwn={isOwn}
          rows={person.following.flatMap(id => {
            // Ids without a user in the collection are dropped, as flatMap flattens the empty
            // array away: of three ids with one unknown, two rows remain. The whole list of ids is
            // in the person's document, so this tab has no pages.
            const colleague = Users.get(id)
            return colleague ? { id, name: fullName(colleague), to: profileOf(id) } : []
          })}
        />
      ),
    },
    can('contacts', 'show') && {
      paneId: 'tab-7',
      text: 'profile.contacts',
      // Only the first phone is shown. The default empty array covers contacts that have none,
      // whose value is then undefined.
      draw: () => (
        <FollowedList
          of="contact"
          isOwn={isOwn}
          pages={pagesOf('contacts')}
          rows={contacts.map(({ _id, contactname, phones = [] }) => ({
            id: _id,
            name: contactname,
            to: recordKinds.contact.path + _id,
            value: phones[0] && <PhoneLink number={phones[0].number} />,
          }))}
        />
      ),
    },
    can('companies', 'show') && {
      paneId: 'tab-8',
      text: 'profile.companies',
      draw: () => (
        <FollowedList
          of="company"
          isOwn={isOwn}
          pages={pagesOf('companies')}
          rows={companies.map(({ _id, companyname, phones = [] }) => ({
            id: _id,
            name: companyname,
            to: recordKinds.company.path + _id,
            value: phones[0] && <PhoneLink number={phones[0].number} />,
          }))}
        />
      ),
    },
    can('deals', 'show') && {
      paneId: 'tab-9',
      text: 'profile.lead',
      // Missing parts are filtered out before joining, so a deal with a pipeline "Sales" and no
      // known stage reads "Sales", without a dangling dash. The budget is compared with undefined,
      // so a budget of zero is still shown.
      draw: () => (
        <FollowedList
          of="lead"
          isOwn={isOwn}
          pages={pagesOf('leads')}
          rows={deals.map(({ _id, leadname, pipe, line, budget, currency }) => ({
            id: _id,
            name: leadname,
            to: recordKinds.deal.path + _id,
            note: [pipe && pipelineName('deal', pipe), line && stageOf('deal', line)?.name].filter(Boolean).join(' – '),
            value: budget !== undefined && `${centsText(budget)} ${currencyName(currency)}`,
          }))}
        />
      ),
    },
  ]
  // Besides dropping the entries without a right, the test narrows the type to the CardTab[] that
  // is promised.
  return tabs.filter(tab => !!tab)
}
