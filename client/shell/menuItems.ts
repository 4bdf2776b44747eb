import type { Icon } from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { route } from 'client/platform/route'
import type { TextKey } from 'client/platform/texts'
import { withPeriod } from 'client/record/figures/withPeriod'
import { mayOpen } from './gates'

export interface MenuEntry {
  text: TextKey
  /** Tells two entries with the same text apart. */
  detail?: TextKey
  icon?: Icon
  /** As in the route table; the places in it are filled with the signed-in person's own name and id. */
  path: string
  /** Whom it is meant for among those who may open the page. */
  isFor?(): boolean | undefined
  /** Further pages that belong to it: it is the current entry there too. */
  pages?: RegExp
  /** How many things wait there. */
  count?(): number | undefined
  itemClass?: string
  /** Has a place of its own in the phone's menu. */
  onPhone?: true
  /** Tells the page more than its address does. */
  state?: object
}

/** What opens a bar of the icon menu; `opener` is its class, `bar` the id of the bar. */
export interface Opener {
  text: TextKey
  icon: Icon
  opener: string
  bar: string
}

export interface MenuGroup extends Opener {
  /** The classes of its list and its arrow in the full menu. */
  list: string
  arrow: string
  entries: MenuEntry[]
  count?(): number | undefined
  onPhone?: true
}

export type MenuItem = MenuEntry | MenuGroup

export const isGroup = (item: MenuItem): item is MenuGroup => 'entries' in item

/** What of a table the person may see. Groups without any entry are left out. */
export function offered<Item extends MenuItem>(items: Item[]): Item[] {
  return items.flatMap(item => {
    if (!isGroup(item)) return isOffered(item) ? [item] : []
    const entries = offered(item.entries)
    return entries.length > 0 ? [{ ...item, entries }] : []
  })
}

const isOffered = ({ path, isFor }: MenuEntry) =>
  mayOpen(path, ownParams(path)) === true && (!isFor || isFor() === true)

/** The signed-in person, at the places that the path names: others would be taken for a look at the own profile. */
function ownParams(path: string): { id?: string; username?: string } {
  const user = currentUser()
  return {
    id: path.includes(':id') ? user?._id : undefined,
    username: path.includes(':username') ? user?.username : undefined,
  }
}

function pathOf({ path }: MenuEntry): string {
  const { id = '', username = '' } = ownParams(path)
  return path.replace(':id', id).replace(':username', encodeURIComponent(username))
}

const hasFigures = (path: string) => /^\/(dashboard(V2)?|statistic\/.+)?$/.test(path)

export function linkOf(entry: MenuEntry): string {
  const path = pathOf(entry)
  return hasFigures(path) ? withPeriod(path) : path
}

/** The entry of the page that is shown: its own address or a deeper one, or a page that belongs to it. */
export function isCurrent(item: MenuItem, path = route.path): boolean {
  if (isGroup(item)) return item.entries.some(entry => isCurrent(entry, path))
  return !!item.pages?.test(path) || `${path}/`.startsWith(`${pathOf(item)}/`)
}
