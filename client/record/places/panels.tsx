/*
 * Describes the panels and fields that forms of places have in common, as data that the form hook
 * and the panels read. A `path` with a dot, such as `contactPerson.name`, stands for a value
 * inside a group of the record. The `id` is separate from it, and a suffix keeps the ids apart
 * where the same panel is used twice.
 */
import { Switch } from '@mantine/core'
import { type TextKey, t } from 'client/platform/texts'
import type { DictionaryName } from 'client/record/fields/choices'
import type { Field } from 'client/record/fields/field'
import { DictionarySelect, GroupSelect, PersonSelect } from 'client/record/fields/selects'
import type { PlacePanel } from './placeSpec'

/**
 * The keys are the paths in the record. A panel has only those named in `ids`, in the order given
 * there.
 */
const reachFields = {
  name: { label: 'suppliername', isRequired: true, isWide: true },
  code: { label: 'suppliercode' },
  phone: { label: 'profile.phone' },
  email: { label: 'profile.email', isWide: true },
  address: { label: 'company.unvan', isWide: true },
  note: { label: 'note', isLong: true, isWide: true },
} satisfies Record<string, Omit<Field, 'path'>>

/** What it is called and where one finds it; `ids` says which of the fields it has. */
export const reachPanel = (title: TextKey, ids: Partial<Record<keyof typeof reachFields, string>>): PlacePanel => ({
  title,
  fields: Object.entries(ids).map(([path, id]) => ({ path, id, ...reachFields[path as keyof typeof ids] })),
})

/** Whom one asks there. */
export const contactPanel = (suffix = ''): PlacePanel => ({
  title: 'relatedContact',
  fields: [
    { path: 'contactPerson.name', id: `cpname${suffix}`, label: 'company.contactad', isWide: true },
    { path: 'contactPerson.phone', id: `cpphone${suffix}`, label: 'profile.phone' },
    { path: 'contactPerson.email', id: `cpemail${suffix}`, label: 'profile.email' },
    { path: 'contactPerson.note', id: `cpnote${suffix}`, label: 'note', isLong: true, isWide: true },
  ],
})

/** The company calls its bank details otherwise than the firms and suppliers do. */
export const bankFields = (
  names: readonly [name: string, voen: string, code: string, settlement: string, correspondent: string, swift: string],
): Field[] => {
  // Paired with `names` by position, so the order of both must agree. In `bankPanel` the fourth
  // id, `hhAccount`, goes with `settleAccount` and gets the path `bankRequisite.settleAccount`.
  const ids = ['bankname', 'bankvoen', 'bankcode', 'hhAccount', 'mAccount', 'swift'] as const
  return ids.map((id, index) => ({
    path: `bankRequisite.${names[index]}`,
    id,
    label: id,
    isWide: id !== 'bankvoen' && id !== 'bankcode',
  }))
}

/**
 * The names come in the order name, voen, code, settlement, correspondent, swift; swapping two
 * would store one detail under the path of another.
 */
export const bankPanel: PlacePanel = {
  title: 'bankProperties',
  isFolded: true,
  fields: bankFields(['name', 'voen', 'bankcode', 'settleAccount', 'rAccount', 'swift']),
}

/** Who looks after it, and who can see it. */
export const peoplePanel = (suffix = ''): PlacePanel => ({
  title: 'other',
  fields: [
    {
      path: 'responsibleUser',
      id: `responsibleUser${suffix}`,
      label: 'contact.cavabdeh',
      isWide: true,
      // The props of the form are spread last, so they win over a prop of the same name set here.
      input: field => <PersonSelect prompt={{ value: '', label: t('contact.cavabdeh_sec') }} {...field} />,
    },
    {
      path: 'groupId',
      id: `groupId${suffix}`,
      label: 'lead.kimgorebiler',
      isWide: true,
      start: 'none',
      input: field => <GroupSelect {...field} />,
    },
  ],
})

/** Whether people may still choose it. */
export const activeField = (id: string): Field => ({
  path: 'settings.active',
  id,
  label: 'product.statusActive',
  isWide: true,
  start: true,
  // Only a real `true` shows as on; a missing value shows as off, although a new place starts with
  // `true`.
  input: ({ id, value, onChange }) => (
    <Switch id={id} label={t('product.statusActive')} checked={value === true} onChange={onChange} />
  ),
})

/** One of the lists that the service keeps, where "none" stands for no choice. */
export const typeField = (path: string, of: DictionaryName, label: TextKey, id: string): Field => ({
  path,
  id,
  label,
  start: 'none',
  typed: { of: (stored = 'none') => stored, means: chosen => chosen },
  // The select holds "none" where nothing is stored, as `typed.of` puts it in for undefined;
  // `means` passes the choice on unchanged, so "none" itself is what gets sent.
  input: field => <DictionarySelect of={of} label={t(label)} {...field} />,
})
