import { newId } from 'model/platform/ids'
import type { FilterCondition } from 'model/record/filters'
import type { ConditionField, ValueInput } from './conditionFields'

/**
 * A line of the editor: a condition, or what there is of it so far. One that is being edited starts as it was stored,
 * with all that the editor does not know, and nothing but the person changes it.
 */
export type ConditionRow = Pick<FilterCondition, '_id' | 'condition'> & Partial<FilterCondition>

export const newRow = (): ConditionRow => ({ _id: newId(), condition: 'included' })

/** The row with another field to test, or none. With the field that it was stored with, the stored value comes back. */
export function withField(
  { _id, condition }: ConditionRow,
  mainType: FilterCondition['mainType'],
  field: ConditionField | undefined,
  stored?: FilterCondition,
): ConditionRow {
  if (!field) return { _id, condition }
  if (field.key === stored?.field) return { ...stored, condition }
  const { key, value, customFieldType } = field
  const own = customFieldType && { customField: true, customFieldType }
  return { _id, condition, mainType, field: key, queryValue: firstValue(value), ...own }
}

/** What an input shows before anybody touches it, and so what is saved then. */
function firstValue(input: ValueInput): string | string[] {
  if (input.as === 'tags' || input.as === 'ticks' || input.as === 'several') return []
  return (input.as === 'choice' && (input.prompt ?? input.choices[0])?.value) || ''
}

/** What the rows ask for, without those that ask nothing yet. */
export const conditionsOf = (rows: readonly ConditionRow[]) =>
  rows.filter((row): row is FilterCondition => !!row.field && !!row.queryValue?.length)
