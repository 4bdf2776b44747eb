import { login } from 'client/platform/login'
import type { TextKey } from 'client/platform/texts'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { rowsOf, type ValueRow } from 'client/record/fields/valueRows'
import type { Answer } from 'model/accounts/rights'
import type { NewCompanyRecord } from 'model/companies/companies'
import type { NewContactRecord } from 'model/contacts/contacts'
import type { CustomFieldForm } from 'model/record/customFieldValues'
import type { CustomerKind } from 'model/record/recordKinds'
import type { ReactNode } from 'react'

/** All that the form for one kind of record has of its own; `Own` is what its fields hold. */
export interface AddForm<Own extends object = object> {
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
  /** What stands in its own fields at first. */
  start: Own
  fields: OwnField[]
  /** What those fields mean to the record, where it is not the text itself. */
  meaning(typed: Own): object
  /** Takes over a record of the other kind, which "+" has added. */
  link(typed: Own, added: PickedRecord): Partial<Own>
  /** A caller's number stands there again for the next record. */
  keepsNumber?: boolean
}

interface OwnField {
  name: string
  isWide?: boolean
  /** Not in a dialog over another form. */
  isPageOnly?: boolean
  /** Who has it, where not everybody does. */
  right?(): Answer
  /** `addLinked` opens the form for a record of the other kind, which may have a name already. */
  input(field: FieldProps, addLinked: ((name: string) => void) | undefined): ReactNode
}

/** What ties an input to its place in the form. Each field knows what it holds. */
export interface FieldProps {
  // biome-ignore lint/suspicious/noExplicitAny: the form library passes every kind of value through here
  value: any
  // biome-ignore lint/suspicious/noExplicitAny: the same
  onChange: any
  error?: ReactNode
  classNames: { input: string }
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
  phones: rowsOf('phones', number ? [{ type: 'work', number }] : []),
  emails: rowsOf('emails'),
  social: rowsOf('social'),
  web_site: '',
  contactSource: 'none',
  contactCategory: '',
  responsibleUser: login.userId ?? '',
  groupId: 'none',
  tags: [],
  customFields: {},
})
