import { Button } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Dialog, type DialogProps } from 'client/ui/Dialog'
import { FieldGrid } from 'client/ui/FieldGrid'
import { SaveButton } from 'client/ui/SaveButton'
import { useLeaving } from 'client/ui/useLeaving'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useId } from 'react'
import { Form } from './Form'
import type { OpenRecordForm } from './useRecordForm'

interface FormDialogProps extends Omit<DialogProps, 'foot'> {
  form: OpenRecordForm
  /** What saving is called. */
  save: ReactNode
  saveId?: string
  saveClass?: string
  closeId?: string
  formId?: string
  formClass?: string
  /** The record is there already: no empty form for the next one follows. */
  isEdit?: boolean
  /** Enter does not send it: it ends something, or somebody is still writing. */
  needsButton?: boolean
  /** It goes when it is closed: typed text is not lost without a question. */
  guardsText?: boolean
  /** A further button, such as one that deletes it. */
  more?: ReactNode
}

/**
 * A short form over the page, such as the one for an entry of a list. For another entry it begins anew: give it the id of
 * the entry as its `key`.
 */
export const FormDialog = observer(function FormDialog({
  form,
  save,
  saveId,
  saveClass,
  closeId,
  formId,
  formClass,
  isEdit = false,
  needsButton = false,
  guardsText = false,
  more,
  children,
  ...dialog
}: FormDialogProps) {
  const ownId = useId()
  const id = formId ?? ownId
  const { leave, question } = useLeaving(() => guardsText && form.isTyped(), dialog.onClose)
  const submit = () => form.submit(!isEdit)
  return (
    <Dialog
      size="sm"
      {...dialog}
      onClose={leave}
      foot={
        <>
          <SaveButton
            type={needsButton ? 'button' : 'submit'}
            id={saveId}
            className={saveClass}
            form={id}
            busy={form.busy}
            onClick={needsButton ? submit : undefined}
          >
            {save}
          </SaveButton>
          <Button variant="default" id={closeId} onClick={leave}>
            {t('settings.close')}
          </Button>
          {more}
        </>
      }
    >
      <Form form={form} id={id} className={formClass} onSend={needsButton ? undefined : submit}>
        <FieldGrid isSingle>{children}</FieldGrid>
      </Form>
      {question}
    </Dialog>
  )
})
