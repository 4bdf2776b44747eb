/*
 * Edits a list of tag names, with the existing tags as suggestions. Names that are entered pass
 * through tidyTagNames before the caller gets them. Meanwhile an effect remembers the id behind
 * each name, so that the list follows a tag that is renamed or deleted while the form is open.
 */
import { TagsInput, type TagsInputProps } from '@mantine/core'
import { Tags } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { t } from 'client/platform/texts'
import { byWords } from 'client/ui/byWords'
import { useTyping } from 'client/ui/typing'
import { observer } from 'mobx-react-lite'
import { fold } from 'model/platform/letters'
import { longestTag, tidyTagNames } from 'model/record/tags'
import { useEffect, useRef, useState } from 'react'

interface TagInputProps extends Omit<TagsInputProps, 'value' | 'onChange' | 'data'> {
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
  const { ready } = useSubscription('tags')
  const input = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const tags = Tags.find({}, { sort: { name: 1 } })
  const change = (names: readonly string[]) => onChange(tidyTagNames(names, tags))
  const known = new Set(tags.map(({ name }) => name))
  // A name that already exists as a tag may exceed the limit; only new ones are held to it. The
  // text still being typed counts too.
  const isTooLong = [...value, typed].some(name => name.trim().length > maxLength && !known.has(name))

  useFollowed(value, onChange, ready)
  // The answer is false while a name is too long, typed text included, although that text has
  // already become an entry by then.
  useTyping(input, () => {
    if (typed.trim()) change([...value, typed])
    setTyped('')
    return !isTooLong
  })

  return (
    <TagsInput
      label={t('profile.tags')}
      placeholder={t('task.addTag')}
      spellCheck={false}
      {...field}
      ref={input}
      error={isTooLong ? t('longestText', { max: maxLength }) : field.error}
      value={[...value]}
      onChange={change}
      searchValue={typed}
      onSearchChange={setTyped}
      data={[...known]}
      filter={byWords}
      limit={mostSuggestions}
      isDuplicate={(name, names) => names.some(each => fold(each) === fold(name.trim()))}
    />
  )
})

/** A tag that somebody deletes or renames meanwhile would come back under its old name with the next save. */
function useFollowed(value: readonly string[], onChange: (names: string[]) => void, isReady: boolean) {
  const idOf = useRef(new Map<string, string>())
  const isCalled = (name: string) => Tags.find().find(tag => fold(tag.name) === fold(name))?._id
  useEffect(() => {
    if (!isReady) return
    // The remembered id goes first: after a rename, the old name finds no tag any more.
    const ids = value.map(name => idOf.current.get(name) ?? isCalled(name))
    idOf.current = new Map(value.flatMap((name, index) => (ids[index] ? [[name, ids[index]]] : [])))
    // If "vip" was remembered as id 7 and tag 7 is now called "key client", the list gets "key
    // client". If tag 7 is gone, the name is dropped. A name without an id is a new tag and stays.
    const names = value.flatMap((name, index) => (ids[index] ? (Tags.get(ids[index])?.name ?? []) : name))
    // The effect runs after each render, so without this comparison it would call onChange
    // endlessly.
    if (names.join('\n') !== value.join('\n')) onChange(names)
  })
}
