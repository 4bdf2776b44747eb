/*
 * Draws a search box whose text belongs to the caller: typing, Escape and the cross all go through
 * `onChange`, and the box shows what comes back as `value`.
 */
import { CloseButton, TextInput } from '@mantine/core'
import { IconSearch } from '@tabler/icons-react'
import { t } from 'client/platform/texts'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { putKeyboardAway } from './keyboards'

interface SearchFieldProps {
  value: string
  onChange(value: string): void
  /** What is looked for, when "Search" does not say enough. */
  label?: string
  id?: string
}

/** Narrows what is shown while one types; Escape empties it. */
export const SearchField = observer(function SearchField({
  value,
  onChange,
  label = t('table.axtar'),
  id,
}: SearchFieldProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <TextInput
      ref={input}
      id={id}
      type="search"
      aria-label={label}
      placeholder={label}
      autoComplete="off"
      value={value}
      onChange={event => onChange(event.currentTarget.value)}
      onKeyDown={event => {
        putKeyboardAway(event)
        if (event.key !== 'Escape' || value === '') return
        // The Escape that empties the field goes no further, so a dialog around it that listens
        // for the key in React stays open. In an empty field the key passes on.
        event.stopPropagation()
        onChange('')
      }}
      leftSection={<IconSearch />}
      rightSection={
        value && (
          <CloseButton
            size="sm"
            aria-label={t('table.reset')}
            onClick={() => {
              onChange('')
              // The cross disappears along with the text, and the focus would be lost with it.
              input.current?.focus()
            }}
          />
        )
      }
    />
  )
})
