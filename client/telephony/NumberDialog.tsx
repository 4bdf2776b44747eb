import { Button } from '@mantine/core'
import { IconEye } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { ListColumn } from 'client/record/list/ListTable'
import type { NumberRow } from 'client/staged/customers/customerColumns'
import { Dialog } from 'client/ui/Dialog'
import { Properties, Property } from 'client/ui/Properties'
import { observer } from 'mobx-react-lite'
import { numberName } from './callLook'

interface NumberDialogProps<Row extends NumberRow> {
  /** The row that is open, as it is now; the last one while the dialog fades. */
  row: Row
  opened: boolean
  onClose(): void
  title: string
  columns: readonly ListColumn<Row>[]
  /** Left out where somebody has seen it. */
  onRead: (() => void) | undefined
}

/** All that the table tells of a row, and lets one do with it, where there is no room for a table. */
export const NumberDialog = observer(function NumberDialog<Row extends NumberRow>(props: NumberDialogProps<Row>) {
  const { row, opened, onClose, title, columns, onRead } = props
  return (
    <Dialog
      opened={opened}
      onClose={onClose}
      title={title}
      subject={numberName(row.number)}
      foot={
        onRead && (
          <Button variant="default" leftSection={<IconEye />} onClick={onRead}>
            {t('email.oxunmus')}
          </Button>
        )
      }
    >
      <Properties>
        {columns
          .map(({ key, title, cell }) => ({ key, title, value: cell(row) }))
          // The head has the number.
          .filter(({ key, value }) => value && key !== 'number')
          .map(({ key, title, value }) => (
            <Property key={key} label={title} isLong>
              {value}
            </Property>
          ))}
      </Properties>
    </Dialog>
  )
})
