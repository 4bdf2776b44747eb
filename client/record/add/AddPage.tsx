import { isDesktop } from 'client/platform/device'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton, type SaveButtonProps } from 'client/ui/SaveButton'
import { SteadyFields } from 'client/ui/SteadyFields'
import { useSteady } from 'client/ui/useSteady'
import { observer } from 'mobx-react-lite'
import type { ModuleName } from 'model/accounts/rights'
import { type ReactNode, useEffect } from 'react'
import type { OpenRecordForm } from './useRecordForm'

interface AddPageProps {
  title: string
  /** Whoever may add but see nothing there is not led to what he has added: the form is there for the next one. */
  module?: ModuleName
  form: Pick<OpenRecordForm, 'focusFirst' | 'busy' | 'isTyped'>
  /** Before, the record would lack something that is still on its way. */
  ready?: boolean
  /** Styles, tests and outside scripts know the buttons by this class, and the second one by this attribute. */
  buttonClass: string
  /** `false`: nobody adds several. */
  continues?: string | false
  /** Why it cannot be added as it stands. */
  obstacle?: string
  /** `staysOpen`: the form is emptied for the next one. */
  onAdd(staysOpen: boolean): void
  /** Other ways to add it. */
  moreButtons?(common: SaveButtonProps): ReactNode
  children: ReactNode
}

/** A page with the form for a new record, which may be followed by the next one. */
export const AddPage = observer(function AddPage(props: AddPageProps) {
  const { title, module, form, ready = true, buttonClass, continues = 'data-continue', obstacle, onAdd } = props
  const mayLook = !module || !!can(module, 'show')
  const addOne = useSteady(() => onAdd(!mayLook))
  const addAnother = useSteady(() => onAdd(true))
  useEffect(() => {
    // On a phone the keyboard would cover the form before anybody has seen it.
    if (isDesktop()) form.focusFirst()
  }, [])
  const common = {
    busy: form.busy,
    disabled: !ready,
    className: buttonClass,
    'data-disabled': !!obstacle || undefined,
    title: obstacle,
  }
  return (
    <Page
      title={title}
      foot={
        <SteadyFields>
          <SaveButton {...common} id="submit_form" onClick={addOne}>
            {t('users.add')}
          </SaveButton>
          {continues && mayLook && (
            <SaveButton {...common} variant="default" {...{ [continues]: true }} onClick={addAnother}>
              {t('users.addAndContinue')}
            </SaveButton>
          )}
          {props.moreButtons?.(common)}
        </SteadyFields>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      {props.children}
    </Page>
  )
})
