import { useSubscription } from 'client/platform/connection'
import { route } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { useCustomFields } from 'client/record/customFields'
import { meaningOf } from 'client/record/fields/field'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { collectEntries } from 'client/record/fields/valueRows'
import { tagIdsOf } from 'client/record/tags'
import type { NewContactRecord } from 'model/contacts/contacts'
import { type CustomFieldForm, newCustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import { nameOf, recordKinds } from 'model/record/recordKinds'
import { useEffect } from 'react'
import { type AddForm, emptyFields, type SharedFields } from './addForm'
import { useRecordForm } from './useRecordForm'

/** What the form that a record was missing in takes from it. */
export interface AddedRecord extends PickedRecord {
  contactSource?: string
  voen?: string
}

interface AddOptions {
  /** Goes into the record besides what is typed. */
  also?: object
  /** The number that a link brought along is that of somebody who was added before. */
  isCallerAdded?: boolean
  /** `staysOpen`: the form is empty again, for the next record. */
  onAdded(added: AddedRecord, staysOpen: boolean): void
}

const wrongChoices: AddForm['wrong'] = {
  contactSource: () => t('contact.menbeyi_sec'),
  contactCategory: () => t('contact.kateqoria_sec'),
}

/** The form for somebody who buys: a contact or a company. */
export function useAddForm(spec: AddForm, { also, isCallerAdded, onAdded }: AddOptions) {
  const { nameField } = recordKinds[spec.kind]
  const number = numberInAddress()
  const tags = useSubscription('tags')
  const { ready, definitions } = useCustomFields(spec.kind)
  const withPreset = (typed: CustomFieldForm) => ({ ...newCustomFieldForm(definitions), ...typed })

  const { form, submit, ...open } = useRecordForm({
    start: {
      ...emptyFields(spec.keepsNumber ? number : undefined),
      ...Object.fromEntries(spec.fields.map(({ path, start = '' }) => [path, start])),
      [nameField]: '',
    } as SharedFields,
    schema: spec.schema,
    wrong: { ...wrongChoices, ...spec.wrong },
    method: spec.method as 'addContact',
    nameField,
    args: record => [record as NewContactRecord],
    done: spec.texts.added,
    means(typed) {
      return {
        ...typed,
        phones: collectEntries('phones', typed.phones),
        emails: collectEntries('emails', typed.emails),
        social: collectEntries('social', typed.social),
        tagIds: tagIdsOf(typed.tags),
        customFields: valuesForAdd(definitions, withPreset(typed.customFields)),
        ...Object.fromEntries(spec.fields.map(field => [field.path, meaningOf(field, typed[field.path as 'tags'])])),
        ...also,
      }
    },
    onSaved({ record, staysOpen }) {
      const { _id, contactSource, voen }: { _id: string; contactSource?: string; voen?: string } = record
      onAdded({ id: _id, name: nameOf(spec.kind, record), contactSource, voen }, staysOpen)
    },
  })

  useEffect(() => {
    const [main, ...others] = form.getValues().phones
    if (!main || !number || isCallerAdded) return
    const isTyped = form.isDirty()
    form.setValues({ phones: [{ ...main, text: number }, ...others] })
    if (!isTyped) form.resetDirty()
  }, [number])

  return {
    ...open,
    spec,
    customFields: withPreset(open.typed.customFields),
    definitions,
    /** Before, the record would lack the company's own fields, and known tags would be made twice. */
    ready: ready && tags.ready,
    add: submit,
    link(added: PickedRecord) {
      const typed: Record<string, unknown> = { ...form.getValues() }
      const linked = spec.fields.flatMap(({ path, withLinked }) =>
        withLinked ? [[path, withLinked(typed[path] as never, added)]] : [],
      )
      form.setValues(Object.fromEntries(linked))
    },
  }
}
export type OpenAddForm = ReturnType<typeof useAddForm>

/** Links bring a caller's number along. A "+" that nobody encoded arrives as a blank. */
const numberInAddress = () => route.query.get('phone')?.replace(/^ /, '+')
