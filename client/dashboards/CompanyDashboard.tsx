/*
 * Puts the figures of the whole company on one page, with a single filter above that is handed to
 * every part. Before anything is drawn, the rights of the person decide which parts appear and
 * whether a pipeline may be chosen at all. Some parts that may not be seen leave a placeholder,
 * others are simply left out. In full screen the filter and the switch between dashboards go away.
 */
import { isRoot } from 'client/platform/account'
import { can, canSee, currentRights } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { FilterBar } from 'client/record/figures/FilterBar'
import { useChosenText, useFigureFilter } from 'client/record/figures/filter'
import { withPeriod } from 'client/record/figures/withPeriod'
import { Page } from 'client/ui/Page'
import { Segments } from 'client/ui/Segments'
import { useFullScreen } from 'client/ui/useFullScreen'
import { observer } from 'mobx-react-lite'
import { canAddUp } from 'model/record/figures'
import styles from './CompanyDashboard.module.css'
import { Activities } from './company/activities'
import { Deals, Forecast, Funnel, OpenDeals } from './company/deals'
import { Money } from './company/money'
import { Hidden } from './company/Part'
import { Sources } from './company/sources'
import { Tasks } from './company/tasks'
import page from './Dashboard.module.css'

/**
 * All of these must be visible before any part about deals is shown; one hidden field is enough to
 * hide them all.
 */
const ofDeals = ['budget', 'currency', 'status', 'pipe', 'line']

/** How the whole company is doing: every part leads on to its statistics. */
export const CompanyDashboard = observer(function CompanyDashboard() {
  const chosen = useFigureFilter()
  // Whoever may not see where deals stand would count nothing in a pipeline.
  const seesPipes = canSee('deals', 'pipe')
  // Empties the pipeline in a copy and leaves the choice itself alone. Every part below has to get
  // this filter and not `chosen`, or a pipeline picked elsewhere would still narrow its figures.
  const filter = seesPipes ? chosen : { ...chosen, pipe: '' }
  const { place, button, isFull } = useFullScreen()
  // The right to open deals does not cover their fields, so these are asked for one by one.
  const seesDeals = can('deals', 'show') && ofDeals.every(field => canSee('deals', field))
  // One side alone would look like a profit or a loss.
  const seesMoney =
    can('deals', 'show') && canAddUp(currentRights(), 'incomes') && canAddUp(currentRights(), 'expenses')
  // `Hidden` stands in where a part of the main rows is missing, while the forecast, the funnel
  // and the tasks vanish without a trace. `useChosenText` is a hook although it stands among the
  // properties, so it must not be moved behind a condition.
  return (
    <div {...place} className={`${page.whole} ${place.className}`}>
      <Page
        keepsPlace
        title={t('menu.dashboard')}
        total={useChosenText(isFull, filter)}
        actions={can('dashboard', 'showUserDashboard') && !isFull && <Pages />}
        tools={
          !isFull && (
            <>
              <FilterBar
                filter={filter}
                shows={['period', ...(seesPipes ? (['pipe'] as const) : []), 'user', 'currency']}
                ids={{ pipe: 'pipelineSearch', user: 'responsibleUser', currency: 'currency' }}
                needsCurrency
              />
              {button}
            </>
          )
        }
      >
        <div className={styles.parts}>
          {seesDeals ? <Deals filter={filter} /> : <Hidden width="wide" />}
          {seesMoney ? <Money filter={filter} isOfDeals /> : <Hidden width="narrow" />}
          {seesMoney ? <Money filter={filter} /> : <Hidden width="wide" />}
          {seesDeals ? <OpenDeals filter={filter} /> : <Hidden width="narrow" />}
          {seesDeals && <Forecast filter={filter} />}
          {seesDeals && <Funnel filter={filter} />}
          <Activities filter={filter} />
          <Sources filter={filter} />
          {can('tasks', 'show') && <Tasks filter={filter} />}
        </div>
      </Page>
    </div>
  )
})

/** The company's dashboard and one's own. */
const Pages = observer(function Pages() {
  const company = { value: '/dashboard', label: t('dashboard.company_dashboard') }
  // One's own dashboard lives at the root path.
  const own = { value: '/', label: t('dashboard.user_dashboard') }
  // The value is fixed, because this switch is drawn on the company's page alone; choosing the
  // other one leaves the page. The order depends on the account: root finds the company first,
  // everybody else their own. The path passes through `withPeriod` before the page changes.
  return (
    <Segments
      label={t('menu.dashboard')}
      value={company.value}
      onChange={path => void go(withPeriod(path))}
      options={isRoot() ? [company, own] : [own, company]}
    />
  )
})
