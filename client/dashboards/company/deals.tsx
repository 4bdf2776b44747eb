/*
 * Draws the parts of the company page that deal with deals: results by status, open deals with and
 * without a task, the forecast by month and the funnel. Each turns the page's filter into a query
 * with figureQuery and asks through useSums, which asks for nothing until a currency is known. The
 * answers then pass through Answered into a chart, shares or a short list. Links into the
 * statistics come from statisticsOf and are missing for whoever may not open them.
 */
import { amountText, centsText, numberText } from 'client/platform/numbers'
import { language, type TextKey, t } from 'client/platform/texts'
import { Answered, isBusy } from 'client/record/figures/Answered'
import { FigureFunnel } from 'client/record/figures/FigureFunnel'
import { FigureShares } from 'client/record/figures/FigureShares'
import type { FoundFigures } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { dealStatistics } from 'client/statistics/DealStatistics'
import { funnelStatistics } from 'client/statistics/FunnelStatistics'
import { pathOf } from 'client/statistics/statisticsSpec'
import { ColumnChart, TimeChart } from 'client/ui/Chart'
import { observer } from 'mobx-react-lite'
import { showDate } from 'model/platform/dates'
import { Link } from 'react-router'
import styles from './deals.module.css'
import { figureQuery, Part, type PartOfPage, statisticsOf, useSums } from './Part'

/**
 * The order must match that of the feeds asked for in Deals, since answers and entries are paired
 * by index. The tab names the page of the deal statistics that a share links to, and text is also
 * the id of the share, so it has to differ between entries.
 */
const results = [
  { tab: 'open', text: 'statistics.open', about: 'dashboard.aciq_sozlesmeler', colour: 'var(--color-share-open)' },
  {
    tab: 'successful',
    text: 'statistics.successful',
    about: 'dashboard.ugurlu_sozlesmeler',
    colour: 'var(--color-share-won)',
  },
  {
    tab: 'failed',
    text: 'contact.ugursuz_bitmis',
    about: 'dashboard.ugursuz_sozlesmeler',
    colour: 'var(--color-share-lost)',
  },
] as const

/** Deals that began and are open, that were won and that were lost. */
export const Deals = observer(function Deals({ filter }: PartOfPage) {
  const query = figureQuery(filter)
  // Three feeds that differ only in status. The hooks run at every drawing and in the same order,
  // even while useSums has no currency to ask with.
  const found = [
    useSums('lead_statistics', { ...query, status: 'open' }),
    useSums('lead_statistics', { ...query, status: 'successful' }),
    useSums('lead_statistics', { ...query, status: 'failed' }),
  ]
  // All three feeds are asked in the chosen currency, so one name serves every sum below.
  const currency = currencyName(filter.currency)
  return (
    <Part title={t('menu.leads')} to={statisticsOf('lead', 'contract', filter)} width="wide" isBusy={isBusy(...found)}>
      <Answered found={found} isNeeded>
        {(...answers) => {
          // Joins each answer with the entry at its place, so the second answer gets the texts and
          // colour of 'successful'. The entry is spread last and would win over a field of the
          // same name in the answer.
          const counted = answers.map((answer, index) => ({ ...answer, ...results[index]! }))
          // The chart has an Answered of its own, without isNeeded, so whether it is drawn is
          // decided apart from the shares beside it. The shares are measured against the sum of
          // the three counts: 5 open, 3 won and 2 lost are parts of 10.
          return (
            <div className={styles.halves}>
              <Answered found={found}>
                {() => (
                  <ColumnChart
                    label={`${t('menu.leads')}: ${counted.map(({ text, count }) => `${t(text)} ${count}`).join(', ')}`}
                    columns={counted.map(({ text, colour, count }) => ({ name: t(text), colour, value: count }))}
                    amountText={numberText}
                  />
                )}
              </Answered>
              <FigureShares
                of={counted.reduce((sum, { count }) => sum + count, 0)}
                shares={counted.map(({ tab, text, about, colour, count, amount = 0 }) => {
                  // Undefined away from the desktop or without the right to these statistics; the
                  // name is then plain text instead of a link.
                  const to = statisticsOf('lead', 'contract', filter, { path: pathOf(dealStatistics, tab) })
                  return {
                    id: text,
                    colour,
                    count,
                    name: to ? <Link to={to}>{t(about)}</Link> : t(about),
                    about: `${centsText(amount)} ${currency}`,
                  }
                })}
              />
            </div>
          )
        }}
      </Answered>
    </Part>
  )
})

