/*
 * Frames the forms for adding and for editing: the caller owns the form's state and passes its
 * fields as children, while the pages here supply title, buttons and LeaveGuard. Adding goes
 * through the caller's `onAdd`, editing straight through the form's `submit`.
 */
import { Button } from '@mantine/core'
import { goBack } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'

interface FormPageProps {
  title: ReactNode
  /**
   * `isTyped` is handed to LeaveGuard by itself, so it has to work without `this`.
   */
  form: { busy: boolean; isTyped(): boolean; submit(): unknown }
  /** Of the buttons that save. */
  buttonClass: string
  children: ReactNode
}

interface AddPageProps extends FormPageProps {
  /**
   * While this is false, both buttons that save are disabled.
   */
  ready: boolean
  /**
   * False comes from the plain add button, true from the one that adds and continues; what staying
   * open means is up to the caller.
   */
  onAdd(staysOpen: boolean): void
}

/** A page for a new expense, income or report, which may be followed by the next one. */
export const AddPage = observer(function AddPage({ title, form, buttonClass, ready, onAdd, children }: AddPageProps) {
  // Shared by both buttons, so that they are busy and disabled together.
  const button = { busy: form.busy, disabled: !ready, className: buttonClass }
  return (
    <Page
      title={title}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => onAdd(false)}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue onClick={() => onAdd(true)}>
            {t('users.addAndContinue')}
          </SaveButton>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      {children}
    </Page>
  )
})

/** A page for one that is there already; `tab` is its name. */
export const EditPage = observer(function EditPage(props: FormPageProps & { tab: string }) {
  const { title, tab, form, buttonClass, children } = props
  return (
    <Page
      title={title}
      tab={tab}
      foot={
        <>
          <SaveButton id="submit_form" className={buttonClass} busy={form.busy} onClick={() => form.submit()}>
            {t('configure')}
          </SaveButton>
          <Button variant="default" onClick={goBack}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      {children}
    </Page>
  )
})
