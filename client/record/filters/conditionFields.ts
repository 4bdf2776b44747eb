import { useSubscription } from 'client/platform/connection'
import { currentRights } from 'client/platform/rights'
import { type TextKey, t, textOf } from 'client/platform/texts'
import { customFieldsOf, useCustomFields } from 'client/record/customFields'
import { currencies, dictionaries, groups, people } from 'client/record/fields/choices'
import { pipelineChoices, stageChoices, usePipelines } from 'client/record/pipelines'
import type { Choice } from 'client/ui/SelectField'
import { isHidden } from 'model/accounts/rights'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { optionsOf } from 'model/record/customFieldValues'
import type { FilterField } from 'model/record/filterField'
import { FieldsForFiltersTemplate } from 'model/record/filterFields'
import { type FilteredKind, recordKinds } from 'model/record/recordKinds'

/** How the value of a condition is given. */
export type ValueInput =
  | { as: 'text'; rows?: number }
  | { as: 'day' | 'dayOfYear' | 'year' | 'tags' }
  /** One of them: the first, unless there is a prompt in its place. `missing` names a stored one that is gone. */
  | { as: 'choice'; choices: Choice[]; prompt?: Choice; missing?: string }
  | { as: 'options' | 'ticks' | 'several'; choices: Choice[] }

/** What a condition can test. */
export interface ConditionField {
  key: string
  label: string
  value: ValueInput
  /** Fields of the company's own alone have it. */
  customFieldType?: string
}

const choice = (choices: Choice[], prompt?: TextKey): ValueInput => ({
  as: 'choice',
  choices,
  prompt: prompt && { value: '', label: t(prompt) },
})

const entries = (texts: Record<string, TextKey>): Choice[] =>
  Object.entries(texts).map(([value, label]) => ({ value, label: t(label) }))

/** What is not typed as text, by the name that the fields give its input. */
const inputs: Record<string, (kind: FilteredKind) => ValueInput> = {
  birthdayStringField: () => ({ as: 'dayOfYear' }),
  birthdayYearField: () => ({ as: 'year' }),
  endDateField: () => ({ as: 'day' }),
  tagsField: () => ({ as: 'tags' }),
  genderField: () => choice(entries({ male: 'accounts.male', female: 'accounts.female' })),
  contactSourceField: () => choice(dictionaries.source.choices()),
  contactCategoryField: kind =>
    choice(dictionaries[kind === 'company' ? 'companyCategory' : 'contactCategory'].choices(), 'contact.kateqoria_sec'),
  responsibleUserField: () => ({ as: 'choice', choices: people(), missing: t('deleted_user') }),
  groupIdField: () => choice(groups()),
  pipeField: kind => choice(pipelineChoices(kind as 'deal')),
  lineField: kind => choice(stageChoices(kind as 'deal')),
  leadStatusField: () =>
    choice(
      entries({ null: 'lead.status_aciq', true: 'lead.status_ugurlu', false: 'lead.status_ugursuz' }),
      'lead.status_sec',
    ),
  failReasonField: () => choice(dictionaries.failReason.choices(), 'profile.sebeb_sec'),
  currencyField: () => choice(currencies()),
}

/** Brings all lists that the inputs choose from. */
export function useConditionFields(kind: FilteredKind) {
  useCustomFields(kind)
  useSubscription('thisComaniesResponsibleUsers')
  useSubscription('user_group_settings')
  useSubscription('tags')
  dictionaries.source.useEntries()
  dictionaries.contactCategory.useEntries()
  dictionaries.companyCategory.useEntries()
  dictionaries.failReason.useEntries()
  usePipelines(kind === 'project' ? 'project' : 'deal')
}

/** All that a filter of such records can test: whoever may not see a field cannot ask for it either. */
export function conditionFields(kind: FilteredKind): ConditionField[] {
  const { filterType, module } = recordKinds[kind]
  const standard: FilterField[] = FieldsForFiltersTemplate[filterType]
  return [
    ...standard
      .filter(({ key }) => !isHidden(currentRights(), module, key.split('.')[0]!))
      .map(({ key, lngKey, templateName }) => ({
        key,
        label: textOf(lngKey),
        value: inputs[templateName]?.(kind) ?? { as: 'text' as const },
      })),
    ...customFieldsOf(kind).map(ownField),
  ]
}

function ownField(definition: CustomFieldDefinition): ConditionField {
  const { _id, name, type, multi, rowCount } = definition
  const choices = optionsOf(definition).map(option => ({ value: option._id, label: option.name }))
  const values: Record<CustomFieldDefinition['type'], ValueInput> = {
    input: { as: 'text' },
    textarea: { as: 'text', rows: rowCount },
    checkbox: { as: 'ticks', choices },
    radiobox: { as: 'options', choices },
    // Its own name stands for "nothing chosen", which can be asked for too.
    select: multi ? { as: 'several', choices } : { as: 'choice', choices, prompt: { value: 'none', label: name } },
  }
  return {
    key: _id,
    label: name,
    value: values[type],
    customFieldType: multi && type === 'select' ? 'selectMulti' : type,
  }
}
