import { Textarea, TextInput } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import { WideField } from 'client/ui/FieldGrid'
import type { Answer } from 'model/accounts/rights'
import { Fragment, type ReactNode } from 'react'
import type { PickedRecord } from './RecordPicker'

/** A field of a record. Its page, its dialog and its card are drawn from this. Each field knows what it holds. */
export interface Field {
  /** Where the record keeps it: "post", "contactPerson.phone". The right to see it is called so too. */
  path: string
  label: TextKey
  /** Styles, tests and outside scripts know its input by this. */
  id?: string
  isRequired?: boolean
  /** It has several lines of text. */
  isLong?: boolean
  /** It needs the whole line. */
  isWide?: boolean
  /** A dialog over another form does without it. */
  isPageOnly?: boolean
  /** Who has it, where not everybody does. */
  right?(): Answer
  /** What stands in the form of a new record; else nothing. */
  start?: unknown
  /** What a form holds for a stored value, and what that means to the record; left out where both are the same. */
  typed?: { of?(stored: never): unknown; means(typed: never): unknown }
  /** What a card shows, where it is not the text itself. An empty value has no line. */
  view?(stored: never): ReactNode
  /** Anything but a text. `addLinked` opens the form for a record that it may name, which may have a name already. */
  input?(field: FieldProps & { id?: string }, addLinked?: (name: string) => void): ReactNode
  /** What it holds once "+" has added such a record. */
  withLinked?(typed: never, added: PickedRecord): unknown
}

/** What ties an input to its place in the form. */
export interface FieldProps {
  // biome-ignore lint/suspicious/noExplicitAny: the form library passes every kind of value through here
  value: any
  // biome-ignore lint/suspicious/noExplicitAny: the same
  onChange: any
  error?: ReactNode
  classNames?: { input: string }
}

export function fieldInput(field: Field, props: FieldProps, addLinked?: (name: string) => void): ReactNode {
  const { id, label, isRequired, isLong, input } = field
  // Some inputs have an id of their own.
  if (input) return input({ ...(id && { id }), ...props }, addLinked)
  const Input = isLong ? Textarea : TextInput
  return (
    <Input
      id={id}
      label={t(label)}
      required={isRequired}
      autoComplete="off"
      data-autofocus={isRequired}
      {...(isLong && { rows: 2, resize: 'vertical' })}
      {...props}
    />
  )
}

/** The same where it stands in a `FieldGrid`. */
export function placedInput(field: Field, props: FieldProps, addLinked?: (name: string) => void) {
  const Place = field.isWide ? WideField : Fragment
  return <Place key={field.path}>{fieldInput(field, props, addLinked)}</Place>
}

/** Those that the person has, on a page or in a dialog over another form. */
export const shownFields = (fields: readonly Field[], isPage = false) =>
  fields.filter(({ isPageOnly, right }) => (isPage || !isPageOnly) && (!right || right()))

/** What a form holds for a stored value. */
export const heldFor = ({ typed }: Field, stored: unknown): unknown => typed?.of?.(stored as never) ?? stored ?? ''

/** What that means to the record. */
export const meaningOf = ({ typed }: Field, held: unknown): unknown => (typed ? typed.means(held as never) : held)
