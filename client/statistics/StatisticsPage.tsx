/*
 * Turns a spec into a working page of statistics: head, filters, tabs and the chart or table
 * below. `useStatistics` reads the choices from the address and asks the feed of the current tab;
 * its result is handed on to `Filters` and `Statistics`, so that both show the same state.
 * Controls do not set that state themselves but change the address, from which the next render
 * reads it again. `PersonStatistics` uses the same parts without the page around them.
 */
import { numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { Answered } from 'client/record/figures/Answered'
import { FilterBar } from 'client/record/figures/FilterBar'
import { groupOptions } from 'client/record/figures/groupNames'
import { useFigures } from 'client/record/figures/useFigures'
import { ViewChoice } from 'client/record/figures/ViewChoice'
import { EmptyState } from 'client/ui/EmptyState'
import { Page } from 'client/ui/Page'
import { SelectField } from 'client/ui/SelectField'
import { Tabs } from 'client/ui/Tabs'
import { observer } from 'mobx-react-lite'
import { questionOf } from 'model/statistics/statistics'
import { type ReactNode, useRef } from 'react'
import { ChartTools } from './ChartTools'
import { FigureChart, useHidden } from './FigureChart'
import type { StatisticsSpec } from './statisticsSpec'
import { type Choices, useChoices } from './useChoices'

/** What a page or a part of one knows of its figures. Use it inside an `observer`. */
export function useStatistics(spec: StatisticsSpec) {
  const choices = useChoices(spec)
  // While the own currency is not yet known, or where the tab has no feed, false goes in place of
  // the feed's name. The hook itself is called in any case, since React forbids calling it
  // conditionally.
  const found = useFigures((choices.isReady && choices.tab?.feed) || false, ...choices.asked)
  return { spec, choices, found }
}
type StatisticsState = ReturnType<typeof useStatistics>

/** Counts records over a time: as a chart, or as the list of all that was counted. */
export const StatisticsPage = observer(function StatisticsPage({ spec }: { spec: StatisticsSpec }) {
  const statistics = useStatistics(spec)
  const { choices, found } = statistics
  // Without a title of its own the page is called as its tab, so money reads `report.income` on
  // its first tab; with no tab offered the title stays empty.
  const title = spec.title ?? choices.tab?.text
  return (
    <Page
      form="table"
      title={title ? t(title) : ''}
      total={found.answer && !found.error ? numberText(found.answer.count) : ''}
      tools={<Filters spec={spec} choices={choices} />}
    >
      <Statistics {...statistics} />
    </Page>
  )
})

interface StatisticsProps extends StatisticsState {
  /** What else can be chosen, where it has no place in the head of the page. */
  tools?: ReactNode
}

/** The tabs, and what the current one has counted. */
export const Statistics = observer(function Statistics({ spec, choices, found, tools }: StatisticsProps) {
  const { tab, tabs, query, asked, view } = choices
  const chart = useRef<HTMLDivElement>(null)
  const hidden = useHidden()
  // No tab is left when the rights rule out each one in the spec. The hooks above have to run
  // before this return.
  if (!tab) return <EmptyState text={t('dashboard.hidden_content')} />

  // Joins page and tab, leaving out a missing title: tasks give both names, money just that of the
  // tab. A saved picture also gets the text of `measureText`, if there is one.
  const title = [spec.title, tab.text].flatMap(text => (text ? t(text) : [])).join(', ')
  // True only for a tab with `records`, as `useChoices` allows no table otherwise. Below,
  // readiness is checked before table, `View` and chart, so none of them starts with a query whose
  // currency is still open.
  const isTable = view === 'table'
  return (
    <Tabs
      value={tab.id}
      onChange={choices.turnTo}
      tabs={tabs.map(({ id, text }) => ({ value: id, label: t(text), id, className: 'selectedTabs' }))}
      tools={
        <>
          {tools}
          {!isTable && tab.feed && (
            <ChartTools
              choices={choices}
              found={found}
              title={[title, spec.measureText?.(choices.filter.address, tab)].filter(Boolean).join(', ')}
              chart={chart}
              form={spec.form}
              hidden={hidden.ids}
            />
          )}
          {tab.records && <ViewChoice offered={['graph', 'table']} value={view} onChange={choices.show} />}
        </>
      }
    >
      {!choices.isReady ? (
        <Answered found={found}>{() => null}</Answered>
      ) : isTable ? (
        tab.of && tab.records?.({ question: questionOf(tab.of, query), total: found.answer?.count })
      ) : tab.View ? (
        <tab.View ref={chart} query={asked[0]} choices={choices} />
      ) : (
        <FigureChart ref={chart} form={spec.form} choices={choices} found={found} hidden={hidden} title={title} />
      )}
    </Tabs>
  )
})

interface FiltersProps {
  spec: StatisticsSpec
  choices: Choices
  /** Person and period are chosen elsewhere. */
  isPart?: boolean
}

export const Filters = observer(function Filters({ spec, choices, isPart }: FiltersProps) {
  // `selects` has already lost what this person may not choose, so it can be shown as it is.
  const { filter, selects, tab, group, measure, view, hasSums, hasCurrency, isOfPipe } = choices
  // Grouping and measure shape a chart alone; a table leaves both selects out.
  const isChart = view !== 'table'
  // A link may name a person: whoever follows it sees whom, and can go on to all.
  const isOfPerson = !isPart && !!filter.user && !selects.includes('user')
  // A spec with its own `Filter` moves its selects from `first` to `shows`, behind that filter.
  // Money opened from a link with a pipeline shows pipeline, currency and period, if the rights
  // allow; as a part of the person's page it drops the period.
  return (
    <FilterBar
      filter={filter}
      // What a page alone has stands first.
      first={spec.Filter ? [] : selects}
      shows={[
        ...(spec.Filter ? selects : []),
        ...(isOfPipe ? (['pipe'] as const) : []),
        ...(isOfPerson ? (['user'] as const) : []),
        ...(hasCurrency ? (['currency'] as const) : []),
        ...(isPart ? [] : (['period'] as const)),
      ]}
      ids={{ user: spec.userId }}
      needsCurrency={measure === 'budget'}
    >
      {spec.Filter && tab && <spec.Filter tab={tab} />}
      {isChart && !!tab?.groups.length && (
        <SelectField
          id="options"
          aria-label={t('statistics.type')}
          title={t('statistics.type')}
          prompt={{ value: '', label: t('statistics.select_statistic_type') }}
          choices={tab.groups.map(value => ({ value, label: t(groupOptions[value]) }))}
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
