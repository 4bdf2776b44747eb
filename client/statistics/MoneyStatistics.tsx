/*
 * Describes the statistics of money: a tab for incomes, one for expenses and one for both, with a
 * select that tells records with a lead from those without. The select writes `lead` into the
 * address, and `read` turns it into a part of the query. Both ask `hidesDeals` first, so a link
 * cannot narrow the count by something its reader may not see. `StatisticsPage` does the rest from
 * the spec.
 */
import { currentRights } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useFigureFilter } from 'client/record/figures/filter'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { isHidden } from 'model/accounts/rights'
import { figures } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'
import { MoneyBalance } from './MoneyBalance'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec, StatisticsTab } from './statisticsSpec'

/** Who may not tell which money came with a deal. */
const hidesDeals = ({ of = 'incomes' }: StatisticsTab) =>
  isHidden(currentRights(), recordKinds[figures[of].kind].module, 'lead')

const DealFilter = observer(function DealFilter({ tab }: { tab: StatisticsTab }) {
  const { address, change } = useFigureFilter()
  // Comes after the hook, since React needs the same hooks in each render, whether the select is
  // shown or not.
  if (hidesDeals(tab)) return null
  return (
    <SelectField
      id="leadStatus"
      aria-label={t('menu.leads')}
      title={t('menu.leads')}
      choices={[
        { value: '', label: t('statistics.all') },
        { value: 'true', label: t('statistics.withLead') },
        { value: 'false', label: t('statistics.withoutLead') },
      ]}
      value={address.get('lead') ?? ''}
      onChange={lead => change({ lead: lead || undefined })}
    />
  )
})

const groups = ['by_users', 'by_authors', 'by_category'] as const

export const moneyStatistics = {
  Filter: DealFilter,
  followsPipe: true,
  // An absent or empty `lead` gives undefined and so sets no condition; `lead=true` gives true,
  // and other text, such as `lead=false`, gives false.
  read(address, tab) {
    const lead = address.get('lead')
    return { lead: lead && !hidesDeals(tab) ? lead === 'true' : undefined }
  },
  tabs: [
    { id: 'income', text: 'report.income', of: 'incomes', feed: 'income_statistics', groups },
    { id: 'expense', text: 'report.expense', of: 'expenses', feed: 'expense_statistics', groups },
    { id: 'inc_exp', text: 'menu.income_expense', of: 'incomes', also: 'expenses', groups, View: MoneyBalance },
  ],
} as const satisfies StatisticsSpec<'income_statistics' | 'expense_statistics'>

/** What came in, what was spent, and both beside each other. */
export const MoneyStatistics = () => <StatisticsPage spec={moneyStatistics} />
