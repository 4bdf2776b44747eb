import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import type { TagRecord } from './dictionaries'

/** As long as a tag can be typed. */
export const longestTag = 50

/** Names without blanks around them and without repeats, each written as the company's tag of that name. */
export function tidyTagNames(names: readonly string[], tags: readonly TagRecord[]): string[] {
  const known = new Map(tags.map(({ name }) => [fold(name), name]))
  const tidied = new Map<string, string>()
  for (const name of names.map(name => name.trim()).filter(Boolean)) {
    const key = fold(name)
    if (!tidied.has(key)) tidied.set(key, known.get(key) ?? name)
  }
  return [...tidied.values()]
}

/**
 * The tags of an edited record: those that exist by their ids, the others as new ones. Ids in `before` that no tag
 * belongs to were never shown, so they stay.
 */
export function chosenTags(names: readonly string[], tags: readonly TagRecord[], before: readonly string[] = []) {
  const ids = new Set(tags.map(({ _id }) => _id))
  const idByName = new Map(tags.map(({ _id, name }) => [fold(name), _id]))
  const chosen = tidyTagNames(names, tags)
  const known = chosen.flatMap(name => idByName.get(fold(name)) ?? [])
  const newTags = chosen.filter(name => !idByName.has(fold(name))).map((name): TagRecord => ({ _id: newId(), name }))
  const unseen = before.filter(id => !ids.has(id))
  return { tagIds: [...unseen, ...known, ...newTags.map(({ _id }) => _id)], newTags }
}
