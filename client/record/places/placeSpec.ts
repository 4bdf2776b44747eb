import { can } from 'client/platform/rights'
import type { TextKey } from 'client/platform/texts'
import type { Field } from 'client/record/fields/field'
import type { Document } from 'live/selector'
import type { ModuleName } from 'model/accounts/rights'
import type { Methods, MethodTaking } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import type { ReactNode } from 'react'
import type { z } from 'zod'

/** What the form of a place needs to know; the company that the person works for has one too. */
export interface PlaceFormSpec<
  Schema extends z.ZodObject = z.ZodObject,
  Add extends keyof Methods = keyof Methods,
  Edit extends keyof Methods = keyof Methods,
> {
  schema: Schema
  /** Whose rights apply; left out: whoever gets here sees all. */
  module?: ModuleName
  /** Where the name stands; left out: "name". */
  nameField?: keyof z.output<Schema> & string
  /** The first of the two columns has the first half of them. */
  panels: PlacePanel[]
  formId?: string
  add?: { method: Add; args(place: z.output<Schema>): ArgsOf<Methods[Add]> }
  /**
   * `changes` has what was touched, also of fields that stand in another one; `seen` is the place as it was when that was
   * begun.
   */
  edit: {
    method: Edit
    args(id: string, changes: Changes<z.output<Schema>>, seen: z.output<Schema>): ArgsOf<Methods[Edit]>
  }
}

/** A store, a branch, a supplier or a firm of the company: a name with an address, and what belongs to it. */
export interface PlaceSpec<
  Schema extends z.ZodObject = z.ZodObject,
  Add extends keyof Methods = keyof Methods,
  Edit extends keyof Methods = keyof Methods,
> extends PlaceFormSpec<Schema, Add, Edit> {
  module: ModuleName
  /** A place's page is this and its id. */
  path: string
  listPath: string
  title: TextKey
  removalTitle: TextKey
  /** Styles, tests and outside scripts know the buttons by these. */
  classes?: Record<'add' | 'edit' | 'remove', string>
  /** The subscription that brings one for its card. */
  usePlace(id: string): { ready: boolean; docs: (z.output<Schema> & Document)[] }
  add: { method: Add; args(place: z.output<Schema>): ArgsOf<Methods[Add]> }
  removeMethod: MethodTaking<[id: string]>
  /** Said before one is deleted: what becomes of others by that. */
  beforeRemoval?(id: string): ReactNode
}

type Changes<Place> = { [Name in keyof Place]?: Place[Name] extends object ? Partial<Place[Name]> : Place[Name] }

export interface PlacePanel {
  title: TextKey
  fields: Field[]
  /** Seldom filled in: it is closed until then. */
  isFolded?: true
}

/** The settings have one right for all that is done there. */
export const mayDo = (module: ModuleName, action: 'add' | 'edit' | 'delete') =>
  !!can(module, module === 'settings' ? 'show' : action)

/** Which links an edit takes away, and which it adds: what others link meanwhile stays. */
export const changedLinks = (before: readonly string[] = [], after: readonly string[] = before) =>
  [before.filter(id => !after.includes(id)), after.filter(id => !before.includes(id))] as const
