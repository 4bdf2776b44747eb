/*
 * Draws a company's own fields as one controlled form. `CustomFieldInputs` orders the definitions
 * by type and hands each field its part of the form, found by field id; `CustomFieldInput` chooses
 * the control and reports a complete new list, which is laid over a copy of the form. Values
 * travel as lists of strings, even for a single text. The only state kept here is what a field
 * held when it was first drawn.
 */
import { Checkbox, MultiSelect, Radio, Textarea, TextInput, type TextInputProps } from '@mantine/core'
import { IconChevronDown } from '@tabler/icons-react'
import { markWhole } from 'client/platform/markWhole'
import { t } from 'client/platform/texts'
import { SelectField } from 'client/ui/SelectField'
import { useReadable } from 'client/ui/typing'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { type CustomFieldForm, offeredOptions, optionsOf } from 'model/record/customFieldValues'
import { type ChangeEvent, useState } from 'react'
import styles from './CustomFieldInputs.module.css'

/** A search may look for several options where a record has one. */
type Mode = 'add' | 'edit' | 'search'

interface CustomFieldInputsProps {
  definitions: readonly CustomFieldDefinition[]
  value: CustomFieldForm
  onChange(form: CustomFieldForm): void
  mode: Mode
}

type FieldType = CustomFieldDefinition['type']
const addOrder: FieldType[] = ['input', 'checkbox', 'radiobox', 'textarea', 'select']
/**
 * Also decides what is drawn: a type left out of a mode's list would not appear in that mode.
 * Within one type, fields keep the order of `definitions`.
 */
const orders: Record<Mode, FieldType[]> = {
  add: addOrder,
  search: addOrder,
  edit: ['input', 'select', 'checkbox', 'radiobox', 'textarea'],
}

/** A field for each one that the company gave its records. `valuesForAdd` and `valuesForEdit` make the record's values. */
export const CustomFieldInputs = ({ definitions, value, onChange, mode }: CustomFieldInputsProps) =>
  orders[mode].flatMap(type =>
    definitions
      .filter(field => field.type === type)
      .map(field => (
        <CustomFieldInput
          key={field._id}
          field={field}
          held={value[field._id] ?? []}
          onChange={held => onChange({ ...value, [field._id]: held })}
          mode={mode}
        />
      )),
  )

/** What is stored may be anything, as it came from a file. */
const isNumber = (text: string) => /^[-−+]?[.,]?\d[\d\s.,']*$/.test(text.trim())

/** A field of that type would make 125 of "12,5" without a word, and be empty where something else is stored. */
function NumberInput({ value, ...field }: TextInputProps & { value: string }) {
  // Stays at the first value, so that a stored "abc" brings no complaint until somebody changes
  // it. After that "abd" is reported, while "12,5" and an emptied field are not.
  const [stored] = useState(value)
  const typing = useReadable(
    () => value !== stored && value.trim() !== '' && !isNumber(value) && t('validationErrors.invalidCount'),
  )
  return <TextInput {...field} {...typing} onMouseDown={markWhole} inputMode="decimal" value={value} />
}

interface CustomFieldInputProps {
  field: CustomFieldDefinition
  /**
   * One text for `input` and `textarea`, the ids of the chosen options for the other types.
   */
  held: string[]
  onChange(held: string[]): void
  mode: Mode
}

function CustomFieldInput({ field, held, onChange, mode }: CustomFieldInputProps) {
  const { _id, type, name, content, rowCount, multi } = field
  // Not the present choice: the offered options would otherwise change while somebody picks.
  // Showing another record needs a fresh mount, as this does not follow `held`.
  const [heldBefore] = useState(held)
  const options = mode === 'search' ? optionsOf(field) : offeredOptions(field, heldBefore)
  const choices = options.map(option => ({ value: option._id, label: option.name }))
  const [first = ''] = held

  if (type === 'input') {
    const input = { id: _id, label: name, placeholder: name, value: first }
    // An emptied text is reported as a list with one empty string, whereas an emptied select below
    // gives an empty list.
    const change = (event: ChangeEvent<HTMLInputElement>) => onChange([event.currentTarget.value])
    // Comes before the check of `content`, so a search takes any text, even for a number field.
    if (mode === 'search') return <TextInput {...input} onChange={change} />
    if (content === 'number') return <NumberInput {...input} onChange={change} />
    return <TextInput {...input} type={content} onChange={change} />
  }
  if (type === 'textarea')
    return (
      <Textarea
        id={_id}
        classNames={{ input: 'textarea_form' }}
        label={name}
        placeholder={name}
        rows={rowCount}
        value={first}
        onChange={event => onChange([event.currentTarget.value])}
      />
    )
  if (type === 'select' && multi)
    return (
      <MultiSelect
        id={_id}
        label={name}
        placeholder={first ? '' : t('chooseOne')}
        data={choices}
        value={held}
        onChange={onChange}
        rightSection={<IconChevronDown />}
      />
    )
  if (type === 'select')
    return (
      <SelectField
        id={_id}
        label={name}
        prompt={{ value: '', label: name }}
        choices={choices}
        value={first}
        onChange={chosen => onChange(chosen ? [chosen] : [])}
      />
    )
  // The id in the group's name keeps two fields with the same label from sharing one choice. In a
  // search this is passed over, and the checkboxes below let several options be ticked.
  if (type === 'radiobox' && mode !== 'search')
    return (
      <Radio.Group label={name} name={`${name} ${_id}`} value={first} onChange={chosen => onChange([chosen])}>
        <div className={styles.options}>
          {options.map(option => (
            <Radio key={option._id} id={option._id} value={option._id} label={option.name} size="xs" />
          ))}
        </div>
      </Radio.Group>
    )
  return (
    <Checkbox.Group label={name} value={held} onChange={onChange}>
      <div className={styles.options}>
        {options.map(option => (
          <Checkbox key={option._id} id={option._id} value={option._id} label={option.name} />
        ))}
      </div>
    </Checkbox.Group>
  )
}
