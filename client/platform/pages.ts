import type { ComponentType } from 'react'
import { lazyPage } from './lazy'

type PageTemplate = ReturnType<typeof lazyPage<string, object>>

export type Pages = Record<string, PageTemplate>

/**
 * A page whose code is loaded when somebody first opens it: `page(() => import('./ContactList'), 'ContactList')`. Most
 * people go on from there to `next`: their first click finds it here.
 */
export const page = <Name extends string>(
  load: () => Promise<Record<Name, ComponentType>>,
  name: Name,
  next?: PageTemplate,
): PageTemplate =>
  lazyPage(async () => {
    const pages = await load()
    void next?.load()
    return pages
  }, name)
