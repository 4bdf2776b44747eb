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

const voen = typed('voen', '_voen', 'voenField')

const visibility = [
  chosen('responsibleUser', 'contact.cavabdeh', 'responsibleUserField'),
  chosen('tagIds', 'profile.tags', 'tagsField'),
  chosen('groupId', 'contact.groupId', 'groupIdField'),
]

const ofPeopleAndCompanies = [
  typed('phones.number', 'contact.phones', 'phonesField'),
  typed('emails.value', 'contact.email', 'emailsField'),
  typed('social.link', 'contact.sosial_sebeke_profileri', 'socialField'),
  chosen('contactSource', 'contact.menbeyi', 'contactSourceField'),
  chosen('contactCategory', 'contact.contactCategory', 'contactCategoryField'),
  ...visibility,
]

const ofDealsAndProjects = [
  chosen('pipe', '_pipe', 'pipeField'),
  chosen('line', '_line', 'lineField'),
  chosen('status', '_status', 'leadStatusField'),
  chosen('fail_reason', '_fail_reason', 'failReasonField'),
  voen,
  chosen('endDate', 'lead.gozlenilen_tarix', 'endDateField'),
  typed('budget', 'lead.budce', 'budgetField'),
  chosen('currency', 'statistics.currency', 'currencyField'),
  ...visibility,
]

/** What the filter editor offers for each kind of record, before the company's own fields. */
export const FieldsForFiltersTemplate = {
  contact: [
    typed('contactname', 'contact.elaqenin_adi_soyadi', 'contactNameField'),
    typed('post', 'contact.vezife', 'postField'),
    chosen('birthdayString', 'birthdayStringDay', 'birthdayStringField'),
    chosen('birthday', 'birthdayYear', 'birthdayYearField'),
    chosen('gender', 'contact.cinsi', 'genderField'),
    ...ofPeopleAndCompanies,
  ],
  company: [typed('companyname', 'company.sirketin_adi', 'companyNameField'), voen, ...ofPeopleAndCompanies],
  lead: [typed('leadname', 'contact.sozlesmeninadi', 'leadNameField'), ...ofDealsAndProjects],
  project: [typed('projectname', 'projectname', 'projectNameField'), ...ofDealsAndProjects],
} satisfies Record<string, FilterField[]>
export type FilterType = keyof typeof FieldsForFiltersTemplate
