import { anyText, asTyped, Id, Ids, list, longest, record, text } from 'model/platform/schema'
import { z } from 'zod'

/** The kinds of record that a company can give fields of its own. */
export const customFieldKinds = ['contact', 'companies', 'leads', 'projects', 'product', 'tasks'] as const
export type CustomFieldKind = (typeof customFieldKinds)[number]

export const CustomFieldOption = record({
  _id: Id,
  name: text(),
  /** It is chosen at the start. */
  type: z.boolean().optional(),
  /** Taken out: records that have it keep it, and nobody can choose it any more. */
  archive: z.boolean().optional(),
})
export type CustomFieldOption = z.infer<typeof CustomFieldOption>

export const CustomFieldDefinition = record({
  _id: Id,
  type: z.enum(['input', 'checkbox', 'radiobox', 'textarea', 'select']),
  /** The label. */
  name: text(),
  /** What may be typed into an input. */
  content: z.enum(['text', 'email', 'tel', 'number', 'url']).optional(),
  /** How many rows a textarea has. */
  rowCount: z.number().optional(),
  /** A select may take several choices. */
  multi: z.boolean().optional(),
  /** The options of a checkbox or radiobox field. */
  checkbox: list(CustomFieldOption).optional(),
  /** The options of a select. */
  selects: list(CustomFieldOption).optional(),
})
export type CustomFieldDefinition = z.infer<typeof CustomFieldDefinition>

/** All fields that a company gave to one kind of record. */
export const CustomFieldSettings = record({
  _id: Id,
  type: z.enum(customFieldKinds),
  settings: list(CustomFieldDefinition),
})
export type CustomFieldSettings = z.infer<typeof CustomFieldSettings>

/** Which user groups see a new field: each listed group with 1 for visible, 0 for hidden. */
export const CustomFieldVisibility = record({
  group_data: list(record({ _id: Id, status: z.literal([0, 1]) })),
  groups_id: Ids,
})
export type CustomFieldVisibility = z.infer<typeof CustomFieldVisibility>

/** The values in one record; each entry has the `_id` of its field. A kind without values may be missing. */
export const CustomFieldValues = record({
  input: list(
    record({ _id: Id, type: z.literal('input'), content: anyText(), value: anyText({ max: longest.link }) }),
  ).optional(),
  checkbox: list(record({ _id: Id, type: z.literal('checkbox'), ids: Ids })).optional(),
  radio: list(record({ _id: Id, type: z.literal('radiobox'), radioId: Id })).optional(),
  textarea: list(
    record({ _id: Id, type: z.literal('textarea'), rows: anyText(), value: anyText({ max: 20_000 }) }),
  ).optional(),
  select: list(
    record({ _id: Id, type: z.literal('select'), multi: z.literal(false), selected: Id.nullable() }),
  ).optional(),
  selectMulti: list(record({ _id: Id, type: z.literal('select'), multi: z.literal(true), selected: Ids })).optional(),
})
export type CustomFieldValues = z.infer<typeof CustomFieldValues>

/** A record's `customFields`. */
export const CustomFields = asTyped(CustomFieldValues).default(() => ({
  input: [],
  checkbox: [],
  radio: [],
  textarea: [],
  select: [],
  selectMulti: [],
}))
