import { TagsInput, type TagsInputProps } from '@mantine/core'
import { Tags } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { useTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import { containsText, fold } from 'model/platform/letters'
import { longestTag, tidyTagNames } from 'model/record/tags'
import { useRef, useState } from 'react'

export interface TagInputProps extends Omit<TagsInputProps, 'value' | 'onChange' | 'data'> {
  /** Names; `tagIdsOf` turns them into ids when the form is saved. */
  value: readonly string[]
  onChange(names: string[]): void
}

const mostSuggestions = 30

/** What is typed becomes a tag with Enter, a comma, on leaving the field and before a save. */
export const TagInput = observer(function TagInput({
  value,
  onChange,
  maxLength = longestTag,
  ...field
}: TagInputProps) {
  useSubscription('tags')
  const input = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const tags = Tags.find({}, { sort: { name: 1 } })
  const change = (names: readonly string[]) => onChange(tidyTagNames(names, tags))

  useTyping(input, () => {
    if (typed.trim()) change([...value, typed])
    setTyped('')
    return true
  })

  return (
    <TagsInput
      label={t('profile.tags')}
      placeholder={t('task.addTag')}
      spellCheck={false}
      {...field}
      ref={input}
      maxLength={maxLength}
      value={[...value]}
      onChange={change}
      searchValue={typed}
      onSearchChange={setTyped}
      data={tags.map(({ name }) => name)}
      filter={({ options, search, limit }) =>
        options.filter(option => 'value' in option && containsText(option.value, search.trim())).slice(0, limit)
      }
      limit={mostSuggestions}
      isDuplicate={(name, names) => names.some(each => fold(each) === fold(name.trim()))}
    />
  )
})
