import { useSubscription } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { useRef } from 'react'
import { ReportForm } from './ReportForm'
import { useReportForm } from './useReportForm'

export const ReportAdd = observer(function ReportAdd() {
  const tags = useSubscription('tags')
  /** The next report is often much like this one: its form keeps all that stands there. */
  const goesOn = useRef(false)
  const form = useReportForm(undefined, () => {
    if (goesOn.current) form.element.current?.querySelector('input')?.select()
    else go(recordKinds.report.listPath)
  })
  function add(isLast: boolean) {
    goesOn.current = !isLast
    void form.submit()
  }
  const button = { busy: form.busy, disabled: !tags.ready, className: 'addReport' }
  return (
    <Page
      title={t('expense.report')}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => add(true)}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue onClick={() => add(false)}>
            {t('users.addAndContinue')}
          </SaveButton>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <ReportForm form={form} id="addReport" />
    </Page>
  )
})
