import { type ComponentType, lazy } from 'react'

/** A template that is loaded when a route or another template first names it. */
export const page = <Name extends string>(load: () => Promise<Record<Name, ComponentType>>, name: Name) =>
  lazy(async () => ({ default: (await load())[name] }))
