/*
 * Keeps the definitions of custom fields, and which user groups see them. Definitions lie in one
 * list per kind of record, visibility in the rights of each group, and the values in the records
 * themselves. Adding and editing change the list first and the flags after it. That order matters,
 * because `changeFields` asks for the right to the settings while `show` and `changeFlags` ask for
 * nothing. Deleting also clears the values out of the records.
 */
import { answers, feeds } from 'backend/platform/answers'
import { type Kind, UserGroups } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { lasting } from 'backend/platform/portions'
import { recordTables } from 'backend/platform/recordTables'
import { CustomFieldsOf } from 'backend/record/kinds'
import { CallError } from 'live/CallError'
import type { Document } from 'live/selector'
import { customFieldRight, modules } from 'model/accounts/rights'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { newId } from 'model/platform/ids'
import { fold } from 'model/platform/letters'
import type {
  CustomFieldDefinition,
  CustomFieldKind,
  CustomFieldOption,
  CustomFieldValues,
  CustomFieldVisibility,
} from 'model/record/customFields'
import { optionsOf } from 'model/record/customFieldValues'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { customFieldMethods, customFieldPublications } from 'model/salesSettings/customFieldMethods'

export const customFieldAnswers = answers(customFieldMethods, {
  addCustomField(me, kind, field, visibility) {
    // A field with the same id is replaced and moves to the end, so sending one twice does not
    // double it.
    changeFields(me, kind, fields => [...fields.filter(({ _id }) => _id !== field._id), field])
    return show(me, kind, field._id, visibility)
  },
  editCustomField(me, kind, id, { options, removed, ...changes }, visibility) {
    changeFields(me, kind, fields => {
      // A colleague may have deleted the field meanwhile. Refusing here also keeps `show` from
      // writing flags for a field that is gone.
      if (!fields.some(({ _id }) => _id === id)) throw new CallError(TolvanErrorReasons.noObjectFound)
      return fields.map(field => (field._id === id ? withOptions({ ...field, ...changes }, options, removed) : field))
    })
    return show(me, kind, id, visibility)
  },
  delete_user_custom_field: lasting('delete_user_custom_field', (me, id: string, kind: CustomFieldKind) => ({
    // The right is asked for before any record is looked through.
    changes: () => emptyings(me.needs('settings', 'show'), kind, id),
    last() {
      changeFields(me, kind, fields => fields.filter(({ _id }) => _id !== id))
      changeFlags(me, kind, flags => {
        // Takes the flag of this one field out and keeps the others, so no group is left with a
        // right to a field that is gone.
        const { [customFieldRight(id)]: _, ...others } = flags
        return others
      })
      return true
    },
  })),
})

export const customFieldFeeds = feeds(customFieldPublications, {
  fieldVisibility: (me, kind) => ({
    field_visibility: me
      .needs('settings', 'show')
      .find(UserGroups, {}, { sort: { name: 1 } })
      .map(({ _id, name, access }) => {
        const flags = access.find(({ type }) => type === typeOf(kind))?.fields ?? {}
        // The flags of built-in fields lie in the same object. Those of custom fields are told by
        // the ending of their key, and what stands before it is the id.
        const own = Object.entries(flags).filter(([key]) => key.endsWith(customFieldRight('')))
        const fields = own.map(([key, flag]) => [key.slice(0, -customFieldRight('').length), flag === 1])
        return { _id, name, fields: Object.fromEntries(fields) }
      }),
  }),
})

/**
 * The `!` counts on each custom field kind being named by some entry of `recordKinds`; a new one
 * has to be added there too.
 */
const recordsOf = (kind: CustomFieldKind) =>
  (Object.keys(recordKinds) as RecordKind[]).find(name => recordKinds[name].customFields === kind)!

/** What a group's rights call such records. */
const typeOf = (kind: CustomFieldKind) => modules[recordKinds[recordsOf(kind)].module]

