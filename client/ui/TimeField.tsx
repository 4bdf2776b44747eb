import { Autocomplete, type AutocompleteProps, TextInput } from '@mantine/core'
import { IconClock } from '@tabler/icons-react'
import { useRef, useState } from 'react'
import { hasOwnDateField } from './dateText'
import { tidyTime } from './timeText'
import { useTyping } from './typing'

interface TimeFieldProps extends Pick<AutocompleteProps, 'id' | 'className' | 'label' | 'error' | 'disabled'> {
  /** "09:30", or whatever is being typed. */
  value: string
  onChange(text: string): void
}

const quarters = Array.from({ length: 96 }, (_, index) => {
  const [hours, minutes] = [Math.floor(index / 4), (index % 4) * 15]
  return `${hours}`.padStart(2, '0') + `:${minutes}`.padEnd(3, '0')
})

/** An hour, typed or chosen. On phones it is the field that the device has for it. */
export function TimeField({ value, onChange, ...field }: TimeFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  /** The whole day is there to choose from, until somebody types. */
  const [isTyping, setTyping] = useState(false)
  useTyping(input, () => {
    if (tidyTime(value) !== value) onChange(tidyTime(value))
    return true
  })
  if (hasOwnDateField)
    return (
      <TextInput
        {...field}
        ref={input}
        type="time"
        value={value}
        onChange={event => onChange(event.currentTarget.value)}
      />
    )
  return (
    <Autocomplete
      {...field}
      ref={input}
      autoComplete="off"
      inputMode="numeric"
      rightSection={<IconClock />}
      rightSectionPointerEvents="none"
      data={quarters}
      // Whoever comes by Tab wants to type, or to go on.
      openOnFocus={false}
      filter={({ options, search }) =>
        isTyping
          ? options.filter(option => 'value' in option && option.value !== search && option.value.startsWith(search))
          : options
      }
      renderOption={({ option }) => <span ref={option.value === value ? scrollTo : undefined}>{option.value}</span>}
      value={value}
      onClick={() => setTyping(false)}
      onChange={text => {
        setTyping(true)
        onChange(text)
      }}
      onBlur={() => onChange(tidyTime(value))}
    />
  )
}

/** Brings the chosen time into view, and moves nothing but the list. */
function scrollTo(element: HTMLElement | null) {
  const option = element?.closest<HTMLElement>('[role="option"]')
  const list = option?.closest('.mantine-ScrollArea-viewport')
  list?.scrollTo({ top: option!.offsetTop })
}
