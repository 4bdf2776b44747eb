/*
 * A multiple select that holds its typed text itself, so that a name typed in full becomes a
 * choice without being picked from the list. The same finish is handed to useTyping and called on
 * leaving the field: it adds the choice and clears the text, or keeps the text and shows an error
 * until somebody types again.
 */
import { MultiSelect, type MultiSelectProps } from '@mantine/core'
import { IconChevronDown } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { fold } from 'model/platform/letters'
import { useRef, useState } from 'react'
import { byWords } from './byWords'
import type { Choice } from './SelectField'
import { useTyping } from './typing'

export interface SeveralFieldProps extends Omit<MultiSelectProps, 'data' | 'value' | 'onChange'> {
  choices: readonly Choice[]
  value: readonly string[]
  onChange(value: string[]): void
}

/** Any number of a list that one types into: Enter takes the first that is found, and a whole name counts as it stands. */
export function SeveralField({ choices, value, onChange, error, ...field }: SeveralFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const [isUnknown, setUnknown] = useState(false)
  const isLeaving = useRef(false)

  function finish(): boolean {
    const text = fold(typed.trim())
    // Two choices whose folded labels are alike both match, and the text then counts as unknown,
    // since it cannot say which is meant.
    const meant = choices.filter(({ label }) => fold(label) === text)
    const isKnown = !text || meant.length === 1
    setUnknown(!isKnown)
    if (!isKnown) return false
    setTyped('')
    const [choice] = meant
    // A choice that is already picked is not added twice, though its text is cleared all the same.
    if (choice && !value.includes(choice.value)) onChange([...value, choice.value])
    return true
  }
  useTyping(input, finish)
  return (
    <MultiSelect
      searchable
      hidePickedOptions
      filter={byWords}
      rightSection={<IconChevronDown />}
      {...field}
      ref={input}
      data={[...choices]}
      value={[...value]}
      onChange={onChange}
      error={error || (isUnknown && t('chooseFromList'))}
      selectFirstOptionOnChange={typed.trim() !== ''}
      searchValue={typed}
      onSearchChange={text => {
        // The library empties a field that somebody leaves, without a word.
        if (isLeaving.current) return
        setTyped(text)
        setUnknown(false)
      }}
      onBlur={event => {
        // This handler replaces the one spread from field, so the caller's own has to be called
        // here.
        field.onBlur?.(event)
        isLeaving.current = true
        finish()
      }}
      onFocus={event => {
        field.onFocus?.(event)
        isLeaving.current = false
      }}
    />
  )
}
