/** A field that a condition of a saved filter can test. */
export interface FilterField {
  /** The record's key, or one inside a list of its entries. */
  key: string
  /** The text key of its label. */
  lngKey: string
  /** Which input asks for the value. */
  templateName: string
  /** The value is typed and may be any part of the field, in place of one that was chosen. */
  typed?: boolean
}

const chosen = (key: string, lngKey: string, templateName: string): FilterField => ({ key, lngKey, templateName })
const typed = (key: string, lngKey: string, templateName: string): FilterField => ({
  ...chosen(key, lngKey, templateName),
  typed: true,
})

const voen = typed('voen', 'sms.company_voen', 'voenField')

const visibility = [
  chosen('responsibleUser', 'contact.responsibleUser', 'responsibleUserField'),
  chosen('tagIds', 'menu.tag', 'tagsField'),
  chosen('groupId', 'contact.groupId', 'groupIdField'),
]

const ofPeopleAndCompanies = [
  typed('phones.number', 'contact.phones', 'phonesField'),
  typed('emails.value', 'contact.emails', 'emailsField'),
  typed('social.link', 'contact.social', 'socialField'),
  chosen('contactSource', 'contact.contactSource', 'contactSourceField'),
  chosen('contactCategory', 'contact.contactCategory', 'contactCategoryField'),
  ...visibility,
]

const ofDealsAndProjects = [
  chosen('pipe', 'lead.qif', 'pipeField'),
  chosen('line', 'lead.merhele', 'lineField'),
  chosen('status', 'lead.status', 'leadStatusField'),
  chosen('fail_reason', 'lead.ugursuzluq_sebebi', 'failReasonField'),
  voen,
  chosen('endDate', 'lead.gozlenilen_tarix', 'endDateField'),
  typed('budget', 'lead.budce', 'budgetField'),
  chosen('currency', 'product.currency', 'currencyField'),
  ...visibility,
]

/** What the filter editor offers for each kind of record, before the company's own fields. */
export const FieldsForFiltersTemplate = {
  contact: [
    typed('contactname', 'contact.elaqenin_adi_soyadi', 'contactNameField'),
    typed('post', 'contact.post', 'postField'),
    chosen('birthdayString', 'birthdayStringDay', 'birthdayStringField'),
    chosen('birthday', 'birthdayYear', 'birthdayYearField'),
    chosen('gender', 'contact.gender', 'genderField'),
    ...ofPeopleAndCompanies,
  ],
  company: [typed('companyname', 'lead.sirket_ad', 'companyNameField'), voen, ...ofPeopleAndCompanies],
  lead: [typed('leadname', 'lead.sozlesme_ad', 'leadNameField'), ...ofDealsAndProjects],
  project: [typed('projectname', 'projectname', 'projectNameField'), ...ofDealsAndProjects],
} satisfies Record<string, FilterField[]>
export type FilterType = keyof typeof FieldsForFiltersTemplate
