import type { TextKey } from 'client/platform/texts'
import type { FieldProps } from 'client/record/add/addForm'
import type { ModuleName } from 'model/accounts/rights'
import type { Methods } from 'model/api'
import type { ArgsOf } from 'model/platform/contract'
import type { ReactNode } from 'react'
import type { z } from 'zod'

/** A store, a branch, a supplier or a firm of the company: a name with an address, and what belongs to it. */
export interface PlaceSpec<
  Schema extends z.ZodObject = z.ZodObject,
  Add extends keyof Methods = keyof Methods,
  Edit extends keyof Methods = keyof Methods,
> {
  /** Whose rights apply. */
  module: ModuleName
  /** A place's page is this and its id. */
  path: string
  schema: Schema
  title: TextKey
  /** The first of the two columns has the first half of them. */
  panels: PlacePanel[]
  add: { method: Add; args(place: z.output<Schema>): ArgsOf<Methods[Add]> }
  /** Missing where there is no card yet. `changes` has what was touched. */
  edit?: {
    method: Edit
    args(id: string, changes: Partial<z.output<Schema>>, before: z.output<Schema>): ArgsOf<Methods[Edit]>
  }
}

export interface PlacePanel {
  title: TextKey
  fields: PlaceField[]
}

export interface PlaceField {
  /** Where the record keeps it: "name", "contactPerson.phone". */
  path: string
  id: string
  label: TextKey
  isRequired?: true
  /** Several lines of text. */
  isLong?: true
  /** Not in a dialog over another form. */
  isPageOnly?: true
  /** What a new one has; else nothing. */
  start?: unknown
  /** Anything but a text. */
  input?(field: FieldProps & { id: string }): ReactNode
}
