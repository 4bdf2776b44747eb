/*
 * Shows the statistics of one person, a section at a time, by borrowing the specs of the single
 * pages. The rights decide which sections are offered, and `section` in the address picks one of
 * them. `PersonSection` trims the spec and runs it through `useStatistics`, while person and
 * period stand in the bar of the page. Choosing another section clears tab, view, grouping,
 * measure and lead from the address, and the key makes React build the new section afresh.
 */
import { can, currentRights } from 'client/platform/rights'
import { type TextKey, t } from 'client/platform/texts'
import { FilterBar } from 'client/record/figures/FilterBar'
import { useFigureFilter } from 'client/record/figures/filter'
import { Page } from 'client/ui/Page'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { canSeeStatistics, type StatisticsType } from 'model/accounts/rights'
import { callStatistics } from './CallStatistics'
import { categoryStatistics } from './CategoryStatistics'
import { dealStatistics } from './DealStatistics'
import { emailStatistics } from './EmailStatistics'
import { moneyStatistics } from './MoneyStatistics'
import { smsStatistics } from './SmsStatistics'
import { sourceStatistics } from './SourceStatistics'
import { Filters, Statistics, useStatistics } from './StatisticsPage'
import type { StatisticsSpec } from './statisticsSpec'
import { taskStatistics } from './TaskStatistics'

interface Section {
  /** The id of its page. */
  id: string
  text: TextKey
  type: StatisticsType
  spec: StatisticsSpec
  /**
   * A further condition, asked only once the right to `type` is there; without it, that right
   * alone decides.
   */
  isOffered?(): boolean | undefined
}

/**
 * Keeps the one tab with this id, which thereby moves to place 0: `expense` has path 1 on the page
 * of money, but path 0 here.
 */
const moneyTab = (id: string): StatisticsSpec => ({
  ...moneyStatistics,
  tabs: moneyStatistics.tabs.filter(tab => tab.id === id),
})

/**
 * The order counts: it is that of the select, and the first section offered is the one shown at
 * first.
 */
const sections: Section[] = [
  { id: 'statistics_tasks', text: 'menu.tasks', type: 'task', spec: taskStatistics },
  {
    id: 'statistics_calls',
    text: 'menu.calls',
    type: 'call',
    spec: callStatistics,
    isOffered: () => can('calls', 'showAll'),
  },
  { id: 'statistics_leads', text: '_leads', type: 'lead', spec: dealStatistics },
  { id: 'statistics_sources', text: 'statistics.contact_sources', type: 'source', spec: sourceStatistics },
  { id: 'statistics_categories', text: 'statistics.categories', type: 'category', spec: categoryStatistics },
  { id: 'statistics_expense', text: 'report.expense', type: 'expense', spec: moneyTab('expense') },
  { id: 'statistics_income', text: 'report.income', type: 'income', spec: moneyTab('income') },
  {
    id: 'statistics_inc_exp',
    text: 'menu.income_expense',
    type: 'inc/exp',
    spec: moneyTab('inc_exp'),
    // The tab sets both kinds beside each other, so the right to one of them is not enough.
    isOffered: () => can('incomes', 'show') && can('expenses', 'show'),
  },
  { id: 'statistics_sms', text: 'statistics.sent_sms', type: 'sms', spec: smsStatistics },
  { id: 'statistics_emails', text: 'menu.gonderilmisEmail', type: 'email', spec: emailStatistics },
]

/** The figures of one person after the other, on one page. */
export const PersonStatistics = observer(function PersonStatistics() {
  const filter = useFigureFilter()
  const rights = currentRights()
  const offered = sections.filter(({ type, isOffered }) => canSeeStatistics(rights, type) && (isOffered?.() ?? true))
  // A section that is unknown, or not offered to this person, gives way to the first one offered.
  const section = offered.find(({ id }) => id === filter.address.get('section')) ?? offered[0]!
  return (
    <Page
      form="table"
      title={t('menu.by_users')}
      tools={
        <FilterBar
          filter={filter}
          first={['user']}
          shows={['period']}
          ids={{ user: 'choose_user', period: 'users-daterange' }}
        >
          <SelectField
            id="choose_section"
            aria-label={t('statistics.choose_section')}
            title={t('statistics.choose_section')}
            choices={offered.map(({ id, text }) => ({ value: id, label: t(text) }))}
            value={section.id}
            onChange={section => filter.change({ ...ofSection, section })}
          />
        </FilterBar>
      }
    >
      <PersonSection key={section.id} spec={section.spec} />
    </Page>
  )
})

/** What was chosen in one section says nothing in the next. */
const ofSection = { path: undefined, view: undefined, groupOption: undefined, dataType: undefined, lead: undefined }

/**
 * Groupings dropped for one person: those of the tasks shrink from four to `by_authors`,
 * `by_assignee` and `by_types`.
 */
const byPerson = ['by_users', 'by_receivers']

/** One person's share, as its own page shows it of all. */
const PersonSection = observer(function PersonSection({ spec }: { spec: StatisticsSpec }) {
  // The overrides must follow the spread, or the spec would win. With `selects` empty,
  // `useChoices` offers neither person nor pipeline, though a pipeline in the address still counts
  // where the spec has `followsPipe`.
  const statistics = useStatistics({
    ...spec,
    selects: [],
    tabs: spec.tabs.map(tab => ({ ...tab, groups: tab.groups?.filter(group => !byPerson.includes(group)) })),
  })
  return <Statistics {...statistics} tools={<Filters {...statistics} isPart />} />
})
