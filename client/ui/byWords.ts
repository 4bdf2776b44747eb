import type { ComboboxItem, ComboboxParsedItem } from '@mantine/core'
import { wordTest } from 'model/platform/words'

interface Asked {
  options: ComboboxParsedItem[]
  search: string
  limit?: number
}

/** For a select that one types into: offers the choices that have each typed word. */
export function byWords({ options, search, limit }: Asked): ComboboxParsedItem[] {
  const isMeant = wordTest(search)
  return options.filter((option): option is ComboboxItem => 'label' in option && isMeant(option.label)).slice(0, limit)
}
