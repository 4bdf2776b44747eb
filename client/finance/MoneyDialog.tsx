import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Dialog, type DialogProps } from 'client/ui/Dialog'
import { useLeaveGuard } from 'client/ui/LeaveGuard'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { MoneyForm } from './MoneyForm'
import { type MoneyFormOptions, useMoneyForm } from './useMoneyForm'

interface MoneyDialogProps
  extends Omit<MoneyFormOptions, 'record' | 'onSaved'>,
    Omit<DialogProps, 'title' | 'foot' | 'size'> {
  title?: DialogProps['title']
  /** Tells the forms of one screen apart. */
  formName?: string
}

/**
 * Books an expense or an income without leaving the page. What was typed is still there when it is opened again, but
 * nothing is booked on a day that was chosen then.
 */
export const MoneyDialog = observer(function MoneyDialog(props: MoneyDialogProps) {
  const { opened, onClose, id, cross, title, formName, children, ...options } = props
  const form = useMoneyForm({
    ...options,
    onSaved: onClose,
  })
  function close() {
    form.form.setFieldValue('date', form.form.getInitialValues().date)
    onClose()
  }
  useLeaveGuard({ isTyped: form.isTyped })
  return (
    <Dialog
      id={id}
      cross={cross}
      opened={opened}
      onClose={close}
      size="lg"
      title={title ?? t(`report.${options.kind}`)}
      foot={
        <>
          <SaveButton
            id="submit_form"
            className={form.facts.add}
            busy={form.busy}
            disabled={!form.ready}
            onClick={() => form.submit(true)}
          >
            {t('users.add')}
          </SaveButton>
          <Button variant="default" className="close-modal" onClick={close}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <MoneyForm form={form} place="dialog" id={formName} />
      {children}
    </Dialog>
  )
})
