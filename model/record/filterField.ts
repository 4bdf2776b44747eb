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

export const chosen = (key: string, lngKey: string, templateName: string): FilterField => ({
  key,
  lngKey,
  templateName,
})
export const typed = (key: string, lngKey: string, templateName: string): FilterField => ({
  ...chosen(key, lngKey, templateName),
  typed: true,
})

export const voen = typed('voen', '_voen', 'voenField')

const visibility = [
  chosen('responsibleUser', 'contact.cavabdeh', 'responsibleUserField'),
  chosen('tagIds', 'profile.tags', 'tagsField'),
  chosen('groupId', 'contact.groupId', 'groupIdField'),
]

export const ofPeopleAndCompanies = [
  typed('phones.number', 'contact.phones', 'phonesField'),
  typed('emails.value', 'contact.email', 'emailsField'),
  typed('social.link', 'contact.sosial_sebeke_profileri', 'socialField'),
  chosen('contactSource', 'contact.menbeyi', 'contactSourceField'),
  chosen('contactCategory', 'contact.contactCategory', 'contactCategoryField'),
  ...visibility,
]

export const ofDealsAndProjects = [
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
