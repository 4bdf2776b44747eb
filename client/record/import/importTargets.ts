import { t, textOf } from 'client/platform/texts'
import { typeLabel, type ValueKind, valueKinds } from 'client/record/fields/valueRows'
import type { Choice } from 'client/ui/SelectField'
import type { CustomFieldDefinition } from 'model/record/customFields'
import type { FieldKey } from 'model/record/fieldKeys'
import type { ImportMapping } from 'model/record/imports'

/** What a column of a file can become. */
interface ImportTarget extends Choice {
  mapping: Omit<ImportMapping, 'importFieldName'>
  /** Several columns may go there. */
  takesMany?: boolean
  /** What else the person should know about it. */
  hint?: string
}

/** For each column its target, as far as one is chosen. */
export type ChosenTargets = Record<string, string>

const isValueKind = (field: string): field is ValueKind => field in valueKinds

export const targetsOf = (
  fields: readonly FieldKey[],
  customFields: readonly CustomFieldDefinition[],
): ImportTarget[] => [
  ...fields
    .filter(({ importable }) => importable)
    .flatMap(({ field, name, multi, isDate, message }): ImportTarget[] =>
      isValueKind(field)
        ? valueKinds[field].usualTypes.map(type => ({
            value: `${field} ${type}`,
            label: textOf(typeLabel(field, type)),
            group: textOf(name),
            mapping: { mapFieldName: field, type },
            takesMany: true,
            // "Work" alone may be a number or an address.
            hint: textOf(name),
          }))
        : [
            {
              value: field,
              label: textOf(name),
              mapping: { mapFieldName: field, isDate },
              takesMany: multi,
              hint: message && textOf(message),
            },
          ],
    ),
  ...customFields.map(({ _id, name, type, multi }) => ({
    value: _id,
    label: name,
    group: t('customFields'),
    mapping: { mapFieldName: _id, customField: true },
    takesMany: multi || type === 'checkbox',
  })),
]

/** What a column can still become, beside what the others are. */
export const freeTargets = (targets: readonly ImportTarget[], column: string, chosen: ChosenTargets) =>
  targets.filter(
    ({ value, takesMany }) =>
      takesMany || !Object.entries(chosen).some(([other, taken]) => other !== column && taken === value),
  )
