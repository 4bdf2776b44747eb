import { TextInput } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { ContactPickers, newPickerRow, type PickerRow, pickInto } from 'client/record/fields/ContactPickers'
import { NewCompanyRecord } from 'model/companies/companies'

interface CompanyFields {
  companyname: string
  contacts: PickerRow[]
  voen: string
}

/** The form for a new client company. */
export const companyForm: AddForm<CompanyFields> = {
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
  start: { companyname: '', contacts: [newPickerRow()], voen: '' },
  fields: [
    {
      name: 'contacts',
      isWide: true,
      isPageOnly: true,
      right: () => can('contacts', 'show'),
      input: ({ value, onChange }, addContact) => (
        <ContactPickers rows={value} onChange={onChange} onAddNew={addContact} />
      ),
    },
    {
      name: 'voen',
      input: field => <TextInput id="voen" label={t('sms.company_voen')} autoComplete="off" {...field} />,
    },
  ],
  meaning: ({ contacts }) => ({ contacts: contacts.flatMap(({ picked }) => picked?.id ?? []) }),
  link: ({ contacts }, contact) => ({ contacts: pickInto(contacts, contact) }),
  keepsNumber: true,
}
