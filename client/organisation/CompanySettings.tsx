/*
 * Shows the settings of the company and saves them through the form that `companySpec` describes.
 * The outer component subscribes and waits, the inner one holds the form.
 */
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { PlaceForm } from 'client/record/places/PlaceForm'
import { usePlaceForm } from 'client/record/places/usePlaceForm'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Loading } from 'client/ui/Loading'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import type { TenantRow } from 'model/accounts/tenant'
import { companySpec } from './company'

export const CompanySettings = observer(function CompanySettings() {
  const { docs } = useSubscription('thisUserCompany')
  const [company] = docs
  // The form is a component of its own because `usePlaceForm` needs a company to start from, and a
  // hook can't be skipped until one arrives.
  return company ? <CompanyForm company={company} /> : <Loading />
})

const CompanyForm = observer(function CompanyForm({ company }: { company: TenantRow }) {
  const form = usePlaceForm(companySpec, { place: company })
  return (
    <Page
      title={t('companySettings')}
      foot={
        <SaveButton busy={form.busy} onClick={() => form.submit(true)}>
          {t('accounts.save')}
        </SaveButton>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <PlaceForm form={form} />
    </Page>
  )
})
