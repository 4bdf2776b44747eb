import { Button } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { goBack } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AppNotFound } from 'client/ui/AppNotFound'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { OpenReport } from 'model/finance/financeMethods'
import { useParams } from 'react-router'
import { ReportForm } from './ReportForm'
import { useReportForm } from './useReportForm'

export const ReportEdit = observer(function ReportEdit() {
  const { _id = '' } = useParams()
  const { docs, ready, isChanging } = useSubscription('edit.this.report', _id)
  const tags = useSubscription('tags')
  const [report] = docs
  if (!tags.ready || !ready || isChanging) return <Loading />
  return report ? <EditForm key={_id} report={report} /> : <AppNotFound />
})

const EditForm = observer(function EditForm({ report }: { report: OpenReport }) {
  const form = useReportForm(report, () => {})
  return (
    <Page
      title={t('expense.report')}
      tab={report.title}
      foot={
        <>
          <SaveButton id="submit_form" className="editReport" busy={form.busy} onClick={() => form.submit()}>
            {t('configure')}
          </SaveButton>
          <Button variant="default" onClick={goBack}>
            {t('settings.close')}
          </Button>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <ReportForm form={form} id="editReport" />
    </Page>
  )
})
