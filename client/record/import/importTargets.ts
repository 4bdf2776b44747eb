import { can } from 'client/platform/rights'
import { type TextKey, t, textOf } from 'client/platform/texts'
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

/** Each column with its target, as far as one is chosen. */
export type ChosenTargets = Record<string, string>

/** Names that an import adds for those who could do so by hand. */
const newEntries: Partial<Record<string, { mayAdd(): boolean | undefined; hint: TextKey }>> = {
  company: { mayAdd: () => can('companies', 'show') && can('companies', 'add'), hint: 'importCompanyNew' },
  contactSource: { mayAdd: () => can('settings', 'show'), hint: 'importContactSourceNew' },
}

/** What becomes of names that nobody has entered yet. */
function hintFor(field: string, message?: string): string | undefined {
  const entry = newEntries[field]
  if (entry?.mayAdd()) return t(entry.hint)
  return message && textOf(message)
}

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
              hint: hintFor(field, message),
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
