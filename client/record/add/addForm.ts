import { login } from 'client/platform/login'
import type { TextKey } from 'client/platform/texts'
import type { Field } from 'client/record/fields/field'
import { type ValueRow, valueRows } from 'client/record/fields/valueRows'
import type { NewCompanyRecord } from 'model/companies/companies'
import type { NewContactRecord } from 'model/contacts/contacts'
import type { CustomFieldForm } from 'model/record/customFieldValues'
import type { CustomerKind } from 'model/record/recordKinds'

/** All that the form for one kind of record has of its own. */
export interface AddForm {
  kind: CustomerKind
  method: 'addContact' | 'addCompanies'
  schema: typeof NewContactRecord | typeof NewCompanyRecord
  texts: Record<'title' | 'name' | 'added', TextKey>
  /** Said under its own fields when they are wrong. */
  wrong: Record<string, () => string>
  /** Styles, tests and outside scripts know the elements by these. */
  ids: Record<
    'form' | 'name' | 'nameAttribute' | 'web' | 'source' | 'category' | 'person' | 'tags' | 'group' | 'continues',
    string
  >
  fields: Field[]
  /** A caller's number stands there again for the next record. */
  keepsNumber?: boolean
}

/** What the forms of all kinds hold, as it is typed. */
export interface SharedFields {
  phones: ValueRow[]
  emails: ValueRow[]
  social: ValueRow[]
  web_site: string
  contactSource: string
  contactCategory: string
  responsibleUser: string
  groupId: string
  tags: string[]
  customFields: CustomFieldForm
}

export const emptyFields = (number?: string): SharedFields => ({
  phones: valueRows('phones', number ? [{ type: 'work', number }] : []),
  emails: valueRows('emails'),
  social: valueRows('social'),
  web_site: '',
  contactSource: 'none',
  contactCategory: '',
  responsibleUser: login.userId ?? '',
  groupId: 'none',
  tags: [],
  customFields: {},
})
