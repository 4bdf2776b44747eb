/*
 * Describes the form for a new contact: texts, element ids, the schema and its fields, of which
 * post, birthday and gender are shared with the card. The company is picked as a whole record but
 * reduced to its id, or null when none is picked.
 */
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { type PickedRecord, RecordPicker } from 'client/record/fields/RecordPicker'
import { NewContactRecord } from 'model/contacts/contacts'
import { birthday, gender, post } from './fields'

/** The form for a new contact. */
export const contactForm: AddForm = {
  kind: 'contact',
  method: 'addContact',
  schema: NewContactRecord,
  texts: {
    title: 'contact.yeni_contact_yaratmag',
    name: 'contact.elaqenin_adi_soyadi',
    added: 'contact.elaqe_elave_olundu',
  },
  wrong: {
    contactname: () => t('contact.ad_soyad_hissesi_bos_ola_bilmez'),
    // The general message for a wrong date gets the field's label as its name.
    birthday: () => t('validationErrors.invalidDate', { name: t('contact.tevelud') }),
  },
  ids: {
    form: 'addContactForm',
    name: 'contactNameContactAdd',
    nameAttribute: 'name',
    web: 'web_val_contact',
    source: 'contactSourceForContactAdd',
    category: 'contactCategoryForContactAdd',
    person: 'responsibleUserForContactAdd',
    tags: 'tags_contact_add',
    group: 'groupIdForContactAdd',
    continues: 'data-continue',
  },
  fields: [
    {
      path: 'company',
      label: 'contact.sirketad',
      isPageOnly: true,
      // Without the right to show companies there is no company to pick.
      right: () => can('companies', 'show'),
      start: null,
      typed: { means: (company: PickedRecord | null) => company?.id ?? null },
      // A contact has one company, so a newly added one replaces the earlier pick; the company
      // form fits a new contact into its rows instead.
      withLinked: (_, company) => company,
      input: (field, addCompany) => (
        <RecordPicker kind="company" label={t('contact.sirketad')} onAddNew={addCompany} {...field} />
      ),
    },
    post,
    birthday,
    gender,
  ],
}
