/*
 * Draws a search form from a list of controls, each with the input that its `input` name picks
 * from a table. Values live in the filter state: a control reads its own there, hands it to the
 * drawing function and writes changes back through `filter.change`. The lists that some inputs
 * need, tags and custom fields, are subscribed to once at the top. A new sort of input needs an
 * entry in `Held` and one in the table here.
 */
import { Checkbox, Input, TextInput } from '@mantine/core'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { customFieldsOf, useCustomFields } from 'client/record/customFields'
import { CustomFieldInputs } from 'client/record/fields/CustomFieldInputs'
import { OwnerPicker } from 'client/record/fields/OwnerPicker'
import { PipelineSelect, StageSelect } from 'client/record/fields/PipelineSelects'
import { RecordPicker } from 'client/record/fields/RecordPicker'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { AmountField } from 'client/ui/AmountField'
import { DateRangeField } from 'client/ui/DateRangeField'
import { DurationRangeField } from 'client/ui/DurationRangeField'
import { keyboardFor } from 'client/ui/keyboards'
import { NumberRangeField } from 'client/ui/NumberRangeField'
import { PartOfDateField } from 'client/ui/PartOfDateField'
import { type Choice, SelectField } from 'client/ui/SelectField'
import { computed } from 'mobx'
import { observer } from 'mobx-react-lite'
import { workHours } from 'model/telephony/callbackSettings'
import type { ReactNode } from 'react'
import type { Control, Entry, Held } from './controls'
import styles from './FilterForm.module.css'
import type { FilterState } from './filterState'

interface FilterFormProps {
  filter: FilterState
  /** Hears of each change, with the control that changed. */
  onChange?(control: Control): void
}

/** All that records of one kind can be searched by, as far as the person may see it. */
export const FilterForm = observer(function FilterForm({ filter, onChange }: FilterFormProps) {
  // Asked for whatever the controls are, since hooks may not depend on them.
  useSubscription('tags')
  useCustomFields(filter.kind)
  return filter.controls.map(control => (
    <FilterControl key={control.key} control={control} filter={filter} onChange={onChange} />
  ))
})

interface FilterControlProps extends FilterFormProps {
  control: Control
}

/** Drawn again only when its own value changes: a form has up to thirty of them. */
const FilterControl = observer(function FilterControl({ control, filter, onChange }: FilterControlProps) {
  const { key, input, start } = control
  // Through a computed value, so that a change elsewhere in `values` that leaves this one the same
  // does not draw the control again. A control without a value shows its `start`.
  const value = computed(() => filter.values[key] ?? start).get()
  // The compiler cannot tie the name in `input` to the type of the value, hence the cast. The
  // value kept under a key must therefore have the shape that `Held` gives for that input.
  const draw = inputs[input] as (props: InputProps<unknown>) => ReactNode
  // Called as a function, not used as a component, so what it reads from the filter counts as read
  // by this control. That is how a stage select follows a change of the pipeline.
  return draw({
    control,
    filter,
    value,
    // The filter has the new value before the listener hears of it, so the listener can read it
    // there.
    onChange(changed) {
      filter.change(control, changed)
      onChange?.(control)
    },
  })
})

interface InputProps<Value> {
  control: Control
  filter: FilterState
  value: Value
  onChange(value: Value): void
}

/**
 * The type demands an entry for each name in `Held`, so one left out fails to compile.
 */
