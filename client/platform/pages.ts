import type { ComponentType } from 'react'
import { lazy } from './lazy'

type PageTemplate = ReturnType<typeof lazy<object>>

export type Pages = Record<string, PageTemplate>

/** A page whose code is loaded when somebody first opens it: `page(() => import('./ContactList'), 'ContactList')`. */
export const page = <Name extends string>(load: () => Promise<Record<Name, ComponentType>>, name: Name): PageTemplate =>
  lazy(async () => ({ default: (await load())[name] }))
