import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Dialog, type DialogProps } from 'client/ui/Dialog'
import { dateText } from 'client/ui/dateText'
import { useLeaveGuard } from 'client/ui/LeaveGuard'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { MoneyForm } from './MoneyForm'
import { type MoneyFormOptions, type OpenMoneyForm, useMoneyForm } from './useMoneyForm'

interface MoneyDialogProps
  extends Omit<MoneyFormOptions, 'record' | 'onSaved'>,
    Omit<DialogProps, 'title' | 'foot' | 'size'> {
  title?: DialogProps['title']
  /** Tells the forms of one screen apart. */
  formName?: string
}

/** Books an expense or an income without leaving the page. What was typed is still there when it is opened again. */
export const MoneyDialog = observer(function MoneyDialog(props: MoneyDialogProps) {
  const { opened, onClose, id, cross, title, formName, children, ...options } = props
  const form = useMoneyForm({
    ...options,
    onSaved: onClose,
  })
  useDayOfBooking(form, opened)
  useLeaveGuard({ isTyped: form.isTyped })
  return (
    <Dialog
      id={id}
      cross={cross}
      opened={opened}
      onClose={onClose}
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
          <Button variant="default" className="close-modal" onClick={onClose}>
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

/** What waits until the next morning is booked on that day, whatever date was typed before. */
function useDayOfBooking({ form }: OpenMoneyForm, opened: boolean) {
  const { date } = form.values
  const typedOn = useRef('')
  useEffect(() => {
    typedOn.current = dateText(new Date())
  }, [date])
  useEffect(() => {
    const today = dateText(new Date())
    if (typedOn.current !== today) form.setFieldValue('date', today)
  }, [opened])
}
