/*
 * Describes fields that several kinds of record share: how each is labelled, shown and edited.
 * Most are functions, so that a caller can choose the element id or the dictionary, and `input`
 * passes on the props it receives to the control.
 */
import { isRoot } from 'client/platform/account'
import { t } from 'client/platform/texts'
import type { Field } from 'client/record/fields/field'
import { DictionarySelect, PersonSelect } from 'client/record/fields/selects'
import { categoryName, personName, sourceName } from 'client/record/names'
import { DateField } from 'client/ui/DateField'
import { dateText, dayOf } from 'client/ui/dateText'
import { displaySimpleDate } from 'model/platform/dates'
import { PersonLine } from './FollowersPanel'

export const personField = (id = 'responsibleUser'): Field => ({
  path: 'responsibleUser',
  label: 'contact.cavabdeh',
  // This `id` is the person's and hides the outer one, which is the id of the input. Without a
  // name the result is falsy and no line is drawn.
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

/** Only root dates a deal or a project back. */
export const createdFields = (): Field[] => (isRoot() ? [createdField] : [])

/**
 * The input works with text while the record holds a date, so `typed` converts both ways. Text
 * that `dayOf` answers with null becomes undefined.
 */
const createdField: Field = {
  path: 'createdAt',
  label: 'formsCreatedDate',
  view: (day: Date) => displaySimpleDate(day),
  input: field => (
    <div id="createdAtDateInputEditDiv">
      <DateField id="createdAtDateInputEdit" label={t('formsCreatedDate')} required {...field} />
    </div>
  ),
  typed: { of: dateText, means: (text: string) => dayOf(text) ?? undefined },
}
