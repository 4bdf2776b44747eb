/*
 * Shows a card for each tab of the deal statistics, with its count, its amount and the amount of
 * the period before. `useChoices` supplies the tabs that the rights allow and the query that the
 * filters make up. Each `DealCard` adapts this query to its own tab, asks the feed twice and links
 * to the details with the same filters.
 */
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { FigureCard } from 'client/record/figures/FigureCard'
import { FilterBar } from 'client/record/figures/FilterBar'
import { useFigures } from 'client/record/figures/useFigures'
import { withPeriod } from 'client/record/figures/withPeriod'
import { currencyName } from 'client/record/names'
import { Page } from 'client/ui/Page'
import { useFullScreen } from 'client/ui/useFullScreen'
import { observer } from 'mobx-react-lite'
import { previousPeriod } from 'model/platform/dates'
import { canAddUp } from 'model/record/figures'
import { Link } from 'react-router'
import { dealStatistics } from './DealStatistics'
import styles from './StatisticsStart.module.css'
import type { StatisticsSpec } from './statisticsSpec'
import { useChoices } from './useChoices'

/**
 * Takes the tabs from the page of deals but offers only the person to choose; a pipeline named in
 * the address is not followed here.
 */
const spec: StatisticsSpec<'lead_statistics'> = { ...dealStatistics, selects: ['user'], followsPipe: false }

/** How the deals of a time have gone, and the way to each of them. */
export const StatisticsStart = observer(function StatisticsStart() {
  const choices = useChoices(spec)
  // `place` brings a class of its own. The section joins it with the cards' class, because a
  // `className` after the spread would otherwise replace it.
  const { place, button } = useFullScreen('fullscreenContainerStatistic')
  return (
    <Page
      title={t('menu.stats')}
      tools={
        <>
          <FilterBar
            filter={choices.filter}
            shows={['period', 'user', ...(choices.hasCurrency ? (['currency'] as const) : [])]}
            ids={{ period: 'search-daterange-statisticaMain', user: 'responsibleUser', currency: 'currency' }}
            needsCurrency
          />
          {button}
        </>
      }
    >
      <section {...place} className={`${styles.cards} ${place.className}`}>
        <h2>
          <Link to={withPeriod('/statistic/contract')}>{t('menu.leads')}</Link>
        </h2>
        {choices.tabs.map(tab => (
          <DealCard key={tab.id} tab={tab} choices={choices} />
        ))}
      </section>
    </Page>
  )
})

type DealChoices = ReturnType<typeof useChoices<'lead_statistics'>>

interface DealCardProps {
  tab: DealChoices['tabs'][number]
  choices: DealChoices
}

const DealCard = observer(function DealCard({ tab, choices }: DealCardProps) {
  const { period, address } = choices.filter
  // The shared query belongs to the current tab, so its status gives way to that of the card, or
  // to `all`, and its grouping is dropped.
  const query = { ...choices.asked[0], status: tab.status ?? 'all', groupOption: undefined }
  const now = useFigures('lead_statistics', query)
  // Only the period differs. The card gets a figure once both answers are there, so that an amount
  // never stands without its comparison.
  const before = useFigures('lead_statistics', { ...query, dateInterval: previousPeriod(period) })
  // Where nothing was, it came to nothing.
  const none = canAddUp(currentRights(), 'deals') ? 0 : undefined
  // A copy, since `set` would otherwise alter the address that the filter holds. It replaces an
  // old `path`: `user=5&path=0` becomes `user=5&path=2` on the third tab.
  const link = new URLSearchParams(address)
  link.set('path', tab.path)
  return (
    <FigureCard
      to={`/statistic/contract?${link}`}
      title={t(tab.text)}
      figure={
        now.answer &&
        before.answer && {
          count: now.answer.count,
          amount: now.answer.amount ?? none,
          before: before.answer.amount ?? none,
        }
      }
      isChanging={now.isChanging || before.isChanging}
      error={now.error ?? before.error}
      currency={currencyName(query.currency)}
      hasCount
      isGood={tab.status !== 'failed'}
      caption={t('count/amount')}
    />
  )
})
