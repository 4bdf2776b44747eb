import { canSee, currentRights } from 'client/platform/rights'
import { useFigureFilter } from 'client/record/figures/filter'
import type { FigureView } from 'client/record/figures/ViewChoice'
import { ownCurrency } from 'client/record/names'
import { canAddUp, canCount, figures } from 'model/record/figures'
import { recordKinds } from 'model/record/recordKinds'
import { questionOf, type StatisticsQuery } from 'model/statistics/statistics'
import type { AskedOf, StatisticsFeed, StatisticsSpec, StatisticsTab } from './statisticsSpec'

/**
 * What is chosen on a page of statistics, as its address says it, and what can be: nobody is offered what he may not see.
 * Use it inside an `observer`.
 */
export function useChoices<Feed extends StatisticsFeed>(spec: StatisticsSpec<Feed>) {
  const rights = currentRights()
  const mayChoosePerson = spec.mayChoosePerson?.() ?? true
  const filter = useFigureFilter({
    ...(spec.selects?.includes('user') && { mayChoosePerson }),
    ...(spec.currency && { firstCurrency: '' }),
  })
  const { address, change, period, user } = filter

  const isOfPipe = !!spec.followsPipe && !!filter.pipe && !!canSee('deals', 'pipe')
  const hasCurrency = ({ of }: StatisticsTab) => {
    if (!of) return false
    const { criteria, module } = recordKinds[figures[of].kind]
    return spec.currency !== 'none' && 'currency' in criteria && !!canSee(module, 'currency')
  }
  const chosenFor = (tab: StatisticsTab | undefined): StatisticsQuery => ({
    dateInterval: period,
    user,
    pipe: isOfPipe || spec.selects?.includes('pipe') ? filter.pipe : '',
    currency: tab && hasCurrency(tab) ? filter.currency : '',
    status: tab?.status ?? 'all',
    ...(tab && spec.read?.(address, tab)),
  })
  const isOffered = (
    tab: StatisticsTab,
    groupOption: string | undefined = tab.by,
    narrowed?: Partial<StatisticsQuery>,
  ) => kindsOf(tab).every(of => canCount(rights, questionOf(of, { ...chosenFor(tab), groupOption, ...narrowed })))
  const tabs = spec.tabs
    .map((tab, path) => ({
      ...tab,
      path: `${path}`,
      groups: (tab.groups ?? []).filter(group => isOffered(tab, group)),
    }))
    .filter(tab => isOffered(tab))
  const led = tabs.find(({ path }) => path === address.get('path'))
  const tab = led ?? tabs[0]
  const group = tab?.groups.find(each => each === address.get('groupOption'))
  const maySelect = {
    pipe: true,
    // Not everybody sees whose a record is.
    user: mayChoosePerson && !!tab && isOffered(tab, tab.by, { user: 'anybody' }),
  }
  const hasSums = !!tab?.of && spec.currency !== 'none' && kindsOf(tab).every(of => canAddUp(rights, of))
  const measure = hasSums && address.get('dataType') === 'budget' ? 'budget' : 'count'
  // A dashboard names the tab alone, and leads to the records that it has counted.
  const first = led && spec.form !== 'funnel' ? 'table' : 'graph'
  const view = tab?.records && (address.get('view') ?? first) === 'table' ? 'table' : 'graph'

  const query = { ...chosenFor(tab), groupOption: group, object: tab?.id }
  return {
    selects: (spec.selects ?? []).filter(select => maySelect[select]),
    ...({ filter, hasSums, measure, tabs, tab, group, view } as const),
    isOfPipe,
    hasCurrency: !!tab && hasCurrency(tab),
    /** Else all currencies would be counted until the company has come, which knows its own. */
    isReady: !tab || !hasCurrency(tab) || !!spec.currency || address.has('curr') || ownCurrency() !== '',
    isBars: address.has('bars'),
    query,
    /** The same for the feed of the tab, which knows status and groups: their types say so. */
    asked: [query] as AskedOf<Feed>,
    /** One that cannot be told apart in the same way starts with all together. */
    turnTo(id: string) {
      const next = tabs.find(tab => tab.id === id)!
      const groupOption = next.groups.find(each => each === group)
      change({ ...(next.forgets && { [next.forgets]: undefined }), path: next.path, view, groupOption })
    },
    show: (view: FigureView) => change({ path: tab?.path, view }),
    /** Without a currency, sums are in the company's own. */
    measureBy: (dataType: string) =>
      change({ dataType, ...(dataType === 'budget' && !filter.currency && { curr: undefined }) }),
  }
}
export type Choices = ReturnType<typeof useChoices>

const kindsOf = ({ of, also }: StatisticsTab) => [of, also].filter(kind => kind !== undefined)
