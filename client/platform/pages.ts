import { type ComponentType, type LazyExoticComponent, lazy } from 'react'

type PageTemplate = LazyExoticComponent<ComponentType> & {
  /** Fetches the page before it is opened. */
  load(): unknown
}

export type Pages = Record<string, PageTemplate>

/** A page whose code is loaded when somebody first opens it: `page(() => import('./ContactList'), 'ContactList')`. */
export const page = <Name extends string>(load: () => Promise<Record<Name, ComponentType>>, name: Name): PageTemplate =>
  Object.assign(
    lazy(async () => ({ default: (await load())[name] as ComponentType })),
    { load },
  )
