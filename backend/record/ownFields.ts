import type { Me } from 'backend/platform/me'
import { visibleCustomFields } from 'model/accounts/rights'
import type { CustomFieldDefinition, CustomFieldKind } from 'model/record/customFields'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { CustomFieldsOf } from './kinds'

const kindOf = Object.fromEntries(Object.values(recordKinds).map(kind => [kind.customFields, kind])) as Record<
  CustomFieldKind,
  (typeof recordKinds)[keyof typeof recordKinds]
>

/** The fields that the company gave to such records, as far as the person may see them. */
export const ownFieldsOf = (me: Me, kind: RecordKind): CustomFieldDefinition[] => {
  const { customFields } = recordKinds[kind]
  return (customFields && customFieldsOf(me, customFields)[0]?.settings) ?? []
}

/** A company's own fields of one kind of record, without those that the person's group may not see. */
export const customFieldsOf = (me: Me, type: CustomFieldKind) =>
  me.lookUp(CustomFieldsOf, 'type', type).map(document => ({
    ...document,
    settings: visibleCustomFields(me.rights, kindOf[type].module, document.settings),
  }))
