/*
 * Shows the form for an SMS to a single record, or a notice when the company has no SMS account.
 * SmsForm makes that choice from the tenant, and OpenForm joins the shared fields around one
 * `useSmsForm`. The notice is exported because the dialog for lists shows it too.
 */
import { isRoot } from 'client/platform/account'
import { Tenants } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { EmptyState } from 'client/ui/EmptyState'
import { observer } from 'mobx-react-lite'
import { SMSSettingsExist } from 'model/accounts/userHelpers'
import type { OwnerKind } from 'model/record/recordKinds'
import { Link } from 'react-router'
import { Cost, NumbersField, SendButton, TemplateField, TextField } from './SmsFields'
import styles from './SmsForm.module.css'
import { useSmsForm } from './useSmsForm'

interface SmsFormProps {
  kind: OwnerKind
  id: string
}

/** Says in place of a form that the company has no account, and leads whoever may open one there. */
export const NotSetUp = observer(function NotSetUp() {
  // `isRoot()` decides over the link; for others the notice stands without an action.
  return (
    <EmptyState
      text={t('sms.is_not_configured')}
      action={isRoot() && <Link to="/smssettings">{t('menu.sms_settings')}</Link>}
    />
  )
})

/** Writes an SMS from the card of a record. */
export const SmsForm = observer(function SmsForm(props: SmsFormProps) {
  // The choice is made outside `OpenForm`, so that `useSmsForm` does not run until there is an
  // account.
  return SMSSettingsExist(Tenants.findOne()) ? <OpenForm {...props} /> : <NotSetUp />
})

const OpenForm = observer(function OpenForm({ kind, id }: SmsFormProps) {
  // The single record is both the list of ids and the card; no search is given, so there is no
  // sending to all here.
  const sms = useSmsForm({ kind, ids: [id], card: id })
  const { form } = sms
  return (
    <Form form={form} id="smsSendForm" className={styles.form}>
      <div className={styles.receivers}>
        <TemplateField sms={sms} />
        <NumbersField sms={sms} />
      </div>
      <TextField sms={sms} />
      <div className={styles.foot}>
        <Cost sms={sms} />
        <SendButton sms={sms} />
      </div>
    </Form>
  )
})
