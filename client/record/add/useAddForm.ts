import { useForm } from '@mantine/form'
import { showAlert } from 'client/platform/alerts'
import { useSubscription } from 'client/platform/connection'
import { route } from 'client/platform/route'
import { useSave } from 'client/platform/save'
import { t } from 'client/platform/texts'
import { useCustomFields } from 'client/record/customFields'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { collectEntries } from 'client/record/fields/valueRows'
import { addTags, tagIdsOf } from 'client/record/tags'
import { finishTyping } from 'client/ui/typing'
import type { NewContactRecord } from 'model/contacts/contacts'
import { newId } from 'model/platform/ids'
import { clean, validate } from 'model/platform/schema'
import { type CustomFieldForm, newCustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import { nameOf } from 'model/record/recordKinds'
import { useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { type AddForm, emptyFields, type SharedFields } from './addForm'

interface AddOptions {
  /** Goes into the record besides what is typed. */
  also?: object
  /** `staysOpen`: the form is empty again, for the next record. */
  onAdded(added: PickedRecord, staysOpen: boolean): void
}

const wrongChoices: AddForm['wrong'] = {
  contactSource: () => t('contact.menbeyi_sec'),
  contactCategory: () => t('contact.kateqoria_sec'),
}

/** What one form holds and does. It lives where this is called: a dialog keeps what was typed while it is closed. */
export function useAddForm(spec: AddForm, { also, onAdded }: AddOptions) {
  const number = numberInAddress()
  const form = useForm<SharedFields>({ initialValues: { ...emptyFields(number), ...spec.start } })
  useEffect(() => {
    const [main, ...others] = form.getValues().phones
    if (!main || !number) return
    const isTyped = form.isDirty()
    form.setValues({ phones: [{ ...main, text: number }, ...others] })
    if (!isTyped) form.resetDirty()
  }, [number])

  const tags = useSubscription('tags')
  const { ready, definitions } = useCustomFields(spec.kind)
  const withPreset = (typed: CustomFieldForm) => ({ ...newCustomFieldForm(definitions), ...typed })

  const element = useRef<HTMLFormElement>(null)
  // Kept until the record is stored: a form that is sent twice stores one.
  const id = useRef(newId())
  const { busy, save } = useSave()

  /** The record that the fields mean, and the tags that it needs and nobody has made yet. */
  function read() {
    const typed = form.getValues()
    const { tagIds, newTags } = tagIdsOf(typed.tags)
    const record = clean(spec.schema, {
      ...typed,
      _id: id.current,
      phones: collectEntries('phones', typed.phones),
      emails: collectEntries('emails', typed.emails),
      social: collectEntries('social', typed.social),
      tagIds,
      customFields: valuesForAdd(definitions, withPreset(typed.customFields)),
      ...spec.meaning(typed),
      ...also,
    })
    return { record, newTags }
  }

  /** Says under each wrong field what is wrong with it. */
  function mark(record: object): boolean {
    const wrong = validate(spec.schema, record).map(({ name }) => name.split('.')[0]!)
    const says = { ...wrongChoices, ...spec.wrong }
    form.setErrors(Object.fromEntries(wrong.map(name => [name, says[name]?.() ?? t('error')])))
    return wrong.length === 0
  }

  function add(staysOpen: boolean) {
    let filledIn: ReturnType<typeof read>
    const prepare = async (): Promise<[NewContactRecord] | undefined> => {
      // A record that was picked and whose name was changed then may be given up now.
      const isTyped = await finishTyping(element.current!)
      filledIn = read()
      const isRight = flushSync(() => mark(filledIn.record))
      if (isTyped && isRight) return [filledIn.record as NewContactRecord]
      element.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
      showAlert('danger', t('accounts.zapolniteli_polya_korrektno'))
    }
    return save(spec.method as 'addContact', prepare, {
      done: spec.texts.added,
      after() {
        const { record, newTags } = filledIn
        void addTags(newTags)
        id.current = newId()
        if (staysOpen) empty()
        form.resetDirty()
        onAdded({ id: record._id, name: nameOf(spec.kind, record) }, staysOpen)
      },
    })
  }

  function empty() {
    form.setValues({ ...emptyFields(spec.keepsNumber ? number : undefined), ...spec.start })
    form.clearErrors()
  }

  return {
    spec,
    element,
    field: form.getInputProps,
    typed: form.values,
    customFields: withPreset(form.values.customFields),
    definitions,
    /** Before, the record would lack the company's own fields, and known tags would be made twice. */
    ready: ready && tags.ready,
    busy,
    /** Something would be lost with the form. */
    isTyped: () => form.isDirty(),
    add,
    link: (added: PickedRecord) => form.setValues(spec.link(form.getValues(), added)),
  }
}
export type OpenAddForm = ReturnType<typeof useAddForm>

/** Links bring a caller's number along. A "+" that nobody encoded arrives as a blank. */
const numberInAddress = () => route.query.get('phone')?.replace(/^ /, '+')
