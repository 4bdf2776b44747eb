import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { MoneyForm } from './MoneyForm'
import { useMoneyForm } from './useMoneyForm'

/** The page where an expense or an income is booked. */
export const MoneyAddPage = observer(function MoneyAddPage({ kind }: { kind: 'expense' | 'income' }) {
  const form = useMoneyForm({
    kind,
    onSaved(_, staysOpen) {
      if (staysOpen) form.element.current?.querySelector('input')?.focus()
      else go(recordKinds[kind].listPath)
    },
  })
  const button = { busy: form.busy, disabled: !form.ready, className: form.facts.add }
  return (
    <Page
      title={t(`report.${kind}`)}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => form.submit()}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" data-continue onClick={() => form.submit(true)}>
            {t('users.addAndContinue')}
          </SaveButton>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <MoneyForm form={form} place="page" />
    </Page>
  )
})
