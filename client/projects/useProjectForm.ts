/*
 * Keeps the form for a new project and turns what is typed into the arguments of `addProject`.
 * `means` makes values of the typed texts, `args` makes of them what is sent, and `onSaved` either
 * empties the form for the next project or goes to the card of the new one. Two refs carry what is
 * not among the typed values: the tags still to be added, and whether the project is added as
 * completed.
 */
import { PlanningPipelines } from 'client/platform/collections'
import { call, useSubscription } from 'client/platform/connection'
import { login } from 'client/platform/login'
import { go } from 'client/platform/route'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { useCustomFields } from 'client/record/customFields'
import type { PickedRecord } from 'client/record/fields/RecordPicker'
import { ownCurrency } from 'client/record/names'
import { newPayment, newPaymentOf, newRequestOf, PaymentForm, wrongPayment } from 'client/record/payment/paymentForm'
import { pipelineOfStage } from 'client/record/pipelines'
import { addTags, tagIdsOf } from 'client/record/tags'
import { dayOf } from 'client/ui/dateText'
import { readAmount } from 'model/platform/prices'
import { clean } from 'model/platform/schema'
import { NewProject } from 'model/projects/newProject'
import { type CustomFieldForm, newCustomFieldForm, valuesForAdd } from 'model/record/customFieldValues'
import type { TagRecord } from 'model/record/dictionaries'
import { recordKinds } from 'model/record/recordKinds'
import { useRef } from 'react'

/**
 * The fields of the payment stand in the same form, so both shapes are checked as one. What is
 * sent goes by `NewProject` alone.
 */
const NewProjectForm = NewProject.extend(PaymentForm.shape)

/**
 * A function, so that each form gets arrays and objects of its own and the person who is logged in
 * at that moment. It serves for the start and again after each save that leaves the form open.
 */
const emptyForm = () => ({
  ...newPayment(),
  projectname: '',
  line: '',
  budget: '',
  currency: '',
  contacts: null as PickedRecord | null,
  company: null as PickedRecord | null,
  voen: '',
  groupId: 'none',
  tags: [] as string[],
  responsibleUser: login.userId ?? '',
  createdAt: '',
  customFields: {} as CustomFieldForm,
})

/** The form for a new project. `firstStage` counts until somebody chooses another one. */
export function useProjectForm(firstStage: string) {
  const tags = useSubscription('tags')
  const { ready, definitions } = useCustomFields('project')
  // Filled by `means` and read in `onSaved`. As a ref it can be set without drawing the form
  // again.
  const newTags = useRef<TagRecord[]>([])
  const isCompleted = useRef(false)
  // The definitions may come after the form has opened, so the presets are laid under the typed
  // values at each use and not stored. With presets of a: 1, b: 2 and a typed b: 5, the result is
  // a: 1, b: 5.
  const withPreset = (typed: CustomFieldForm) => ({ ...newCustomFieldForm(definitions), ...typed })

  const { form, submit, ...open } = useRecordForm({
    start: emptyForm(),
    schema: NewProjectForm,
    // The typed values are spread first, so that the lines below can replace them. An empty stage
    // becomes `firstStage` and an empty currency the own one, which the payment gets as well. An
    // empty budget, or one of spaces, counts as 0; any other text has to pass `readAmount`.
    means(typed) {
      const chosen = tagIdsOf(typed.tags)
      newTags.current = chosen.newTags
      const currency = typed.currency || ownCurrency()
      return {
        ...typed,
        ...newPaymentOf(typed, currency),
        line: typed.line || firstStage,
        currency,
        budget: typed.budget.trim() ? readAmount(typed.budget) : 0,
        contacts: typed.contacts?.id,
        company: typed.company?.id,
        tagIds: chosen.tagIds,
        createdAt: dayOf(typed.createdAt) ?? undefined,
        customFields: valuesForAdd(definitions, withPreset(typed.customFields)),
        status: isCompleted.current || null,
      }
    },
    wrong: {
      projectname: () => t('project.ad_bos_ola_bilmez'),
      line: () => t('chooseStage'),
      budget: () => t('validationErrors.invalidAmount'),
      createdAt: () => t('validationErrors.invalidDate', { name: t('formsCreatedDate') }),
      ...wrongPayment,
    },
    method: 'addProject',
    nameField: 'projectname',
    // The request for payment needs the id and the currency of the project, so it is made here and
    // not in `means`. It reads the fields as they were typed.
    args(project) {
      const paymentLink = newRequestOf(project._id, form.getValues(), project.currency)
      return [clean(NewProject, { ...project, paymentLink })]
    },
    done: 'project.added',
    // New tags are added only after the project has been saved, and nothing waits for them.
    async onSaved({ record: { _id, line, status }, staysOpen }) {
      void addTags(newTags.current)
      if (staysOpen) {
        form.setValues(emptyForm())
        form.resetDirty()
        open.element.current?.querySelector('input')?.focus()
        return
      }
      // In some pipelines a completed project goes on with what it has earned.
      const asksForIncome = status && PlanningPipelines.get(pipelineOfStage('project', line)?._id ?? '')?.income
      // The project is saved by now, so a call that fails counts as 0 and only leaves out the
      // question about income. Just an answer of exactly 1 puts `?income` behind the address of
      // the card.
      const isOwed = asksForIncome && (await call('checkPaymentStatus', _id).catch(() => 0)) === 1
      void go(`${recordKinds.project.path}${_id}${isOwed ? '?income' : ''}`)
    },
  })

  // The stage and the currency fall back here just as in `means`, so the fields show what will be
  // saved. These lines stand after `...open` to replace what it has under the same names.
  return {
    ...open,
    ready: ready && tags.ready,
    definitions,
    customFields: withPreset(open.typed.customFields),
    line: open.typed.line || firstStage,
    currency: open.typed.currency || ownCurrency(),
    set: form.setFieldValue,
    // The ref has to be set before `submit`, as `means` reads it for the status. Every call sets
    // it anew, so a failed try with `complete` does not make the next `open` a completed one. Only
    // `continue` keeps the form open.
    add(how: 'open' | 'continue' | 'complete') {
      isCompleted.current = how === 'complete'
      return submit(how === 'continue')
    },
  }
}
