/*
 * Page for adding an expense report. The button handler notes in a ref whether the page stays
 * open, then submits. Once the report is saved, the callback reads the ref and either selects the
 * text of the form's first input or goes to the list of reports.
 */
import { useSubscription } from 'client/platform/connection'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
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
  function add(staysOpen: boolean) {
    // Must be set before submit: the callback gets only the id of the saved report, so it learns
    // the choice from here.
    goesOn.current = staysOpen
    void form.submit()
  }
  return (
    <AddPage
      title={t('expense.report')}
      module="reports"
      form={form}
      buttonClass="addReport"
      ready={tags.ready}
      onAdd={add}
    >
      <ReportForm form={form} id="addReport" />
    </AddPage>
  )
})
