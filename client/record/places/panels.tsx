import { t } from 'client/platform/texts'
import { GroupSelect, PersonSelect } from 'client/record/fields/selects'
import type { PlacePanel } from './placeSpec'

/** Whom one asks there. */
export const contactPanel = (suffix = ''): PlacePanel => ({
  title: 'relatedContact',
  fields: [
    { path: 'contactPerson.name', id: `cpname${suffix}`, label: 'company.contactad' },
    { path: 'contactPerson.phone', id: `cpphone${suffix}`, label: 'profile.phone' },
    { path: 'contactPerson.email', id: `cpemail${suffix}`, label: 'profile.email' },
    { path: 'contactPerson.note', id: `cpnote${suffix}`, label: 'note', isLong: true },
  ],
})

export const bankPanel: PlacePanel = {
  title: 'bankProperties',
  isFolded: true,
  fields: [
    { path: 'bankRequisite.name', id: 'bankname', label: 'bankname' },
    { path: 'bankRequisite.voen', id: 'bankvoen', label: 'bankvoen' },
    { path: 'bankRequisite.settleAccount', id: 'hhAccount', label: 'hhAccount' },
    { path: 'bankRequisite.rAccount', id: 'mAccount', label: 'mAccount' },
    { path: 'bankRequisite.bankcode', id: 'bankcode', label: 'bankcode' },
    { path: 'bankRequisite.swift', id: 'swift', label: 'swift' },
  ],
}

/** Who looks after it, and who can see it. */
export const peoplePanel = (suffix = ''): PlacePanel => ({
  title: 'other',
  fields: [
    {
      path: 'responsibleUser',
      id: `responsibleUser${suffix}`,
      label: 'contact.cavabdeh',
      input: field => <PersonSelect prompt={{ value: '', label: t('contact.cavabdeh_sec') }} {...field} />,
    },
    {
      path: 'groupId',
      id: `groupId${suffix}`,
      label: 'lead.kimgorebiler',
      start: 'none',
      input: field => <GroupSelect {...field} />,
    },
  ],
})
