/*
 * Joins the add form for one kind of record with a dialog that adds a linked one. What the dialog
 * saves goes back through `form.link` into the page's fields. Each save that keeps the page open
 * changes `form.turn`, and as the dialog's key that mounts it anew.
 */
import { can } from 'client/platform/rights'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { recordKinds } from 'model/record/recordKinds'
import { AddPage } from './AddPage'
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
      // `form` may be named inside its own initialiser because this runs only after a save, when
      // the hook has long returned.
      if (staysOpen) form.focusFirst()
      else go(recordKinds[spec.kind].path + id)
    },
  })
  // Asks for the right to the linked kind's module, not the page's own; without it the form gets
  // no opener and the dialog is not mounted.
  const mayLink = can(recordKinds[linked.kind].module, 'add')
  return (
    <AddPage
      title={t(spec.texts.title)}
      module={recordKinds[spec.kind].module}
      form={form}
      ready={form.ready}
      buttonClass="addcontact"
      continues={spec.ids.continues}
      onAdd={form.add}
    >
      <AddRecordForm form={form} isPage addLinked={mayLink ? quickAdd.open : undefined} />
      {mayLink && <QuickAddDialog key={form.turn} {...quickAdd.dialog} spec={linked} onAdded={form.link} />}
    </AddPage>
  )
})
