/*
 * Wires one booking form, opened by `useMoneyForm`, to both halves of the page: `AddPage` gets its
 * submit action and readiness, `MoneyForm` its fields.
 */
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { AddPage } from 'client/record/add/AddPage'
import { observer } from 'mobx-react-lite'
import type { MoneyKind } from 'model/finance/money'
import { recordKinds } from 'model/record/recordKinds'
import { MoneyForm } from './MoneyForm'
import { useMoneyForm } from './useMoneyForm'

/** The page where an expense or an income is booked. */
export const MoneyAddPage = observer(function MoneyAddPage({ kind }: { kind: MoneyKind }) {
  const form = useMoneyForm({
    kind,
    // `form` is read when the save calls back, by which time the constant is set. A form that
    // stays open takes the focus back for the next entry; otherwise the list of this kind opens.
    onSaved(_, staysOpen) {
      if (staysOpen) form.focusFirst()
      else go(recordKinds[kind].listPath)
    },
  })
  return (
    <AddPage
      title={t(`report.${kind}`)}
      module={recordKinds[kind].module}
      form={form}
      buttonClass={form.facts.add}
      ready={form.ready}
      onAdd={form.submit}
    >
      <MoneyForm form={form} place="page" />
    </AddPage>
  )
})
