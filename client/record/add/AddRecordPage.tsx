import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { LeaveGuard } from 'client/ui/LeaveGuard'
import { Page } from 'client/ui/Page'
import { SaveButton } from 'client/ui/SaveButton'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { AddRecordForm } from './AddRecordForm'
import type { AddForm } from './addForm'
import { QuickAddDialog, useQuickAdd } from './QuickAddDialog'
import { useAddForm } from './useAddForm'

interface AddRecordPageProps {
  spec: AddForm
  /** The form for a record that this one links to; the two kinds offer each other. */
  linked: AddForm
}

export const AddRecordPage = observer(function AddRecordPage({ spec, linked }: AddRecordPageProps) {
  const quickAdd = useQuickAdd()
  const form = useAddForm(spec, {
    onAdded({ id }, staysOpen) {
      if (staysOpen) form.element.current?.querySelector('input')?.focus()
      else go(recordKinds[spec.kind].path + id)
    },
  })
  const mayLink = can(recordKinds[linked.kind].module, 'add')
  const button = { busy: form.busy, disabled: !form.ready, className: 'addcontact' }

  return (
    <Page
      title={t(spec.texts.title)}
      foot={
        <>
          <SaveButton {...button} id="submit_form" onClick={() => form.add(false)}>
            {t('users.add')}
          </SaveButton>
          <SaveButton {...button} variant="default" {...{ [spec.ids.continues]: true }} onClick={() => form.add(true)}>
            {t('users.addAndContinue')}
          </SaveButton>
        </>
      }
    >
      <LeaveGuard isTyped={form.isTyped} />
      <AddRecordForm form={form} isPage addLinked={mayLink ? quickAdd.open : undefined} />
      {mayLink && <QuickAddDialog {...quickAdd.dialog} spec={linked} onAdded={form.link} />}
    </Page>
  )
})
