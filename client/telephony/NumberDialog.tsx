import { Button } from '@mantine/core'
import { IconEye } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import type { ListColumn } from 'client/record/list/ListTable'
import { RowFacts } from 'client/record/list/RowFacts'
import type { NumberRow } from 'client/staged/customers/customerColumns'
import { Dialog } from 'client/ui/Dialog'
import { observer } from 'mobx-react-lite'
import { numberName } from './callLook'

interface NumberDialogProps<Row extends NumberRow> {
  /** The row that is open, as it is now; the last one while the dialog fades. */
  row: Row
  opened: boolean
  onClose(): void
  columns: readonly ListColumn<Row>[]
  /** Left out where somebody has seen it. */
  onRead: (() => void) | undefined
}

/** One call or request, where there is no room for a table. */
export const NumberDialog = observer(function NumberDialog<Row extends NumberRow>(props: NumberDialogProps<Row>) {
  const { row, opened, onClose, columns, onRead } = props
  return (
    <Dialog
      opened={opened}
      onClose={onClose}
      title={numberName(row.number)}
      foot={
        onRead && (
          <Button variant="default" leftSection={<IconEye />} onClick={onRead}>
            {t('email.oxunmus')}
          </Button>
        )
      }
    >
      <RowFacts row={row} columns={columns} without={['number']} />
    </Dialog>
  )
})
