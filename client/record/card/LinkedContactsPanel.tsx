/*
 * Shows the contacts linked to a company and lets them be changed as a list of pickers. The form
 * starts with one row for each contact, and a contact created in the quick-add dialog is put into
 * those rows like a picked one. Nothing is linked until the form is saved: then the picked ids are
 * compared with those shown at opening, and the outcome goes to the server in one call.
 */
import { can, canEdit } from 'client/platform/rights'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { QuickAddDialog, useQuickAdd } from 'client/record/add/QuickAddDialog'
import { ContactPickers, newPickerRow, type PickerRow, pickInto } from 'client/record/fields/ContactPickers'
import { useForm } from 'client/ui/useForm'
import { observer } from 'mobx-react-lite'
import type { LinkedContact } from 'model/companies/companyCard'
import { recordKinds } from 'model/record/recordKinds'
import { useState } from 'react'
import { Link } from 'react-router'
import { EditForm, EditPanel } from './EditPanel'
import styles from './LinkedContactsPanel.module.css'
import { linkedDiff } from './linkedDiff'
import { EmailLine, PhoneLine } from './reach'

interface LinkedContactsProps {
  companyId: string
  /** Those that the person may see. */
  contacts: LinkedContact[]
  addForm: AddForm
}

/** The people who work for a company. */
export const LinkedContactsPanel = observer(function LinkedContactsPanel(props: LinkedContactsProps) {
  const { contacts } = props
  // Of each person only the first phone and the first email are shown; an empty or missing list
  // simply leaves its line out.
  return (
    <EditPanel
      name="profile_company"
      title={t('company.baglielaqeler')}
      canEdit={canEdit('companies', 'contacts')}
      form={close => <ContactsForm {...props} onClose={close} />}
    >
      {contacts.length === 0 ? (
        t('company.contactNone')
      ) : (
        <ul className={styles.people}>
          {contacts.map(({ _id, contactname, post, phones = [], emails = [] }) => (
            <li key={_id} className={styles.person}>
              <Link to={recordKinds.contact.path + _id}>{contactname}</Link>
              {post && <span className={styles.post}>{post}</span>}
              {phones[0] && <PhoneLine number={phones[0].number} />}
              {emails[0] && <EmailLine address={emails[0].value} type={emails[0].type} />}
            </li>
          ))}
        </ul>
      )}
    </EditPanel>
  )
})

const ContactsForm = observer(function ContactsForm(props: LinkedContactsProps & { onClose(): void }) {
  const { companyId, contacts, addForm, onClose } = props
  const { busy, save } = useSave()
  const quickAdd = useQuickAdd()
  // Fixed when the form opens, so that the comparison on saving is with what the person saw, even
  // if `contacts` changes meanwhile. A linked contact that he may not see is not among these ids.
  const [shown] = useState(() => contacts.map(({ _id }) => _id))
  // A company without contacts starts with one blank row, so that there is a field to pick in.
  const form = useForm<{ rows: PickerRow[] }>({
    initialValues: {
      rows: contacts.length > 0 ? contacts.map(storedRow) : [newPickerRow()],
    },
  })
  // Decides on both the way to open the dialog and the dialog itself, which belong together.
  const mayAdd = can('contacts', 'add')

  const submit = (finish: () => Promise<boolean>) =>
    save(
      'editCompanyContactsArray',
      async () => {
        if (!(await finish())) return
        // Rows in which nobody is picked drop out: rows with A, nothing and B give the ids of A
        // and B.
        const picked = form.getValues().rows.flatMap(row => row.picked?.id ?? [])
        const { chosen, removed, added } = linkedDiff(shown, picked)
        return [companyId, chosen, removed, added]
      },
      { done: 'contact.melumat_redakte', after: onClose },
    )

  // The dialog stands beside `EditForm` and not within it, so its key presses and submits do not
  // bubble up to the handlers of that form. `onAdded` passes a function, so the new contact goes
  // into the rows as they are at that moment.
  return (
    <>
      <EditForm
        name="profile_company"
        busy={busy}
        onSave={submit}
        onCancel={onClose}
        isTyped={form.isDirty}
        button={{ className: 'contactsSaveButton' }}
      >
        <ContactPickers
          rows={form.values.rows}
          onChange={change => form.setFieldValue('rows', change)}
          companyId={companyId}
          onAddNew={mayAdd ? quickAdd.open : undefined}
        />
      </EditForm>
      {mayAdd && (
        <QuickAddDialog
          {...quickAdd.dialog}
          spec={addForm}
          onAdded={added => form.setFieldValue('rows', rows => pickInto(rows, added))}
        />
      )}
    </>
  )
})

/**
 * `mayMove` has to follow the spread in order to replace what `newPickerRow` may have set. Of
 * three contacts the first gets `false`, the other two `true`.
 */
const storedRow = ({ _id, contactname }: LinkedContact, index: number): PickerRow => ({
  ...newPickerRow({ id: _id, name: contactname }),
  mayMove: index > 0,
})
