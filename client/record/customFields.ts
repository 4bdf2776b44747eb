import { User_Settings_Fields } from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import type { CustomFieldDefinition } from 'model/record/customFields'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'

/** The fields that the company gave to records of this kind, as far as the person may see them. */
export function useCustomFields(kind: RecordKind | undefined): {
  ready: boolean
  definitions: CustomFieldDefinition[]
} {
  const { ready, docs } = useSubscription(!!kind && 'fieldsSettingsData', nameFor(kind))
  return { ready, definitions: docs[0]?.settings ?? [] }
}

/** The same outside a component, once `useCustomFields` has brought them. */
export const customFieldsOf = (kind: RecordKind | undefined): CustomFieldDefinition[] =>
  User_Settings_Fields.findOne({ type: nameFor(kind) })?.settings ?? []

/** Rows that are no records have none. */
const nameFor = (kind: RecordKind | undefined) => kind && recordKinds[kind].customFields
