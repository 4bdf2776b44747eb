/*
 * Describes the form for a new company: its texts, element ids, the schema for its values and two
 * fields of its own, the contacts and the tax number. It does not import the contact form; the
 * page that uses both joins them.
 */
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { ContactPickers, newPickerRow, type PickerRow, pickInto } from 'client/record/fields/ContactPickers'
import type { Field } from 'client/record/fields/field'
import { NewCompanyRecord } from 'model/companies/companies'

/**
 * Shared with the company's card, so a changed path or label shows in both places.
 */
export const taxNumber: Field = { path: 'voen', id: 'voen', label: 'sms.company_voen' }

/** The form for a new client company. */
export const companyForm: AddForm = {
  kind: 'company',
  method: 'addCompanies',
  schema: NewCompanyRecord,
  texts: {
    title: 'company.yeni_sirket_yaratmag',
    name: 'company.sirketin_adi',
    added: 'company.sirket_elave_olundu',
  },
  wrong: { companyname: () => t('company.ad_bos_ola_bilmez') },
  ids: {
    form: 'addCompanyForm',
    name: 'companyname',
    nameAttribute: 'name_company',
    web: 'web_val_for_company_add',
    source: 'companySource',
    category: 'companyCategory',
    person: 'responsibleUser_company_add',
    tags: 'tags_company_add',
    group: 'groupIdForCompanyAdd',
    continues: 'data-continue-company',
  },
  fields: [
    {
      path: 'contacts',
      label: 'company.contactad',
      isWide: true,
      isPageOnly: true,
      // A function, so the right is asked when the form needs it and not once at module load.
      right: () => can('contacts', 'show'),
      start: [newPickerRow()],
      typed: { means: (rows: PickerRow[]) => rows.flatMap(({ picked }) => picked?.id ?? []) },
      withLinked: pickInto,
      // The rows hold whole picked records, and typed.means reduces them to ids, skipping rows
      // without a pick: three rows with the second empty give two ids.
      input: ({ value, onChange }, addContact) => (
        <ContactPickers rows={value} onChange={onChange} onAddNew={addContact} />
      ),
    },
    taxNumber,
  ],
  keepsNumber: true,
}
