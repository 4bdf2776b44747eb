/*
 * Draws the input for the value of one condition, chosen by `field.value.as`, and reports each
 * change through `onChange`. Every input shares the same id, label and data attributes, apart from
 * tags, which have another id. Inputs for one value read the first of whatever is stored, those
 * for several read a list. Choices and tags that have since gone are kept and shown as not
 * available, so that opening a filter does not quietly change it.
 */
import { Checkbox, MultiSelect, Radio, Textarea, TextInput } from '@mantine/core'
import { IconChevronDown } from '@tabler/icons-react'
import { Tags } from 'client/platform/collections'
import { t } from 'client/platform/texts'
import { TagInput } from 'client/record/fields/TagInput'
import { tagNames } from 'client/record/tags'
import { DateField } from 'client/ui/DateField'
import { keyboardFor } from 'client/ui/keyboards'
import { PartOfDateField } from 'client/ui/PartOfDateField'
import { type Choice, SelectField } from 'client/ui/SelectField'
import { observer } from 'mobx-react-lite'
import { fold } from 'model/platform/letters'
import type { ConditionField } from './conditionFields'
import styles from './FilterEditor.module.css'

/**
 * Inputs for one value report a string, those for several an array. What comes in may have either
 * form, so it is read through `[value].flat()`: `'a'` and `['a']` both give `['a']`.
 */
type Value = string | string[]

interface ConditionValueProps {
  /** The id of the row, which its controls carry in theirs. */
  id: string
  field: ConditionField
  value: Value
  onChange(value: Value): void
}

/** The input that fits the field of a condition. */
export const ConditionValue = observer(function ConditionValue({ id, field, value, onChange }: ConditionValueProps) {
  const { key, label, value: input, customFieldType } = field
  const common = {
    id: `${id}_queryValue`,
    'data-type': key,
    'data-custom': customFieldType && true,
    'data-customfieldtype': customFieldType,
    'aria-label': label,
  }
  // For inputs with one value: `['a', 'b']` shows `'a'`, and an empty list shows the empty text.
  // The further values stay in the row until somebody edits the input, which then replaces them
  // all with one string.
  const typed = {
    ...common,
    placeholder: label,
    autoComplete: 'off',
    value: [value].flat()[0] ?? '',
    onChange: (event: { currentTarget: { value: string } }) => onChange(event.currentTarget.value),
  }

  switch (input.as) {
    case 'text':
      // A field that states `rows` gets a text area of that height, others a single line with the
      // keyboard that suits the key.
      return input.rows ? <Textarea {...typed} rows={input.rows} /> : <TextInput {...typed} {...keyboardFor(key)} />
    case 'day':
      return <DateField {...common} value={typed.value} onChange={onChange} />
    case 'dayOfYear':
    case 'year':
      return <PartOfDateField {...common} part={input.as} value={typed.value} onChange={onChange} />
    case 'choice':
      return (
        <SelectField
          {...common}
          choices={input.choices}
          prompt={input.prompt}
          nameOfMissing={input.missing ?? t('notAvailable')}
          value={typed.value}
          onChange={onChange}
        />
      )
    // The input works with names while the filter stores ids, so they are translated on the way in
    // and back. `idsOf` also needs the ids from before, since a tag that is gone cannot be found
    // by its name.
    case 'tags':
      return (
        <TagInput
          {...common}
          id={`${id}tags`}
          label={undefined}
          value={namesOf([value].flat())}
          onChange={names => onChange(idsOf(names, [value].flat()))}
        />
      )
    case 'several':
      // The placeholder gives way once something is chosen, or it would stand beside the chosen
      // entries.
      return (
        <MultiSelect
          {...common}
          placeholder={value.length > 0 ? '' : label}
          data={withMissing(input.choices, value)}
          value={[value].flat()}
          onChange={onChange}
          rightSection={<IconChevronDown />}
        />
      )
    case 'ticks':
      return (
        <Checkbox.Group {...common} value={[value].flat()} onChange={onChange}>
          <Options choices={withMissing(input.choices, value)} box={Checkbox} />
        </Checkbox.Group>
      )
    case 'options':
      // Radio buttons exclude each other by a shared name; the id of the row in it keeps the lines
      // of the editor apart.
      return (
        <Radio.Group {...common} name={common.id} value={typed.value} onChange={onChange}>
          <Options choices={withMissing(input.choices, value)} box={Radio} />
        </Radio.Group>
      )
  }
})

/** What is chosen and gone stays in sight: it still decides what the filter finds. */
const withMissing = (choices: readonly Choice[], value: Value): Choice[] => [
  ...choices,
  ...[value]
    .flat()
    .filter(id => id && choices.every(choice => choice.value !== id))
    .map(id => ({ value: id, label: t('notAvailable') })),
]

/** All tags that are gone have one name together. */
function namesOf(ids: readonly string[]) {
  // Three ids of which two still have a tag give two names and, after them, one "not available".
  const names = tagNames(ids)
  return names.length < ids.length ? [...names, t('notAvailable')] : names
}

/** A filter asks for tags that exist, or did: another name is not taken. */
function idsOf(names: readonly string[], before: readonly string[]) {
  const wanted = new Set(names.map(fold))
  // As long as the shared name stands in the input, every id without a tag is kept; taking it out
  // drops them all at once, as they cannot be told apart.
  const gone = wanted.has(fold(t('notAvailable'))) ? before.filter(id => !Tags.get(id)) : []
  // Compares folded names, so spellings that `fold` makes equal meet. Tags whose names fold to the
  // same text are all taken, and a name without a tag adds nothing.
  const chosen = Tags.find().filter(({ name }) => wanted.has(fold(name)))
  return [...gone, ...chosen.map(({ _id }) => _id)]
}

interface OptionsProps {
  choices: readonly Choice[]
  box: typeof Checkbox | typeof Radio
}

/**
 * Serves ticks and radio buttons alike. The boxes have no checked state or handler here: the
 * Mantine group around them supplies both, so they must stand inside one.
 */
const Options = ({ choices, box: Box }: OptionsProps) => (
  <div className={styles.options}>
    {choices.map(({ value, label }) => (
      <Box key={value} value={value} label={label} size="xs" />
    ))}
  </div>
)