/** Everything that is still to be won, and what of it nobody has planned to do anything for. */
export const OpenDeals = observer(function OpenDeals({ filter }: PartOfPage) {
  const query = figureQuery(filter)
  const all = useSums('allCurrOpenLeads', query)
  const withoutTask = useSums('leadsWithoutTask', query)
  const { currency, user, pipe } = filter
  // Builds the address of the list of deals behind a box, with the currency, person and pipeline
  // that the page is narrowed to.
  const linkTo = (more: object = {}) => {
    // Drops what is not chosen, as URLSearchParams would otherwise write the word undefined into
    // the address. With a currency and a pipeline but no person, the box without tasks gets type,
    // task, curr and pipe.
    const chosen = Object.entries({ type: 'dash', ...more, curr: currency, user, pipe }).filter(([, value]) => value)
    return `/leads?${new URLSearchParams(chosen)}`
  }
  return (
    <div className={styles.open} data-width="narrow">
      <Box title="dashboard.butun_aciq_sozlesmeler" to={linkTo()} linkClass="toTable" found={all} />
      <Box
        title="dashboard.all_open_leads_without_task"
        to={linkTo({ task: 'none' })}
        linkClass="toLead"
        found={withoutTask}
      />
    </div>
  )
})

interface BoxProps {
  title: TextKey
  to: string
  linkClass: string
  found: FoundFigures
}

/**
 * What is left in link is the address and its class, which go to Part as they are.
 */
const Box = observer(function Box({ title, found, ...link }: BoxProps) {
  return (
    <Part title={t(title)} {...link} width="narrow" isBusy={isBusy(found)} className={styles.box}>
      <Answered found={found} isNeeded>
        {({ count, amount = 0, query }) => (
          <dl className={`dashboard-additional ${styles.figures}`}>
            <dt>{t('statistics.count')}</dt>
            <dd>{numberText(count)}</dd>
            <dt>{t('statistics.budget')}</dt>
            <dd>
              {amountText(amount)} <small>{currencyName(query.currency)}</small>
            </dd>
          </dl>
        )}
      </Answered>
    </Part>
  )
})

/** What the open deals should bring in the coming months. */
export const Forecast = observer(function Forecast({ filter }: PartOfPage) {
  // The chart draws the amounts of the first group only and relies on that group being there, with
  // an amount for each step of the axis.
  const found = useSums('dashboard_perspectiveSales', figureQuery(filter))
  const title = t('dashboard.potential_sales')
  return (
    <Part title={title} width="half" isBusy={isBusy(found)}>
      <Answered found={found}>
        {({ axis, groups, amount, query }) => (
          <TimeChart
            className={styles.chart}
            label={`${title}: ${amountText(amount)} ${currencyName(query.currency)}`}
            labels={axis.steps.map(step => showDate(step, 'MMMM', language.ofDates))}
            series={[{ name: t('dashboard.revenue'), colour: 'var(--color-series-1)', values: groups[0]!.amounts }]}
            amountText={amountText}
          />
        )}
      </Answered>
    </Part>
  )
})

/** Where the open deals stand: by stages of the chosen pipeline, or by pipelines. */
export const Funnel = observer(function Funnel({ filter }: PartOfPage) {
  // The status is set here and again in the path of the link, so the statistics open on the same
  // deals as the funnel shows. Change both together.
  const found = useSums('pipeline_statistics', { ...figureQuery(filter), status: 'open' })
  const title = t('addon.qif')
  return (
    <Part
      title={title}
      detail={t('statistics.open')}
      to={statisticsOf('pipeline', 'funnel', filter, { path: pathOf(funnelStatistics, 'open') })}
      width="half"
      isBusy={isBusy(found)}
    >
      <Answered found={found}>
        {answer => <FigureFunnel answer={answer} label={`${title}: ${numberText(answer.count)}`} isCompact />}
      </Answered>
    </Part>
  )
})
