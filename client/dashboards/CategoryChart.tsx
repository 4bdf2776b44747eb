/*
 * Asks for the figures of incomes or expenses grouped by category and draws them as one large ring
 * once they are answered. The period and other choices come from the dashboard's filter.
 */
import { t } from 'client/platform/texts'
import { Answered } from 'client/record/figures/Answered'
import { FigureRing } from 'client/record/figures/FigureRing'
import { useFigures } from 'client/record/figures/useFigures'
import { observer } from 'mobx-react-lite'
import type { DashboardFilter } from './useDashboardFilter'

interface CategoryChartProps {
  of: 'incomes' | 'expenses'
  title: string
  filter: DashboardFilter
}

/** What each category of incomes or expenses came to. */
export const CategoryChart = observer(function CategoryChart({ of, title, filter }: CategoryChartProps) {
  const { query, currency } = filter
  // What stands after the spread wins over the same key in `query`, so neither a status nor a
  // grouping from there can narrow or split the ring differently.
  const found = useFigures(of === 'incomes' ? 'income_statistics' : 'expense_statistics', {
    ...query,
    currency,
    status: 'all',
    groupOption: 'by_category',
  })
  return (
    <Answered found={found}>
      {answer => (
        <FigureRing
          answer={answer}
          label={title}
          unit={t(of === 'incomes' ? '_income' : '_expense')}
          isSum={answer.amount !== undefined}
          size="large"
        />
      )}
    </Answered>
  )
})
