/*
 * Draws a two-way choice between the table and a list's other view, and reports which was chosen
 * along with that view's method. It saves nothing; the owner does that in onChange.
 */
import { IconList } from '@tabler/icons-react'
import { useWidth } from 'client/platform/device'
import { t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import type { ListViews } from './listSpec'

interface ViewSwitchProps {
  views: ListViews
  isTable: boolean
  onChange(isTable: boolean, method: ListViews['table']['method']): void
}

/** The choice between the table and what can stand in its place. */
export const ViewSwitch = observer(function ViewSwitch({
  views: { table, other, inWords },
  isTable,
  onChange,
}: ViewSwitchProps) {
  // Even where the spec wants words, they show at full width alone; otherwise the label moves to
  // the tooltip.
  const isInWords = useWidth() === 'wide' && inWords
  // The table must stay first: value and onChange both take index 0 for it.
  const shown = [{ ...table, icon: IconList }, other]
  return (
    <Segments
      label={t('table.view')}
      value={isTable ? 0 : 1}
      onChange={chosen => onChange(chosen === 0, shown[chosen]!.method)}
      options={shown.map(({ buttonId, label, icon: Icon }, value) => ({
        value,
        id: buttonId,
        title: isInWords ? undefined : t(label),
        'aria-label': t(label),
        label: (
          <>
            <Icon />
            {isInWords && t(label)}
          </>
        ),
      }))}
    />
  )
})
