import { fold } from 'model/platform/letters'
import type { TagRecord } from './dictionaries'

/** As long as a tag can be typed. */
export const longestTag = 50

/** Among the ids of a record's tags a new one goes by its name, as people write it: "#Expo". The back-end gives it an id. */
export const newTag = (name: string) => `#${name}`
export const nameOfNew = (id: string) => (id.startsWith('#') ? id.slice(1) : undefined)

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
 * What a form sends for the tags of a record: those that exist first, then the new ones. Ids in `before` that no tag
 * belongs to were never shown, so they stay.
 */
export function chosenTags(names: readonly string[], tags: readonly TagRecord[], before: readonly string[] = []) {
  const ids = new Set(tags.map(({ _id }) => _id))
  const idByName = new Map(tags.map(({ _id, name }) => [fold(name), _id]))
  const chosen = tidyTagNames(names, tags).map(name => idByName.get(fold(name)) ?? newTag(name))
  const isNew = (id: string) => !ids.has(id)
  return [...before.filter(isNew), ...chosen.filter(id => !isNew(id)), ...chosen.filter(isNew)]
}
