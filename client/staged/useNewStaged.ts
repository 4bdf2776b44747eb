import { currentUser } from 'client/platform/account'
import { useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { readAmount } from 'client/platform/numbers'
import { t } from 'client/platform/texts'
import { type RecordForm, type RecordRequest, useRecordForm } from 'client/record/add/useRecordForm'
import type { DealCustomers } from 'client/record/card/cardSpec'
import { useCustomFields } from 'client/record/customFields'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { ownCurrency } from 'client/record/names'
import { openStages, pipelineOfStage, usePipelines } from 'client/record/pipelines'
import { tagIdsOf } from 'client/record/tags'
import { dayOf } from 'client/ui/dateText'
import { wrongAmount } from 'client/ui/useTypedAmounts'
import type { Methods } from 'model/api'
import { type CustomFieldForm, newCustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import { recordKinds, type StagedKind } from 'model/record/recordKinds'
import { useRef } from 'react'
import type { z } from 'zod'
import { newPayment, newPaymentOf, newRequestOf, wrongPayment } from './payment/paymentForm'

const emptyFields = ({ contact, company, voen = '' }: DealCustomers = {}) => ({
  ...newPayment(),
  /** An empty one stands for the first. */
  line: '',
  budget: '',
  /** An empty one stands for that of the company, which may arrive after the form has opened. */
  currency: '',
  contacts: (contact ?? null) as PickedRecord | null,
  company: (company ?? null) as PickedRecord | null,
  voen,
  groupId: 'none',
  tags: [] as string[],
  responsibleUser: login.userId ?? '',
  createdAt: '',
  customFields: {} as CustomFieldForm,
})
type StagedFields = ReturnType<typeof emptyFields>

interface NewStaged<Own extends object, Schema extends z.ZodObject, Name extends keyof Methods>
  extends Pick<RecordForm<StagedFields & Own, Schema, Name>, 'schema' | 'wrong'>,
    RecordRequest<StagedFields & Own, Schema, Name> {
  kind: StagedKind
  /** What stands at first in the fields that only this kind has. */
  own(): Own
  /** What they mean to the record, where it is not the text itself. */
  means?(typed: StagedFields & Own): object
  customers?: DealCustomers
  /** It is there, and nothing more is typed. */
  onAdded(record: z.output<Schema>): void
}

/** What the forms for a new deal and a new project hold and do. */
export function useNewStaged<Own extends object, Schema extends z.ZodObject, Name extends keyof Methods>({
  kind,
  own,
  means = () => ({}),
  wrong,
  customers,
  onAdded,
  ...spec
}: NewStaged<Own, Schema, Name>) {
  const tags = useSubscription('tags')
  const pipelines = usePipelines(kind)
  const { ready, definitions } = useCustomFields(kind)
  const isClosed = useRef(false)
  const first = useRef('')
  first.current = firstStage(kind, first.current)

  /** What counts where nobody has chosen anything else. */
  const withDefaults = (typed: StagedFields & Own) => ({
    ...typed,
    line: typed.line || first.current,
    currency: typed.currency || ownCurrency(),
    customFields: { ...newCustomFieldForm(definitions), ...typed.customFields },
  })

  const { form, submit, ...open } = useRecordForm({
    ...spec,
    start: { ...emptyFields(customers), ...own() },
    means(values) {
      const typed = withDefaults(values)
      return {
        ...typed,
        ...newPaymentOf(typed, typed.currency),
        paymentLink: newRequestOf(typed, typed.currency),
        budget: typed.budget.trim() ? readAmount(typed.budget) : 0,
        contacts: typed.contacts?.id,
        company: typed.company?.id,
        tagIds: tagIdsOf(typed.tags),
        createdAt: dayOf(typed.createdAt) ?? undefined,
        customFields: valuesForAdd(definitions, typed.customFields),
        status: isClosed.current || null,
        ...means(typed),
      }
    },
    wrong: {
      line: () => t('chooseStage'),
      budget: wrongAmount,
      createdAt: () => t('validationErrors.invalidDate', { name: t('formsCreatedDate') }),
      ...wrongPayment,
      ...wrong,
    },
    nameField: recordKinds[kind].nameField,
    onSaved({ record, staysOpen }) {
      if (!staysOpen) return onAdded(record)
      // The next one is somebody else's.
      form.setValues({ ...emptyFields(), ...own() })
      form.resetDirty()
      open.focusFirst()
    },
  })

  return {
    ...open,
    typed: withDefaults(open.typed),
    /** Before, the record would lack the company's own fields, and known tags would be made twice. */
    ready: ready && tags.ready && pipelines.ready,
    definitions,
    set: form.setFieldValue,
    add(how: 'open' | 'continue' | 'close') {
      isClosed.current = how === 'close'
      return submit(how === 'continue')
    },
  }
}

/**
 * The first one of the pipeline whose board the person looks at. The one that stands there `already` stays: he may look at
 * another board in another tab.
 */
function firstStage(kind: StagedKind, already: string): string {
  const stages = openStages(kind)
  if (stages.some(({ value }) => value === already)) return already
  const shown = currentUser()?.settings[recordKinds[kind].settings]?.selectedPipeId
  return (stages.find(({ value }) => pipelineOfStage(kind, value)?._id === shown) ?? stages[0])?.value ?? ''
}
