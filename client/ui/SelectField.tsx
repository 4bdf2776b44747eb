import { NativeSelect, type NativeSelectProps } from '@mantine/core'
import { IconChevronDown } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import styles from './SelectField.module.css'
import { useFocusBack } from './useFocusBack'
import { useGoneChoices } from './useGoneChoices'

export interface Choice<Value extends string = string> {
  value: Value
  label: string
  /** It is shown, but cannot be chosen. */
  isDisabled?: boolean
  /** Entries under one heading stand next to each other. */
  group?: string
  /** Further attributes of that heading. */
  ofGroup?: { id: string; 'data-status': boolean }
}

export interface SelectFieldProps<Value extends string = string>
  extends Omit<NativeSelectProps, 'value' | 'onChange' | 'data' | 'children'> {
  value: Value
  onChange(value: Value): void
  choices: readonly Choice<Value>[]
  /** Stands for no choice, such as "Choose a category". */
  prompt?: Choice<Value>
  /**
   * Names a stored value that is no choice any more. It keeps an entry, so that saving the form does not change it. Without
   * it, a choice that is deleted while the field stands keeps its name and is marked.
   */
  nameOfMissing?: string
}

/** One of a list. It is the browser's own select, which phones show as a wheel and any key finds an entry in. */
export function SelectField<Value extends string = string>({
  value: held,
  onChange,
  choices,
  prompt: noChoice,
  nameOfMissing,
  className = '',
  ...field
}: SelectFieldProps<Value>) {
  const element = useFocusBack<HTMLSelectElement>(!!field.disabled)
  const [gone] = useGoneChoices([held], choices)
  // An empty field that repeats its label would look filled in.
  const prompt = noChoice && noChoice.label === field.label ? { ...noChoice, label: t('chooseOne') } : noChoice
  // Imported records and earlier versions have nothing where forms store "none".
  const value = held || (prompt?.value ?? held)
  const isKnown = value === prompt?.value || choices.some(choice => choice.value === value)
  const entries = [
    ...(prompt ? [prompt] : []),
    ...(isKnown ? [] : [{ value, label: value && (nameOfMissing ?? gone?.label ?? '…') }]),
    ...choices,
  ]
  return (
    <NativeSelect
      rightSection={<IconChevronDown />}
      {...field}
      error={field.error || (gone && nameOfMissing === undefined && t('choiceIsGone'))}
      ref={element}
      className={`${styles.field} ${className}`}
      data-unset={value === prompt?.value || undefined}
      value={value}
      onChange={event => onChange(event.currentTarget.value as Value)}
    >
      {/* Where the browser draws it, a long name ends in "…", which its own text cannot. */}
      <button type="button" aria-hidden>
        <span className={styles.chosen}>{entries.find(entry => entry.value === value)?.label}</span>
      </button>
      {inGroups(entries).map(([group, members]) =>
        group ? (
          <optgroup key={group} label={group} {...members[0]?.ofGroup}>
            {members.map(option)}
          </optgroup>
        ) : (
          members.map(option)
        ),
      )}
    </NativeSelect>
  )
}

/** With the open list, Escape closes the list alone and not the dialog around it. */
const option = ({ value, label, isDisabled }: Choice) => (
  <option key={value} value={value} disabled={isDisabled} data-mantine-stop-propagation="true">
    {label}
  </option>
)

const inGroups = (choices: readonly Choice[]) => {
  const groups = new Map<string | undefined, Choice[]>()
  for (const choice of choices) groups.set(choice.group, [...(groups.get(choice.group) ?? []), choice])
  return [...groups]
}
