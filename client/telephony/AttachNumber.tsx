/*
 * Shows a dialog that adds a given phone number to an existing contact or company. The kind
 * selects the texts, element ids and server method from one table, and the same form serves both.
 * The person chooses only the record and the type of the number; the number itself is fixed.
 */
import { t, textOf } from 'client/platform/texts'
import { FormDialog } from 'client/record/add/FormDialog'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { type PickedRecord, RecordPicker } from 'client/record/fields/RecordPicker'
import { typeLabel } from 'client/record/fields/valueRows'
import type { Attached } from 'client/staged/customers/customerColumns'
import { SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { PhoneEntry } from 'model/contacts/contacts'
import { phoneTypes } from 'model/platform/codes'
import { shownNumber } from 'model/platform/phones'
import { Id, record } from 'model/platform/schema'

const facts = {
  contact: {
    id: 'contactSearchModal',
    title: 'addPhoneNumberToContact',
    typeId: 'selectpicker_contact_phone_type',
    saveId: 'addPhoneNumberContactModal',
    method: 'contact.addNewPhoneNumber',
    done: 'phoneAddedToContact',
  },
  company: {
    id: 'companySearchModal',
    title: 'addPhoneNumberToCompany',
    typeId: 'selectpicker_company_phone_type',
    saveId: 'addPhoneNumberCompanyModal',
    method: 'company.addNewPhoneNumber',
    done: 'phoneAddedToCompany',
  },
} as const

interface AttachNumberProps extends Attached {
  opened: boolean
  onClose(): void
}

/**
 * The form starts with owner null, which this schema refuses, so saving without a chosen record
 * ends in the fieldRequired message. The type follows the same rule as in a phone entry of a
 * contact.
 */
const Owner = record({ owner: record({ id: Id }), type: PhoneEntry.shape.type })

/** Says whose number it is: somebody whom the company knows already. */
export const AttachNumber = observer(function AttachNumber({ kind, number, opened, onClose }: AttachNumberProps) {
  const { id, title, typeId, saveId, method, done } = facts[kind]
  // This one form of the number is both displayed as the subject and sent to the server, so what
  // is saved is what the person saw.
  const shown = shownNumber(number)
  const form = useRecordForm({
    start: { owner: null as PickedRecord | null, type: 'work' },
    schema: Owner,
    wrong: { owner: () => t('fieldRequired') },
    method,
    // Both server methods are called with the same order: record id, number, type.
    args: ({ owner, type }) => [owner.id, shown, type],
    done,
    onSaved: onClose,
  })
  return (
    <FormDialog {...{ id, form, saveId, opened, onClose }} title={t(title)} subject={shown} save={t('add')} isEdit>
      <RecordPicker kind={kind} {...form.field('owner')} />
      <SelectField
        id={typeId}
        label={t('_type')}
        choices={phoneTypes.map(type => ({ value: type, label: textOf(typeLabel('phones', type)) }))}
        {...form.field('type')}
      />
    </FormDialog>
  )
})
