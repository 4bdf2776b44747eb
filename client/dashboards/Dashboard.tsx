import { ActionIcon } from '@mantine/core'
import { IconArrowLeft } from '@tabler/icons-react'
import { Sums } from 'client/finance/Sums'
import { showAlert } from 'client/platform/alerts'
import { now } from 'client/platform/clock'
import { useWidth } from 'client/platform/device'
import { useEntryState } from 'client/platform/entryState'
import { numberText } from 'client/platform/numbers'
import { currentRights } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { language, t } from 'client/platform/texts'
import { FilterBar } from 'client/record/figures/FilterBar'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { observer } from 'mobx-react-lite'
import { type FixedCard, fixedCards, isFixedCard, questionOfCard } from 'model/dashboards/cards'
import { clockAt, momentOf, type Period, showDate } from 'model/platform/dates'
import { canCount, type Question } from 'model/record/figures'
import { useEffect } from 'react'
import { Link } from 'react-router'
import { CardRecords, ListPlace } from './CardRecords'
import { faces, titleOf } from './cards'
import styles from './Dashboard.module.css'
import { useCardFigures } from './useCardFigures'
import { type DashboardFilter, linkToCard, openedCard, useDashboardFilter } from './useDashboardFilter'

/** The first page of the day: how sales are going, and the records behind each figure. */
export const Dashboard = observer(function Dashboard() {
  const filter = useDashboardFilter()
  const opened = openedCard(filter.address)
  const question = opened === undefined ? undefined : questionOf(opened, filter)
  const isGone = opened !== undefined && !question
  useEffect(() => {
    if (!isGone) return
    showAlert('danger', t('recordIsGone'))
    void go(linkToCard(undefined, filter.address), { replace: true })
  }, [isGone])
  if (question) return <CardPage id={opened as FixedCard} question={question} filter={filter} />
  return (
    <Page title={t('menu.dashboard')} tools={<Filters filter={filter} />}>
      <Cards filter={filter} />
    </Page>
  )
})

/** Nothing where there is no such card, or the person may not see what it counts. */
function questionOf(id: string, { query, currency }: DashboardFilter): Question | undefined {
  if (!isFixedCard(id)) return undefined
  const question = questionOfCard(currentRights(), id, { ...query, currency }, now())
  return canCount(currentRights(), question) ? question : undefined
}

const Filters = observer(function Filters({ filter }: { filter: DashboardFilter }) {
  return (
    <FilterBar
      filter={filter}
      shows={['period', ...(filter.mayChoosePerson ? (['user'] as const) : []), 'currency']}
      ids={{ period: 'search-daterange-dashboardV2', user: 'responsibleUser', currency: 'currency' }}
      needsCurrency
    />
  )
})

const Cards = observer(function Cards({ filter }: { filter: DashboardFilter }) {
  const ids = (Object.keys(fixedCards) as FixedCard[]).filter(id => questionOf(id, filter))
  if (ids.length === 0) return <EmptyState text={t('dashboard.noCards')} />
  return (
    <ul className={`sortableDashboard ${styles.cards}`}>
      {ids.map(id => (
        <li key={id} className="sortableElement" data-id={id} data-large={!faces[id].figure || undefined}>
          <FixedFace id={id} filter={filter} />
        </li>
      ))}
    </ul>
  )
})

const FixedFace = observer(function FixedFace({ id, filter }: { id: FixedCard; filter: DashboardFilter }) {
  const { Card, title, detail } = faces[id]
  const { address, query } = filter
  return (
    <Card
      id={id}
      query={query}
      open={month => void go(linkToCard(id, address, month === undefined ? {} : { month: `${month}` }))}
      frame={{
        title: t(title),
        detail: detail && t(detail),
        to: linkToCard(id, address),
        className: 'dashboardListActive',
      }}
    />
  )
})

interface CardPageProps {
  id: FixedCard
  question: Question
  filter: DashboardFilter
}

/** What a card has counted, in place of all cards. */
const CardPage = observer(function CardPage({ id, question, filter }: CardPageProps) {
  const { address, query } = filter
  const { answer, error } = useCardFigures(id, query)
  const place = useEntryState(() => new ListPlace())
  const isPhone = useWidth() === 'narrow'
  const month = 'over' in fixedCards[id] ? /^(\d|1[01])$/.exec(address.get('month') ?? '')?.[0] : undefined
  const ofMonth = month && answer?.groups[0]
  const count = ofMonth ? ofMonth.counts[Number(month)] : answer?.count
  const amount = ofMonth ? ofMonth.amounts[Number(month)] : answer?.amount
  const period = month ? monthIn(question.period!, Number(month)) : question.period
  const title = titleOf(faces[id])
  const sums = !!amount && <Sums sums={{ [answer!.query.currency!]: amount }} />
  return (
    <Page
      form="table"
      title={
        <>
          {!isPhone && (
            <ActionIcon
              component={Link}
              to={linkToCard(undefined, address)}
              className={styles.back}
              title={t('dashboard.toCards')}
              aria-label={t('dashboard.toCards')}
            >
              <IconArrowLeft size={18} stroke={1.75} />
            </ActionIcon>
          )}
          {[title, month && showDate(period?.start, 'MMMM', language.ofDates)].filter(Boolean).join(', ')}
        </>
      }
      tab={title}
      total={count === undefined || error ? '' : numberText(count)}
      actions={!isPhone && sums}
      tools={<Filters filter={filter} />}
    >
      {isPhone && sums}
      <CardRecords question={{ ...question, period } as Question} total={count} place={place} />
    </Page>
  )
})

function monthIn({ start }: Period, month: number): Period {
  const day = clockAt(start).month(month)
  return { start: momentOf(day.startOf('month')), end: momentOf(day.endOf('month')) }
}
