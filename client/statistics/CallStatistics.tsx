/*
 * Describes the statistics of calls to `StatisticsPage`: four tabs that share a feed and a chart,
 * and a select for the measure. The chosen measure lives in the address as `dataType`; the select
 * writes it there, and `measureOf` reads it for the select, the heading and the chart.
 */
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { useFigureFilter } from 'client/record/figures/filter'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { callMeasures } from 'model/statistics/statistics'
import { CallChart, measureOf } from './CallChart'
import { StatisticsPage } from './StatisticsPage'
import type { StatisticsSpec, StatisticsTab } from './statisticsSpec'

/** Missed calls have no length. */
const MeasureSelect = observer(function MeasureSelect({ tab }: { tab: StatisticsTab }) {
  const { address, change } = useFigureFilter()
  // The first entry has to be `call_count`, since that is what `measureOf` answers for missed
  // calls whatever the address says. With another order the select would hold a value it does not
  // offer.
  const measures = tab.status === 'missed' ? callMeasures.slice(0, 1) : callMeasures
  return (
    <SelectField
      id="options1"
      aria-label={t('statistics.type')}
      title={t('statistics.type')}
      choices={measures.map(value => ({ value, label: t(`statistics.${value}`) }))}
      value={measureOf(address, tab.status)}
      onChange={dataType => change({ dataType })}
    />
  )
})

const calls = { feed: 'call_statistics', View: CallChart } as const

/**
 * The missed tab names `dataType` in `forgets`, the same parameter that `measureOf` passes over
 * for that status.
 */
export const callStatistics = {
  title: 'menu.calls',
  selects: ['user'],
  // A function, so the right is looked up when it is called and not when the module loads.
  mayChoosePerson: () => can('calls', 'showAll'),
  Filter: MeasureSelect,
  measureText: (address, { status }) => t(`statistics.${measureOf(address, status)}`),
  tabs: [
    { ...calls, id: 'all', text: 'statistics.all' },
    { ...calls, id: 'incoming', status: 'incoming', text: 'statistics.incoming' },
    { ...calls, id: 'outgoing', status: 'outgoing', text: 'statistics.outgoing' },
    { ...calls, id: 'missed', status: 'missed', text: 'statistics.missed', forgets: 'dataType' },
  ],
} as const satisfies StatisticsSpec<'call_statistics'>

/** How many calls there were, and how long they took. */
export const CallStatistics = () => <StatisticsPage spec={callStatistics} />
