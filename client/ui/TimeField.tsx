import { Autocomplete, type AutocompleteProps, TextInput } from '@mantine/core'
import { IconClock } from '@tabler/icons-react'
import { useRef } from 'react'
import { hasOwnDateField } from './dateText'
import { tidyTime } from './timeText'
import { useTyping } from './typing'

interface TimeFieldProps extends Pick<AutocompleteProps, 'id' | 'className' | 'label' | 'error' | 'disabled'> {
  /** "09:30", or whatever is being typed. */
  value: string
  onChange(text: string): void
}

const quarters = Array.from({ length: 96 }, (_, place) => {
  const [hours, minutes] = [Math.floor(place / 4), (place % 4) * 15]
  return `${hours}`.padStart(2, '0') + `:${minutes}`.padEnd(3, '0')
})

/** An hour, typed or chosen. On phones it is the field that the device has for it. */
export function TimeField({ value, onChange, ...field }: TimeFieldProps) {
  const input = useRef<HTMLInputElement>(null)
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
      rightSection={<IconClock size={16} stroke={1.75} />}
      rightSectionPointerEvents="none"
      data={quarters}
      // The whole day is there to choose from, until somebody types.
      filter={({ options, search }) =>
        quarters.includes(search)
          ? options
          : options.filter(option => 'value' in option && option.value.startsWith(search.trim()))
      }
      value={value}
      onChange={onChange}
      onBlur={() => onChange(tidyTime(value))}
    />
  )
}
