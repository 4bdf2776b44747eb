import { useRef } from 'react'
import type { Choice } from './SelectField'

/**
 * What is chosen and was on the list while the field stood, but is no more: somebody has deleted it. It keeps its name, so
 * that one sees what to replace.
 */
export function useGoneChoices(chosen: readonly string[], choices: readonly Choice[]): Choice[] {
  const known = useRef(new Map<string, Choice>())
  const listed = new Map(choices.map(choice => [choice.value, choice]))
  for (const id of chosen) {
    const choice = listed.get(id)
    if (choice) known.current.set(id, choice)
  }
  return chosen.flatMap(id => (listed.has(id) ? [] : (known.current.get(id) ?? [])))
}
