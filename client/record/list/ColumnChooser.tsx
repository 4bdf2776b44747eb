/*
 * Shows a button whose popover lists the columns of a table, each with a box to show or hide it,
 * in an order that can be changed by moving them. Nothing about the columns is stored here: ticks
 * and order are read from `view` at each drawing, and each change goes back to it through `toggle`
 * or `move`.
 */
import { Checkbox, Popover } from '@mantine/core'
import { IconColumns3 } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { SortableList } from 'client/ui/SortableList'
import { useStepBack } from 'client/ui/useStepBack'
import { observer } from 'mobx-react-lite'
import type { TableColumn } from 'model/accounts/users'
import { columnKey } from 'model/record/listTables'
import { useState } from 'react'
import styles from './ColumnChooser.module.css'
import { ToolButton } from './ToolButton'
import type { TableView } from './tableSettings'

interface ColumnChooserProps {
  view: TableView
  titleOf(column: TableColumn): string
}

/** Which columns the person wants to see, and in which order. */
export const ColumnChooser = observer(function ColumnChooser({ view, titleOf }: ColumnChooserProps) {
  // Shared by the button and the popover: a press flips it, and the popover sets it through
  // `onChange` when it closes by itself.
  const [isOpen, setOpen] = useState(false)
  useStepBack(isOpen, () => setOpen(false))
  // Hidden columns stay in the list with an empty box, or nobody could bring them back.
  const entries = view.columns.map((column, index) => {
    // This one key identifies the column to the sortable list and to `mustStay`, `toggle` and
    // `move`, so it has to be unique among the columns.
    const key = columnKey(column)
    return {
      id: key,
      name: titleOf(column),
      content: (
        <Checkbox
          className={styles.entry}
          label={`${index}. ${titleOf(column)}`}
          checked={!column.hide}
          disabled={view.mustStay(key)}
          onChange={() => view.toggle(key)}
        />
      ),
    }
  })
  return (
    // Its own roles would take the button's id away.
    <Popover position="bottom-end" trapFocus returnFocus withRoles={false} opened={isOpen} onChange={setOpen}>
      <Popover.Target>
        <ToolButton
          id="hide-fields"
          icon={IconColumns3}
          label={t('table.settings')}
          isMenu
          isOpen={isOpen}
          onClick={() => setOpen(!isOpen)}
        />
      </Popover.Target>
      <Popover.Dropdown className={`hide-fields-drop ${styles.layer}`}>
        <p className={styles.title}>{t('table.showColumns')}:</p>
        <SortableList items={entries} onMove={(key, index) => void view.move(key, index)} />
      </Popover.Dropdown>
    </Popover>
  )
})