function changeFields(
  me: Me,
  type: CustomFieldKind,
  change: (fields: CustomFieldDefinition[]) => CustomFieldDefinition[],
) {
  const [known] = me.needs('settings', 'show').lookUp(CustomFieldsOf, 'type', type)
  // Before the first field of a kind there is no record, so `change` starts from an empty list and
  // the result is inserted. If `change` throws, nothing has been written.
  const settings = change(known?.settings ?? [])
  if (known) me.change(CustomFieldsOf, known._id, { settings })
  else me.insert(CustomFieldsOf, { _id: newId(), type, settings })
}

/**
 * Options that a colleague has added since the dialog was opened stay. One that is taken out still says what records hold,
 * and comes back to them when its caption is typed again.
 */
function withOptions(
  field: CustomFieldDefinition,
  changed: CustomFieldOption[],
  removed: string[],
): CustomFieldDefinition {
  const options = optionsOf(field).map(option => {
    // What was sent wins over what is stored; an option that the dialog did not know stays as it
    // is.
    const now = changed.find(({ _id }) => _id === option._id) ?? option
    return removed.includes(option._id) ? { ...now, archive: true } : now
  })
  for (const option of changed) {
    if (options.some(({ _id }) => _id === option._id)) continue
    // With "Red" stored as `a` and archived, a new "Red" sent as `b` takes its place but keeps the
    // id `a`, so records that hold `a` show it again. Two new options with one caption become one
    // in the same way.
    const index = options.findIndex(({ name }) => fold(name) === fold(option.name))
    if (index < 0) options.push(option)
    else options[index] = { ...option, _id: options[index]!._id }
  }
  if (field.type === 'select') return { ...field, selects: options }
  return field.checkbox ? { ...field, checkbox: options } : field
}

type Flags = Record<string, 0 | 1>

/**
 * Goes through the groups and hands `change` a copy of their flags for this kind. A group without
 * an entry for the kind gets none.
 */
function changeFlags(me: Me, kind: CustomFieldKind, change: (flags: Flags, groupId: string) => Flags) {
  for (const { _id, access } of me.find(UserGroups))
    me.change(UserGroups, _id, {
      access: access.map(entry =>
        entry.type === typeOf(kind) ? { ...entry, fields: change({ ...entry.fields }, _id) } : entry,
      ),
    })
}

/** A group that came meanwhile, and was not in the dialog, does not see the field until somebody says so. */
function show(me: Me, kind: CustomFieldKind, id: string, { group_data }: CustomFieldVisibility): true {
  changeFlags(me, kind, (flags, groupId) => {
    const said = group_data.find(({ _id }) => _id === groupId)?.status
    // What the dialog says comes first, then the flag the group had, then 0. A 0 from the dialog
    // counts as said, since `??` passes over missing values alone.
    return { ...flags, [customFieldRight(id)]: said ?? flags[customFieldRight(id)] ?? 0 }
  })
  return true
}

/** What takes out all that was written into it, each from one record, also from those that the person does not see. */
function emptyings(me: Me, kind: CustomFieldKind, id: string): (() => void)[] {
  const records: Kind<WithFields> = recordTables[recordsOf(kind)]
  const table = me.table(records)
  const holds = (record: WithFields) => groupsOf(record).some(([, values]) => values?.some(({ _id }) => _id === id))
  // The ids are gathered at once, but each record is read when its turn comes, so changes made in
  // between are not overwritten with an older state.
  return [...table.idsOf(holds)].map(recordId => () => {
    const record = table.get(recordId)
    // Deleted since the ids were gathered.
    if (!record) return
    const left = groupsOf(record).map(([group, values]) => [group, values?.filter(({ _id }) => _id !== id)])
    // Put straight into the table, since the person's own view would leave out records hidden from
    // them.
    me.backend.store.database.put(table, { ...record, customFields: Object.fromEntries(left) })
  })
}

type WithFields = Document & { customFields?: CustomFieldValues }

/**
 * A record without custom fields counts as one without groups, and a group may have no values.
 */
const groupsOf = ({ customFields = {} }: WithFields) =>
  Object.entries(customFields) as [string, { _id: string }[] | undefined][]
