import type { Icon } from '@tabler/icons-react'
import { createContext } from 'react'
import type { TextKey } from './texts'

export interface OfferedPages {
  text: TextKey
  icon?: Icon
  /** One for a page of its own, several for a group of the menu. */
  links: { text: TextKey; to: string }[]
}

/** What the menu offers this person, for pages that show the way there too. */
export const OfferedPagesContext = createContext<OfferedPages[]>([])
