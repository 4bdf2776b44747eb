import { TextInput } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { DictionarySelect, PersonSelect } from 'client/record/fields/selects'
import { categoryName, personName, sourceName } from 'client/record/names'
import { PersonLine } from './FollowersPanel'
import type { InfoField } from './OtherInfoPanel'

export const personField = (id = 'responsibleUser'): InfoField => ({
  name: 'responsibleUser',
  label: 'contact.cavabdeh',
  view: (id: string) => personName(id) && <PersonLine id={id} />,
  input: field => <PersonSelect id={id} {...field} />,
})

export const categoryField = (of: 'contactCategory' | 'companyCategory'): InfoField => ({
  name: 'contactCategory',
  label: 'contact.kateqoria',
  view: categoryName,
  input: field => <DictionarySelect of={of} id="category_contact" {...field} />,
})

export const sourceField = (id: string): InfoField => ({
  name: 'contactSource',
  label: 'contact.menbeyi',
  view: sourceName,
  input: field => <DictionarySelect of="source" id={id} {...field} />,
})

export const textField = (name: string, label: TextKey, id: string): InfoField => ({
  name,
  label,
  view: (text: string) => text,
  input: field => <TextInput id={id} label={t(label)} placeholder={t(label)} autoComplete="off" {...field} />,
})
