/*
 * Shows the present state of a project: stage, percentage, period, delay and money, each row only
 * where the rights and the data allow it. The query key income, which the page for a new project
 * adds to the address, also opens the income dialog here for somebody who may add incomes. Closing
 * that dialog empties the query, and so removes it from this panel.
 */
import { now } from 'client/platform/clock'
import { lazy } from 'client/platform/lazy'
import { can, canSee } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { ownCurrency } from 'client/record/names'
import { isOpen } from 'client/staged/facts'
import { NowPanel } from 'client/staged/NowPanel'
import { PercentField } from 'client/staged/PercentField'
import { StageField } from 'client/staged/StageField'
import { Properties, Property } from 'client/ui/Properties'
import { observer } from 'mobx-react-lite'
import { owedOf } from 'model/finance/money'
import { displaySimpleDate } from 'model/platform/dates'
import type { OpenProject } from 'model/projects/projectCard'
import { daysBetween } from 'model/staged/staged'
import { useSearchParams } from 'react-router'
import { sumsText } from './sumsText'

/**
 * Split off, so that its code is loaded only once the panel has to show it.
 */
const EarnedDialog = lazy(() => import('./EarnedDialog'), 'EarnedDialog')

/** Where the project stands, and what it has brought and cost. */
export const ProjectNowPanel = observer(function ProjectNowPanel({ project }: { project: OpenProject }) {
  const { _id, started, startDate, endDate, endDay, project_perc, payments, expenses } = project
  // A missing budget counts as 0, so any payment exceeds it and no debt is shown.
  const { budget = 0, currency = ownCurrency() } = project
  // Payments are summed by currency, and only those in the project's own count against its budget.
  // With 300 in that currency and 50 in another, paid is 300.
  const paid = payments?.[currency] ?? 0
  const [query] = useSearchParams()
  // The debt appears once something has been paid and the budget is not exceeded. For a budget of
  // 1000, a paid 300 shows it, while 0 or 1200 does not.
  const hasDebt = canSee('projects', 'debt') && paid > 0 && budget >= paid
  // A finished project is as late as it was on its last day.
  const late = started && endDate ? daysBetween(endDate, endDay ?? now()) : 0
  // It may be planned for days to come.
  const days = started && startDate ? daysBetween(startDate, now()) : -1
  // The day counts double as switches: days of 0 is still shown, so a project that started today
  // has its row, while -1 hides it. A delay is shown from 1 upwards.
  return (
    <NowPanel>
      <Properties>
        {canSee('projects', 'line') && (
          <Property label={t('lead.qif_merhele')}>
            <StageField kind="project" record={project} />
          </Property>
        )}
        <Property label={t('project.percent')}>
          <PercentField
            kind="project"
            id={_id}
            percent={project_perc}
            method="editProjectPerc"
            texts={{ label: 'project.percent', done: 'project.percentSaved' }}
          />
        </Property>
        {(!started || endDate) && (
          <Property label={t('project.period')} isLong>
            {started ? `${displaySimpleDate(startDate)} – ${displaySimpleDate(endDate)}` : t('project.notStarted')}
          </Property>
        )}
        {/* Whoever may not see the status does not learn whether it still runs. */}
        {canSee('projects', 'status') && isOpen(project)
          ? days >= 0 && <Property label={t('startToNow')}>{t('day', { count: days })}</Property>
          : endDay && <Property label={t('project_end_duration')}>{displaySimpleDate(endDay)}</Property>}
        {late > 0 && <Property label={t('dayForLateProject')}>{t('day', { count: late })}</Property>}
        {payments && <Property label={t('paidAmount')}>{sumsText(payments, currency)}</Property>}
        {hasDebt && <Property label={t('debt')}>{sumsText({ [currency]: owedOf(budget, paid) }, currency)}</Property>}
        {expenses && <Property label={t('project.spent')}>{sumsText(expenses, currency)}</Property>}
      </Properties>
      {query.has('income') && can('incomes', 'add') && <EarnedDialog project={project} debt={owedOf(budget, paid)} />}
    </NowPanel>
  )
})
