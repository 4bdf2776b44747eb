import type { Field } from 'client/record/fields/field'
import { DictionarySelect, PersonSelect } from 'client/record/fields/selects'
import { categoryName, personName, sourceName } from 'client/record/names'
import { PersonLine } from './FollowersPanel'

export const personField = (id = 'responsibleUser'): Field => ({
  path: 'responsibleUser',
  label: 'contact.cavabdeh',
  view: (id: string) => personName(id) && <PersonLine id={id} />,
  input: field => <PersonSelect id={id} {...field} />,
})

export const categoryField = (of: 'contactCategory' | 'companyCategory'): Field => ({
  path: 'contactCategory',
  label: 'contact.kateqoria',
  view: categoryName,
  input: field => <DictionarySelect of={of} id="category_contact" {...field} />,
})

export const sourceField = (id: string): Field => ({
  path: 'contactSource',
  label: 'contact.menbeyi',
  view: sourceName,
  input: field => <DictionarySelect of="source" id={id} {...field} />,
})
