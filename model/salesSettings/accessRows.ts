import { access_fields } from 'model/accounts/accessFields'
import type { GroupAccessEntry } from 'model/accounts/groupAccess'
import { customFieldRight, modules } from 'model/accounts/rights'
import type { CustomFieldDefinition, CustomFieldSettings } from 'model/record/customFields'
import type { KindFacts } from 'model/record/kindFacts'
import { recordKinds } from 'model/record/recordKinds'

type Flags = GroupAccessEntry['actions']

/** The kind of record that an entry is about. */
export const kindOfAccess = (type: string): KindFacts | undefined =>
  Object.values(recordKinds).find(({ module }) => modules[module] === type)

/** The fields that the company has given to the records of one entry. */
export function ownFieldsOfAccess(all: readonly CustomFieldSettings[], type: string): CustomFieldDefinition[] {
  const kind = kindOfAccess(type)
  return all.find(settings => kind?.customFields && settings.type === kind.customFields)?.settings ?? []
}

/**
 * Everything that there is to grant, with what a group has of it: also what is younger than the group. Without stored
 * rights, what a new group starts with.
 */
export function accessRows(
  ownFields: readonly CustomFieldSettings[],
  stored?: readonly GroupAccessEntry[],
): GroupAccessEntry[] {
  // The ticks themselves, not what comes of them: whoever is shown nothing for a day may edit again afterwards.
  const laid = (flags: Flags, ticks: Flags = {}): Flags =>
    stored ? Object.fromEntries(Object.keys(flags).map(key => [key, ticks[key] === 1 ? 1 : 0])) : flags

  return access_fields.map(({ _id, type, actions, fields }) => {
    const own = ownFieldsOfAccess(ownFields, type).map(field => [customFieldRight(field._id), 1 as const])
    const entry = stored?.find(entry => entry.type === type)
    return {
      _id,
      type,
      actions: laid(actions, entry?.actions),
      ...(fields && { fields: laid({ ...fields, ...Object.fromEntries(own) }, entry?.fields) }),
    }
  })
}

/** Only the ticks that somebody has changed, so that what a colleague grants meanwhile stays. */
export function changedAccess(
  before: readonly GroupAccessEntry[],
  after: readonly GroupAccessEntry[],
): GroupAccessEntry[] {
  const changed = (from: Flags = {}, to: Flags = {}): Flags =>
    Object.fromEntries(Object.entries(to).filter(([key, flag]) => from[key] !== flag))
  return after.flatMap((entry, index) => {
    const actions = changed(before[index]?.actions, entry.actions)
    const fields = changed(before[index]?.fields, entry.fields)
    const isSame = Object.keys(actions).length + Object.keys(fields).length === 0
    return isSame ? [] : { ...entry, actions, ...(entry.fields && { fields }) }
  })
}

/** The rights of a group with such changes. */
export const withChanges = (access: readonly GroupAccessEntry[], changes: readonly GroupAccessEntry[]) =>
  access.map(entry => {
    const changed = changes.find(({ type }) => type === entry.type)
    if (!changed) return entry
    const { actions, fields } = entry
    return {
      ...entry,
      actions: { ...actions, ...changed.actions },
      ...(fields && { fields: { ...fields, ...changed.fields } }),
    }
  })
