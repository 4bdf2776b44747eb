/*
 * Lets somebody switch between the ways a page can show its figures, as a row of segments with an
 * icon and a text each. The page holds the chosen view and hears of another through `onChange`.
 */
import { type Icon, IconChartPie, IconLayoutKanban, IconTable } from '@tabler/icons-react'
import { type TextKey, t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'

/** Addresses name them by these. */
const views = {
  graph: { text: 'chart', Icon: IconChartPie },
  table: { text: 'list', Icon: IconTable },
  kanbanView: { text: 'lead.pipeline', Icon: IconLayoutKanban },
} as const satisfies Record<string, { text: TextKey; Icon: Icon }>
/**
 * Follows the keys of `views`, so a new view needs only an entry there.
 */
export type FigureView = keyof typeof views

interface ViewChoiceProps {
  /**
   * Segments stand in the order of this list.
   */
  offered: readonly FigureView[]
  value: FigureView
  onChange(view: FigureView): void
}

/** What was counted as a chart, as a list or on a board. */
export const ViewChoice = observer(function ViewChoice({ offered, value, onChange }: ViewChoiceProps) {
  return (
    <Segments
      label={t('table.view')}
      value={value}
      onChange={onChange}
      options={offered.map(view => {
        const { text, Icon } = views[view]
        const label = (
          <>
            <Icon />
            {t(text)}
          </>
        )
        return { value: view, id: view, className: 'sViewButton', label }
      })}
    />
  )
})
