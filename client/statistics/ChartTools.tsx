/*
 * Shows the switch between lines and bars and the button that saves the chart as an image. The
 * switch writes to the address through `choices.filter`. Saving puts together a name and a legend
 * from the answer at the moment of the click, so `chart` and `hidden` have to be those of the
 * chart on the screen.
 */
import { Button } from '@mantine/core'
import { IconChartBar, IconChartLine, IconDownload } from '@tabler/icons-react'
import { centsText, numberText } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { stagesOf } from 'client/record/figures/FigureFunnel'
import { groupName } from 'client/record/figures/groupNames'
import type { FigureAnswer, FoundFigures } from 'client/record/figures/useFigures'
import { currencyName } from 'client/record/names'
import { Segments } from 'client/ui/Segments'
import { saveChart } from 'client/ui/saveChart'
import { observer } from 'mobx-react-lite'
import { periodText } from 'model/platform/dates'
import type { RefObject } from 'react'
import type { StatisticsSpec } from './statisticsSpec'
import type { Choices } from './useChoices'

interface ChartToolsProps {
  choices: Choices
  found: FoundFigures
  title: string
  /**
   * Read only on a click, when the element has to be mounted.
   */
  chart: RefObject<HTMLElement | null>
  /**
   * Without one the chart runs over time, and only then is there a choice between lines and bars.
   */
  form: StatisticsSpec['form']
  /** Groups that the chart leaves out. */
  hidden: ReadonlySet<string | number>
}

/** How the chart is drawn, and the way to take it along. */
export const ChartTools = observer(function ChartTools(props: ChartToolsProps) {
  const { choices, found, title, chart, form, hidden } = props
  const { isBars, filter, measure } = choices
  // With no answer `groups` is empty and the button disabled. The click handler relies on this
  // where it takes `query` and `found.answer` as present.
  const { query, groups = [] } = found.answer ?? {}
  const option = query?.groupOption
  return (
    <>
      {!form && (
        <Segments
          label={t('chart')}
          value={isBars ? 'bars' : 'lines'}
          onChange={form => filter.change({ bars: form === 'bars' ? '' : undefined })}
          options={forms.map(({ value, text, Icon }) => ({
            value,
            title: t(text),
            'aria-label': t(text),
            label: <Icon />,
          }))}
        />
      )}
      <Button
        variant="subtle"
        color="gray"
        title={t('statistics.saveAsImage')}
        aria-label={t('statistics.saveAsImage')}
        disabled={groups.length === 0}
        onClick={() => {
          // False for any measure but the budget, and `filter(Boolean)` then drops it: the name is
          // the title and the period, with no empty place between the commas.
          const currency = measure === 'budget' && currencyName(query!.currency)
          const name = [title, currency, periodText(query!.dateInterval)].filter(Boolean).join(', ')
          // A funnel has stages instead of a legend, so its entries are empty and the rows go
          // along with their figures.
          if (form === 'funnel') return saveChart(chart.current!, name, [], rowsOf(found.answer!, measure === 'budget'))
          // The legend leaves out what the chart leaves out. In a ring a name carries its count,
          // as in `Shop 12`; lines and bars have the name alone.
          const entries = groups
            .filter(({ id }) => !hidden.has(id))
            .map(({ id, colour, count }) => ({
              name: [groupName(option!, id), form === 'ring' && numberText(count)].filter(Boolean).join(' '),
              colour,
            }))
          // Ungrouped figures are a single series that the title already names, so they get no
          // legend.
          return saveChart(chart.current!, name, option ? entries : [])
        }}
      >
        <IconDownload />
      </Button>
    </>
  )
})

/**
 * `isSum` goes to `stagesOf` as well, so the stages are worked out by the same measure that is
 * written beside them.
 */
const rowsOf = (answer: FigureAnswer, isSum: boolean) =>
  stagesOf(answer, isSum).map(({ name, count, amount }) => ({
    name,
    value: isSum ? `${centsText(amount)} ${currencyName(answer.query.currency)}` : numberText(count),
  }))

/**
 * `bars` is also what the switch compares with: it sets an empty `bars` in the address, and
 * `lines` takes the parameter out.
 */
const forms = [
  { value: 'lines', text: 'statistics.lines', Icon: IconChartLine },
  { value: 'bars', text: 'statistics.bars', Icon: IconChartBar },
] as const
