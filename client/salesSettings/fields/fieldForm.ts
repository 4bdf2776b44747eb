import { isSame } from 'live/merge'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import { Ids, list, OwnId, record } from 'model/platform/schema'
import { CustomFieldDefinition, CustomFieldOption } from 'model/record/customFields'
import { offeredOptions, optionsOf } from 'model/record/customFieldValues'
import { EntryName } from 'model/record/entryMethods'
import { type FieldVisibility, mostOptions } from 'model/salesSettings/customFieldMethods'

/** An own field as its dialog holds it. */
export interface TypedField {
  name: string
  type: CustomFieldDefinition['type']
  content: NonNullable<CustomFieldDefinition['content']>
  rowCount: string
  multi: boolean
  /** How many options there shall be, as it was typed. */
  count: string
  /** More than are wanted now may stand here: they come back when the count grows again. */
  options: CustomFieldOption[]
  /** Groups that do not see the field. */
  hidden: string[]
}

export const typedField = (groups: readonly FieldVisibility[], field?: CustomFieldDefinition): TypedField => {
  const options = field ? offeredOptions(field) : []
  return {
    name: field?.name ?? '',
    type: field?.type ?? 'input',
    content: field?.content ?? 'text',
    rowCount: String(field?.rowCount ?? 4),
    multi: field?.multi ?? false,
    count: String(options.length || 1),
    options: options.length > 0 ? options : [blankOption()],
    hidden: field ? groups.flatMap(({ _id, fields }) => (fields[field._id] ? [] : _id)) : [],
  }
}

const blankOption = (): CustomFieldOption => ({ _id: newId(), name: '', type: false })

export const hasOptions = (type: CustomFieldDefinition['type']) => type !== 'input' && type !== 'textarea'

/** At most one of them may be chosen at the start. */
const isSingle = ({ type, multi }: Pick<TypedField, 'type' | 'multi'>) =>
  type === 'radiobox' || (type === 'select' && !multi)

const wholeNumber = (typed: string) => Math.trunc(Number(typed))

export const isTooMany = (count: string) => Number(count) > mostOptions

/** The rows that people see: as many as they asked for, one at least. */
export function shownOptions({ count, options }: Pick<TypedField, 'count' | 'options'>): CustomFieldOption[] {
  return options.slice(0, isTooMany(count) ? undefined : Math.max(1, wholeNumber(count) || 1))
}

/** With another count there are enough rows for it. */
export function withCount(
  { options }: Pick<TypedField, 'options'>,
  count: string,
): Pick<TypedField, 'count' | 'options'> {
  const missing = isTooMany(count) ? 0 : Math.max(0, (wholeNumber(count) || 1) - options.length)
  return { count, options: [...options, ...Array.from({ length: missing }, blankOption)] }
}

export function withDefault(field: TypedField, id: string, isDefault: boolean): CustomFieldOption[] {
  return field.options.map(option => ({
    ...option,
    type: option._id === id ? isDefault : isSingle(field) && isDefault ? false : option.type,
  }))
}

/** What has to be right before it is sent. */
export const FieldEntry = record({
  _id: OwnId,
  name: EntryName,
  type: CustomFieldDefinition.shape.type,
  content: CustomFieldDefinition.shape.content,
  rowCount: CustomFieldDefinition.shape.rowCount,
  multi: CustomFieldDefinition.shape.multi,
  options: list(CustomFieldOption),
  hidden: Ids,
})

/** What the dialog means. Options without a caption are none, and a choice without options cannot be made. */
export function fieldEntry(typed: TypedField): object {
  const { name, type, hidden } = typed
  const options = hasOptions(type) ? shownOptions(typed).filter(option => option.name.trim()) : []
  return {
    name,
    type,
    hidden,
    options: hasOptions(type) && options.length === 0 ? undefined : options,
    ...(type === 'input' && { content: typed.content }),
    ...(type === 'textarea' && { rowCount: Math.min(50, Math.max(1, wholeNumber(typed.rowCount) || 4)) }),
    ...(type === 'select' && { multi: typed.multi }),
  }
}

/**
 * Only what has changed: options that a colleague adds meanwhile stay. A caption means the option that has it, in
 * whatever row it is typed: whoever moves the others up to take out the first one changes nothing that records say.
 */
export function changedOptions(field: CustomFieldDefinition, typed: readonly CustomFieldOption[]) {
  const stored = offeredOptions(field)
  const idOf = ({ _id, name }: CustomFieldOption) => {
    const named = optionsOf(field).filter(known => fold(known.name) === fold(name))
    return (named.find(known => known._id === _id) ?? named[0])?._id
  }
  const meant = new Set(typed.map(idOf))
  const options = typed.map(option => ({
    ...option,
    _id: idOf(option) ?? (meant.has(option._id) ? newId() : option._id),
  }))
  const kept = new Set(options.map(({ _id }) => _id))
  return {
    options: options.filter(option => !stored.some(known => isSame(known, option))),
    removed: stored.flatMap(({ _id }) => (kept.has(_id) ? [] : _id)),
  }
}
