import { User_Settings_Fields } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'

/** The fields that the company gave to records of this kind, as far as the person may see them. */
export function useCustomFields(kind: RecordKind | object): { ready: boolean; definitions: CustomFieldDefinition[] } {
  const { ready, docs } = useSubscription(typeof kind === 'string' && 'fieldsSettingsData', nameFor(kind))
  return { ready, definitions: docs[0]?.settings ?? [] }
}

/** The same outside a component, once `useCustomFields` has brought them. */
export const customFieldsOf = (kind: RecordKind | object): CustomFieldDefinition[] =>
  User_Settings_Fields.findOne({ type: nameFor(kind) })?.settings ?? []

/** Rows that are no records have none. */
const nameFor = (kind: RecordKind | object) => (typeof kind === 'string' ? recordKinds[kind].customFields : undefined)
