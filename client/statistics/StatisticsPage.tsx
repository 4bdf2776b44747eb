import { IconChartPie, IconTable } from '@tabler/icons-react'
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { FilterBar } from 'client/record/figures/FilterBar'
import { groupOptions } from 'client/record/figures/groupNames'
import { useFigures } from 'client/record/figures/useFigures'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { Segments } from 'client/ui/Segments'
import { SelectField } from 'client/ui/SelectField'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { ChartTools } from './ChartTools'
import { FigureChart } from './FigureChart'
import type { StatisticsSpec } from './statisticsSpec'
import { type Choices, useChoices } from './useChoices'

/** Counts records over a time: as a chart, or as the list of all that was counted. */
export const StatisticsPage = observer(function StatisticsPage({ spec }: { spec: StatisticsSpec }) {
  const choices = useChoices(spec)
  const { tab, tabs, query, view } = choices
  const found = useFigures(!!tab && tab.feed, query as never)
  const chart = useRef<HTMLDivElement>(null)
  const title = tab ? `${t(spec.title)}, ${t(tab.text)}` : ''
  const isTable = view === 'table' && !!tab?.records

  return (
    <Page
      form="table"
      title={t(spec.title)}
      total={found.answer && !found.error ? numberText(found.answer.count) : ''}
      tools={<Filters spec={spec} choices={choices} />}
    >
      {tab && query ? (
        <Tabs
          value={tab.id}
          onChange={choices.turnTo}
          tabs={tabs.map(({ id, text }) => ({ value: id, label: t(text), id, className: 'selectedTabs' }))}
          tools={
            <>
              {!isTable && <ChartTools choices={choices} found={found} title={title} chart={chart} form={spec.form} />}
              {tab.records && (
                <Segments
                  label={t('table.view')}
                  value={view}
                  onChange={choices.show}
                  options={views.map(({ id, text, Icon }) => ({
                    ...{ value: id, id, className: 'sViewButton' },
                    label: (
                      <>
                        <Icon size={16} stroke={1.75} />
                        {t(text)}
                      </>
                    ),
                  }))}
                />
              )}
            </>
          }
        >
          {isTable ? (
            tab.records?.({ of: tab.of, query, total: found.answer?.count })
          ) : (
            <FigureChart ref={chart} form={spec.form} choices={choices} found={found} title={title} />
          )}
        </Tabs>
      ) : (
        <EmptyState text={t('dashboard.hidden_content')} />
      )}
    </Page>
  )
})

const views = [
  { id: 'graph', text: 'chart', Icon: IconChartPie },
  { id: 'table', text: 'list', Icon: IconTable },
] as const

interface FiltersProps {
  spec: StatisticsSpec
  choices: Choices
}

const Filters = observer(function Filters({ spec, choices }: FiltersProps) {
  const { filter, tab, group, measure, view, hasSums, hasCurrency } = choices
  const { selects = [], userId } = spec
  const isChart = view !== 'table'
  // A link may name a person: whoever follows it sees whom, and can go on to all.
  const isOfPerson = !!filter.user && !selects.includes('user')
  return (
    <FilterBar
      filter={filter}
      first={selects}
      shows={[...(isOfPerson ? (['user'] as const) : []), ...(hasCurrency ? (['currency'] as const) : []), 'period']}
      ids={{ user: userId }}
      needsCurrency={measure === 'budget'}
    >
      {spec.Filter && <spec.Filter />}
      {isChart && !!tab?.groups.length && (
        <SelectField
          id="options"
          aria-label={t('statistics.type')}
          title={t('statistics.type')}
          prompt={{ value: '', label: t('statistics.select_statistic_type') }}
          choices={tab.groups.map(value => ({ value, label: t(groupOptions[value]!) }))}
          value={group ?? ''}
          onChange={option => filter.change({ groupOption: option || undefined })}
        />
      )}
      {isChart && hasSums && (
        <SelectField
          id="dataTypes"
          aria-label={`${t('statistics.count')} / ${t('statistics.budget')}`}
          choices={(['count', 'budget'] as const).map(value => ({ value, label: t(`statistics.${value}`) }))}
          value={measure}
          onChange={choices.measureBy}
        />
      )}
    </FilterBar>
  )
})
