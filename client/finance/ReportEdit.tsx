/*
 * Loads the report whose id is in the route and opens its form. Until the report and the tags are
 * ready it shows the loading view; when no document comes, it shows the not-found view.
 */
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { Loading } from 'client/ui/Loading'
import { observer } from 'mobx-react-lite'
import type { OpenReport } from 'model/finance/financeMethods'
import { useParams } from 'react-router'
import { EditPage } from './EditPage'
import { ReportForm } from './ReportForm'
import { useReportForm } from './useReportForm'

export const ReportEdit = observer(function ReportEdit() {
  const { _id = '' } = useParams()
  const { docs, ready, isChanging } = useSubscription('edit.this.report', _id)
  const tags = useSubscription('tags')
  const [report] = docs
  if (!tags.ready || !ready || isChanging) return <Loading />
  // The key gives each id a form of its own. Without it, the refs and state in useReportForm would
  // carry over from one report to the next.
  return report ? <EditForm key={_id} report={report} /> : <AppNotFound />
})

const EditForm = observer(function EditForm({ report }: { report: OpenReport }) {
  const form = useReportForm(report, () => {})
  return (
    <EditPage title={t('expense.report')} tabTitle={report.title} form={form} saveClass="editReport">
      <ReportForm form={form} id="editReport" />
    </EditPage>
  )
})
