import { TextInput } from '@mantine/core'
import { can } from 'client/platform/rights'
import { t } from 'client/platform/texts'
import type { AddForm } from 'client/record/add/addForm'
import { type PickedRecord, RecordPicker } from 'client/record/fields/RecordPicker'
import { DateField } from 'client/ui/DateField'
import { dayOf } from 'client/ui/dateText'
import { NewContactRecord } from 'model/contacts/contacts'
import { GenderSelect } from './GenderSelect'

interface ContactFields {
  contactname: string
  company: PickedRecord | null
  post: string
  birthday: string
  gender: 'none' | 'male' | 'female'
}

/** The form for a new contact. */
export const contactForm: AddForm<ContactFields> = {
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
  start: { contactname: '', company: null, post: '', birthday: '', gender: 'none' },
  fields: [
    {
      name: 'company',
      isPageOnly: true,
      right: () => can('companies', 'show'),
      input: (field, addCompany) => (
        <RecordPicker kind="company" label={t('contact.sirketad')} onAddNew={addCompany} {...field} />
      ),
    },
    {
      name: 'post',
      input: field => <TextInput id="post_contact" label={t('contact.vezife')} autoComplete="off" {...field} />,
    },
    {
      name: 'birthday',
      input: field => <DateField name="birthday" label={t('contact.tevelud')} isLongAgo {...field} />,
    },
    {
      name: 'gender',
      input: field => <GenderSelect {...field} />,
    },
  ],
  meaning: ({ company, birthday }) => ({ company: company?.id ?? null, birthday: dayOf(birthday) }),
  link: (_, company) => ({ company }),
}
