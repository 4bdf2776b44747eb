import { canSee, currentRights } from 'client/platform/rights'
import { useFigureFilter } from 'client/record/figures/filter'
import type { AnyRow } from 'client/record/list/cells'
import { canAddUp, canCount, figures } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'
import { questionOf } from 'model/statistics/statistics'
import type { StatisticsSpec } from './statisticsSpec'

/**
 * What is chosen on a page of statistics, as its address says it, and what can be: nobody is offered what he may not see.
 * Use it inside an `observer`.
 */
export function useChoices<Row extends AnyRow>({ of, ...spec }: StatisticsSpec<Row>) {
  const rights = currentRights()
  const filter = useFigureFilter()
  const { address, change, period, user, pipe } = filter
  const hasCurrency = 'amount' in figures[of] && !!canSee(recordKinds[figures[of].kind].module, 'currency')
  const hasSums = !!canAddUp(rights, of)
  const measure = hasSums && address.get('dataType') === 'budget' ? 'budget' : 'count'

  const chosen = { dateInterval: period, user, pipe, currency: hasCurrency ? filter.currency : '' }
  const isOffered = (status: string, groupOption?: string) =>
    canCount(rights, questionOf(of, { ...chosen, status, groupOption }))
  const tabs = spec.tabs
    .map(({ groups, ...tab }, path) => ({
      ...tab,
      path: `${path}`,
      groups: groups.filter(group => isOffered(tab.id, group)),
    }))
    .filter(({ id }) => isOffered(id))
  const led = tabs.find(({ path }) => path === address.get('path'))
  const tab = led ?? tabs[0]
  const group = tab?.groups.find(each => each === address.get('groupOption'))
  // A dashboard names the tab alone, and leads to the records that it has counted.
  const view = address.get('view') ?? (led ? 'table' : 'graph')

  return {
    ...({ filter, hasCurrency, hasSums, measure, tabs, tab, group, view } as const),
    isBars: address.has('bars'),
    query: { ...chosen, status: tab?.id ?? '', groupOption: group },
    /** One that cannot be told apart in the same way starts with all together. */
    turnTo(id: string) {
      const next = tabs.find(tab => tab.id === id)!
      const groupOption = next.groups.find(each => each === group)
      change({ path: next.path, view, groupOption })
    },
    show: (view: string) => change({ path: tab?.path, view }),
    /** Without a currency, sums are in the company's own. */
    measureBy: (dataType: string) =>
      change({ dataType, ...(dataType === 'budget' && !filter.currency && { curr: undefined }) }),
  }
}
export type Choices = ReturnType<typeof useChoices>
