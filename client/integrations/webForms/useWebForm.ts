/*
 * Holds the state of the web form editor and translates between what is typed and what is stored.
 * A record, or defaults when there is none, becomes the starting texts; useRecordForm keeps the
 * typing; and on saving, the means step turns the texts back into amounts, days, tag ids and a
 * payment request. Adding sends the whole cleaned record, while editing sends only the settings
 * that were touched.
 */
import { login } from 'client/platform/login'
import { readAmount, typedAmount } from 'client/platform/numbers'
import { go } from 'client/platform/route'
import { language, t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { ownCurrency } from 'client/record/names'
import { openPipelines, pipelineName, stageOf } from 'client/record/pipelines'
import { tagIdsOf, tagNames } from 'client/record/tags'
import {
  newPaymentOf,
  newRequestOf,
  PaymentForm,
  paymentFields,
  typedPayment,
  wrongPayment,
} from 'client/staged/payment/paymentForm'
import { dateText, dayOf } from 'client/ui/dateText'
import { wrongAmount } from 'client/ui/useTypedAmounts'
import { WebFormSettings } from 'model/integrations/webFormMethods'
import type { WebFormField, WebFormRecord } from 'model/integrations/webForms'
import { newId } from 'model/platform/ids'
import { ChosenId, clean } from 'model/platform/schema'
import { useState } from 'react'
import { firstStages } from './stages'

/** Where a field of the form stands under other names while it is typed. */
const typedAs: Record<string, readonly string[]> = {
  tagIds: ['tags'],
  paymentLink: ['paysOnline', 'currency', ...paymentFields],
}

/** What the editor of a web form holds and does. */
export function useWebForm(form?: WebFormRecord) {
  // The function form of useState makes the question once, so its id stays the same over later
  // renders. It is used only when there is no record with fields of its own.
  const [nameQuestion] = useState<WebFormField>(() => ({
    _id: newId(),
    required: true,
    type: 'contact',
    content: 'name',
    value: '',
  }))
  const [firstPipeline] = openPipelines('deal')
  // Where its own place is gone, answers come to the first one.
  const pipe = (pipelineName('deal', form?.pipe) && form?.pipe) || firstPipeline?._id || ''
  // Needs the pipeline from the step above, since the fallback is the first stage of that
  // pipeline. If there is none either, it is an empty string.
  const line = (stageOf('deal', form?.line) && form?.line) || firstStages(pipe)[0]?.value || ''
  // A budget of 0 is treated like a missing one here, and a blank budget is turned back into 0 on
  // saving. The person responsible is the one logged in only for a new form; an existing form
  // without one stays without.
  const start = {
    name: form?.name ?? '',
    language: form?.language ?? language.current,
    inMessage: form?.inMessage ?? '',
    sMessage: form?.sMessage ?? '',
    fields: form?.fields ?? [nameQuestion],
    pipe,
    line,
    prefix: form?.prefix ?? '',
    lead_budget: typedAmount(form?.lead_budget || undefined),
    currency: form?.currency ?? ownCurrency(),
    lead_date: dateText(form?.lead_date),
    source: form?.source ?? 'none',
    respon: form ? (form.respon ?? '') : (login.userId ?? ''),
    notifyUser: form?.notifyUser ?? '',
    groupId: form?.groupId ?? 'none',
    contactCategory: form?.contactCategory ?? '',
    companyCategory: form?.companyCategory ?? '',
    tags: tagNames(form?.tagIds),
    ...typedPayment(form?.paymentLink),
    paysOnline: !!form?.paymentLink,
  }

  const open = useRecordForm({
    start,
    onFollow: form && (() => {}),
    schema: WebFormSettings.extend({ ...PaymentForm.shape, line: ChosenId }),
    // Later entries override the typed ones of the same name, so the converted values must stay
    // below the first spread.
    means: typed => ({
      ...typed,
      ...(form && { _id: form._id }),
      ...newPaymentOf(typed, typed.currency),
      paymentLink: newRequestOf(typed, typed.currency),
      lead_budget: typed.lead_budget.trim() ? readAmount(typed.lead_budget) : 0,
      lead_date: dayOf(typed.lead_date),
      tagIds: tagIdsOf(typed.tags),
    }),
    labels: { name: 'webForm.name' },
    wrong: {
      fields: () => t('webForm.questionEmpty'),
      line: () => t('chooseStage'),
      lead_budget: wrongAmount,
      lead_date: () => t('validationErrors.invalidDate', { name: t('webForm.endDate') }),
      ...wrongPayment,
    },
    nameField: 'name',
    add: {
      method: 'add.webForm',
      args: record => [clean(WebFormSettings, record)],
      done: 'settings.elave_edildi',
    },
    edit: form && {
      method: 'edit.webForm',
      // Works out which settings to send by asking, for each one, whether any typed field behind
      // it was touched. Touching the currency, for example, also marks paymentLink, because the
      // payment request is built with that currency.
      args(record, isTouched, { fields, tags }) {
        const settings = clean(WebFormSettings, record)
        const names = Object.keys(WebFormSettings.shape) as (keyof WebFormSettings)[]
        const touched = names.filter(name =>
          (typedAs[name] ?? [name]).some(field => isTouched(field as keyof typeof start)),
        )
        // A touched setting without a value stays in the object as a key with undefined, so it
        // still differs from one that was not touched.
        const changes = Object.fromEntries(touched.map(name => [name, settings[name]]))
        return [changes, form._id, { fields, tagIds: tagIdsOf(tags) }]
      },
      done: 'settings.redakte_edildi',
    },
    onSaved: () => go('/webforms'),
  })
  return { ...open, set: open.form.setFieldValue }
}
export type OpenWebForm = ReturnType<typeof useWebForm>
