import { Button } from '@mantine/core'
import { IconChartBar, IconChartLine, IconDownload } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { FoundFigures } from 'client/record/figures/useFigures'
import { Segments } from 'client/ui/Segments'
import { saveChart } from 'client/ui/saveChart'
import { observer } from 'mobx-react-lite'
import type { RefObject } from 'react'
import { groupName } from './groupNames'
import type { Choices } from './useChoices'

interface ChartToolsProps {
  choices: Choices
  found: FoundFigures
  title: string
  chart: RefObject<HTMLElement | null>
}

/** How the chart is drawn, and the way to take it along. */
export const ChartTools = observer(function ChartTools({ choices, found, title, chart }: ChartToolsProps) {
  const { isBars, filter } = choices
  const { query, groups = [] } = found.answer ?? {}
  const option = query?.groupOption
  return (
    <>
      <Segments
        label={t('chart')}
        value={isBars ? 'bars' : 'lines'}
        onChange={form => filter.change({ bars: form === 'bars' ? '' : undefined })}
        options={forms.map(({ value, text, Icon }) => ({
          ...{ value, title: t(text), 'aria-label': t(text) },
          label: <Icon size={16} stroke={1.75} />,
        }))}
      />
      <Button
        variant="subtle"
        color="gray"
        title={t('statistics.download')}
        aria-label={t('statistics.download')}
        disabled={groups.length === 0}
        onClick={() => {
          const entries = option ? groups.map(({ id, colour }) => ({ name: groupName(option, id), colour })) : []
          void saveChart(chart.current!, title, entries)
        }}
      >
        <IconDownload size={16} stroke={1.75} />
      </Button>
    </>
  )
})

const forms = [
  { value: 'lines', text: 'statistics.lines', Icon: IconChartLine },
  { value: 'bars', text: 'statistics.bars', Icon: IconChartBar },
] as const