const inputs: { [Input in keyof Held]: (props: InputProps<Held[Input]>) => ReactNode } = {
  // `|| undefined` takes the attribute away altogether: React would write a false `data-` value
  // out as the text "false", and the attribute would still be there.
  text: ({ control, filter, value, onChange }) => (
    <TextInput
      {...keyboardFor(control.key)}
      id={control.id}
      name={control.id}
      label={t(control.label)}
      placeholder={t(control.label)}
      autoComplete="off"
      spellCheck={false}
      data-autofocus={filter.isOwnName(control) || undefined}
      value={value}
      onChange={event => onChange(event.currentTarget.value)}
    />
  ),

  amount: ({ control: { id, label }, value, onChange }) => (
    <AmountField id={id} name={id} label={t(label)} value={value} onChange={onChange} />
  ),

  // `from` decides where the choices come from: people, groups, a dictionary of that name, or, if
  // left out, the control's own entries alone. Own entries go along with people and dictionaries,
  // but not with groups.
  choice: ({ control: { id, key, label, prompt, entries = [], from }, value, onChange }) => {
    const common = { id, name: key, label: t(label), prompt: prompt && choiceOf(prompt), value, onChange }
    const own = entries.map(choiceOf)
    if (from === 'people') return <PersonSelect entries={own} {...common} />
    if (from === 'groups') return <GroupSelect {...common} />
    return from ? <DictionarySelect of={from} entries={own} {...common} /> : <SelectField choices={own} {...common} />
  },

  // The cast only satisfies the types; at run time the picker gets the real kind of the filter.
  pipeline: ({ control: { id }, filter: { kind }, value, onChange }) => (
    <PipelineSelect
      id={id}
      kind={kind as 'deal'}
      prompt={{ value: '', label: t('qif_sec') }}
      value={value}
      onChange={onChange}
    />
  ),

  // Takes the pipeline chosen in the same form, from whichever of the two keys holds one. Only
  // undefined or null lets the second key speak, so an empty text under the first is passed on as
  // it is.
  stage: ({ control: { id }, filter: { kind, values }, value, onChange }) => (
    <StageSelect
      id={id}
      kind={kind as 'deal'}
      pipeline={(values.lead_pipeline ?? values.project_pipeline) as string | undefined}
      prompt={{ value: '', label: t('chooseStage') }}
      value={value}
      onChange={onChange}
    />
  ),

  // Without `of` the picker looks for contacts.
  record: ({ control: { id, label, of = 'contact' }, value, onChange }) => (
    <RecordPicker kind={of} id={id} name={id} label={t(label)} value={value} onChange={onChange} />
  ),

  owner: ({ control: { id }, value, onChange }) => (
    <OwnerPicker kinds={['contact', 'company', 'deal']} typeId="taskType" id={id} value={value} onChange={onChange} />
  ),

  tags: ({ control: { id, label, maxLength }, value, onChange }) => (
    <TagInput id={id} label={t(label)} placeholder={t(label)} maxLength={maxLength} value={value} onChange={onChange} />
  ),

  days: ({ control: { id, label, names }, value, onChange }) => (
    <DateRangeField id={id} inputNames={names} label={t(label)} value={value} onChange={onChange} />
  ),

  // In a panel, a choice above it says already what it is about.
  numbers: ({ control: { id, label, names, when }, filter, value, onChange }) => (
    <NumberRangeField
      id={id}
      names={names}
      label={when && filter.host === 'panel' ? undefined : t(label)}
      title={t(label)}
      value={value}
      onChange={onChange}
    />
  ),

  durations: ({ control: { label, names }, value, onChange }) => (
    <DurationRangeField names={names} label={t(label)} title={t(label)} value={value} onChange={onChange} />
  ),

  // Both ends offer the same hours, and the prompt with its empty value leaves an end open.
  times: ({ control, value, onChange }) => (
    <PairOfChoices
      control={control}
      starts={workHours.map(asChoice)}
      ends={workHours.map(asChoice)}
      prompt={{ value: '', label: t('chooseOne') }}
      value={value}
      onChange={onChange}
    />
  ),

  // The start offers 0% to 100% upwards; the end offers 100% down to 10%, without 0%. There is no
  // prompt here. `slice` makes a copy, so `reverse` does not turn the shared list round.
  percents: ({ control, value, onChange }) => (
    <PairOfChoices control={control} starts={tens} ends={tens.slice(1).reverse()} value={value} onChange={onChange} />
  ),

  // People look for those who have a birthday soon, or who are of an age.
  birthday: ({ control: { label, names = ['', ''] }, value: [day, year], onChange }) => (
    <Input.Wrapper label={t(label)} labelProps={{ htmlFor: names[0] }}>
      <div className={styles.pair}>
        <PartOfDateField
          part="dayOfYear"
          id={names[0]}
          name={names[0]}
          aria-label={t('birthdayStringDay')}
          value={day}
          onChange={day => onChange([day, year])}
        />
        <span aria-hidden>.</span>
        <PartOfDateField
          part="year"
          id={names[1]}
          name={names[1]}
          aria-label={t('birthdayYear')}
          inputMode="numeric"
          value={year}
          onChange={year => onChange([day, year])}
        />
      </div>
    </Input.Wrapper>
  ),

  tick: ({ control: { id, label }, value, onChange }) => (
    <Checkbox id={id} label={t(label)} checked={value} onChange={event => onChange(event.currentTarget.checked)} />
  ),

  // The definitions are looked up at each drawing; `FilterForm` asks for them with
  // `useCustomFields` for the same kind.
  ownFields: ({ filter: { kind }, value, onChange }) => (
    <CustomFieldInputs definitions={customFieldsOf(kind)} mode="search" value={value} onChange={onChange} />
  ),
}

/**
 * Typed after `times`, but used for percents too: both hold a pair of texts, start and end. Each
 * select hands back a whole new pair with the other half unchanged.
 */
interface PairOfChoicesProps extends Omit<InputProps<Held['times']>, 'filter'> {
  starts: readonly Choice[]
  ends: readonly Choice[]
  prompt?: Choice
}

/** Two selects, from one step of a scale to another. */
function PairOfChoices({ control, starts, ends, prompt, value: [start, end], onChange }: PairOfChoicesProps) {
  const { label, names = ['', ''] } = control
  return (
    <Input.Wrapper label={t(label)} labelProps={{ htmlFor: names[0] }}>
      <div className={styles.pair}>
        <SelectField
          id={names[0]}
          choices={starts}
          prompt={prompt}
          value={start}
          onChange={value => onChange([value, end])}
        />
        <span aria-hidden>–</span>
        <SelectField
          id={names[1]}
          aria-label={`${t(label)} – ${t('most')}`}
          choices={ends}
          prompt={prompt}
          value={end}
          onChange={value => onChange([start, value])}
        />
      </div>
    </Input.Wrapper>
  )
}

/**
 * For values that read the same in each language, such as hours; `choiceOf` is for entries whose
 * label is a text key.
 */
const asChoice = (value: string): Choice => ({ value, label: value })
const choiceOf = ([value, label]: Entry): Choice => ({ value, label: t(label) })

/**
 * Eleven steps, index 0 to 10: index 3 gives the value "30" and the label "30%". The values are
 * texts, as the selects compare them with the texts held in the filter.
 */
const tens = Array.from({ length: 11 }, (_, index) => ({ value: `${index * 10}`, label: `${index * 10}%` }))
