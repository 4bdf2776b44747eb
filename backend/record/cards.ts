import { answers, atMostOne, feeds } from 'backend/platform/answers'
import {
  ClientCompanies,
  Contacts,
  Deals,
  Files,
  type Guarded,
  type Kind,
  Notes,
  Projects,
  Tasks,
} from 'backend/platform/kinds'
import { forbidden, type Me } from 'backend/platform/me'
import { ownedBy, seesOwner } from 'backend/platform/owners'
import { prepareReachable } from 'backend/platform/reachable'
import { recordTables, seenRecord } from 'backend/platform/recordTables'
import type { Document } from 'live/selector'
import { canEdit, canSeeDealsOf, editablePart, type ModuleName, visiblePart } from 'model/accounts/rights'
import type { FileRecord } from 'model/files/fileRecords'
import { partOf } from 'model/platform/schema'
import {
  cardMethods,
  cardPublications,
  DealLine,
  LinkedCompany,
  LinkedContact,
  ProjectLine,
  RecordFile,
} from 'model/record/cardMethods'
import type { CustomFieldValues } from 'model/record/customFields'
import { mergeCustomFields } from 'model/record/customFieldValues'
import { type CustomerKind, type OwnerKind, recordKinds } from 'model/record/recordKinds'
import { employ } from './newRecords'

export const cardAnswers = answers(cardMethods, {
  editContactName: (me, id, contactname) => edit(me, 'contact', id, { contactname }),
  editCompanyName: (me, id, companyname) => edit(me, 'company', id, { companyname }),
  editContactPhones: (me, id, changes) => edit(me, 'contact', id, changes),
  editCompanyContact: (me, id, changes) => edit(me, 'company', id, changes),
  editContactProfileOther: (me, id, changes) => edit(me, 'contact', id, changes),
  editCompanyProfileOther: (me, id, changes) => edit(me, 'company', id, changes),

  editContactCompanyName(me, id, companyId, seen) {
    mustEdit(me, 'contact', 'company')
    // Whoever works elsewhere by now has left the company that the person saw already.
    if (companyId === null && me.wants(Contacts, id).company !== seen) return true
    return employ(me.needs('companies', 'show'), id, companyId)
  },
  editCompanyContactsArray(me, id, chosen, removed, added) {
    mustEdit(me, 'company', 'contacts')
    me.needs('contacts', 'show').wants(ClientCompanies, id)
    // Whoever has left the company meanwhile, or is gone, needs no second farewell.
    for (const contact of removed ?? []) if (me.get(Contacts, contact)?.company === id) employ(me, contact, null)
    for (const contact of added) employ(me, contact, id)
    const { contacts } = me.wants(ClientCompanies, id)
    return me.change(ClientCompanies, id, { contacts: inOrderOf(chosen, contacts) })
  },

  followThisContact: (me, id) => follow(me, 'contact', id, true),
  unFollowThisContact: (me, id) => follow(me, 'contact', id, false),
  followThisCompany: (me, id) => follow(me, 'company', id, true),
  unFollowThisCompany: (me, id) => follow(me, 'company', id, false),

  getContactLeadCount: (me, id) => dealsOf(me, 'contact', id).length,
  getCompanyLeadCount: (me, id) => dealsOf(me, 'company', id).length,
})

export const cardFeeds = feeds(cardPublications, {
  thisContact(me, id) {
    const contact = me.needs('contacts', 'show').get(Contacts, id)
    const seen = contact && visiblePart(me.rights, 'contacts', contact)
    const employer = seen?.company ? seenRecord(me, 'company', seen.company) : undefined
    return {
      this_contact: atMostOne(seen),
      this_contact_company: atMostOne(employer && partOf(LinkedCompany, employer)),
      this_contact_leads: dealsOf(me, 'contact', id),
      this_project_contact: projectsOf(me, 'contact', id),
      ...countedOf(me, 'contact', id),
    }
  },
  thisCompany(me, id) {
    const company = me.needs('companies', 'show').get(ClientCompanies, id)
    const seen = company && visiblePart(me.rights, 'companies', company)
    return {
      this_company: atMostOne(seen),
      this_company_contacts: (seen?.contacts ?? [])
        .flatMap(contact => seenRecord(me, 'contact', contact) ?? [])
        .map(contact => partOf(LinkedContact, visiblePart(me.rights, 'contacts', contact))),
      this_company_leads: dealsOf(me, 'company', id),
      this_project_company: projectsOf(me, 'company', id),
      ...countedOf(me, 'company', id),
    }
  },
  connectedLeadsContact: (me, id, limit) => ({ connected_lead_contact: dealsOf(me, 'contact', id).slice(0, limit) }),
  connectedLeadsCompany: (me, id, limit) => ({ connected_lead_company: dealsOf(me, 'company', id).slice(0, limit) }),
  recordFiles(me, record, id) {
    const notes = ownedBy(me, record, id, Notes)
    const tasks = me.can('tasks', 'show') ? ownedBy(me, record, id, Tasks) : []
    const files = [tasks, notes].flatMap(owners => [
      ...owners.flatMap(({ files }) => files),
      ...owners.flatMap(({ images }) => images),
    ])
    return { record_files: files.flatMap(file => me.get(Files, file) ?? []).map(fileLine) }
  },
})

const fileLine = (file: FileRecord) => ({ ...partOf(RecordFile, file), type: file.versions.original?.type })

// Changes

interface Editable extends Document, Guarded {
  customFields: CustomFieldValues
  publicData: boolean
}
const editable = (record: OwnerKind): Kind<Editable> => recordTables[record]

/** Saves what the person may change of what was sent; what he does not see stays as it is. */
function edit(me: Me, record: OwnerKind, id: string, changes: object): true {
  const { module } = recordKinds[record]
  const { rights } = me.needs(module, 'edit')
  const allowed: Partial<Editable> = editablePart(rights, module, prepareReachable(changes))
  const { customFields, groupId } = allowed
  const stored = me.wants(editable(record), id)
  return me.change(editable(record), id, {
    ...allowed,
    ...(customFields && { customFields: mergeCustomFields(stored.customFields, customFields) }),
    ...(groupId && { publicData: groupId === 'none' }),
  })
}

function mustEdit(me: Me, record: OwnerKind, field: string) {
  if (!canEdit(me.rights, recordKinds[record].module, field)) throw forbidden()
}

function follow(me: Me, record: OwnerKind, id: string, follows: boolean): true {
  const { followers = [] } = me.needs(recordKinds[record].module, 'show').wants(editable(record), id)
  const others = followers.filter(follower => follower !== me.id)
  return me.change(editable(record), id, { followers: follows ? [...others, me.id] : others })
}

/** Those who were chosen take their places in the chosen order; everybody else keeps his. */
function inOrderOf(chosen: string[], ids: string[]): string[] {
  const next = new Set(chosen.filter(id => ids.includes(id))).values()
  return ids.map(id => (chosen.includes(id) ? next.next().value! : id))
}

// What hangs on a record

function countedOf(me: Me, record: OwnerKind, id: string) {
  const tasks = me.can('tasks', 'show') ? ownedBy(me, record, id, Tasks) : []
  const idOnly = ({ _id }: Document) => ({ _id })
  return {
    note_count_profile: ownedBy(me, record, id, Notes).map(idOnly),
    task_count_profile: tasks.filter(({ done }) => !done).map(idOnly),
  }
}

/** Under which deals and projects name their customer. */
const customerField = { contact: 'contacts', company: 'company' } as const

const states = [null, true, false]

interface Staged extends Document {
  status?: boolean | null
  createdAt: Date
}

/** Open ones, then those that went well, then the others; the newest first. */
function stagedOf<Doc extends Staged>(me: Me, record: CustomerKind, id: string, kind: Kind<Doc>, module: ModuleName) {
  if (!seesOwner(me, record, id) || !me.can(module, 'show')) return []
  const place = ({ status = null }: Doc) => states.indexOf(status)
  return me
    .lookUp(kind, customerField[record], id)
    .sort((a, b) => place(a) - place(b) || b.createdAt.getTime() - a.createdAt.getTime())
    .map(document => visiblePart(me.rights, module, document))
}

const dealsOf = (me: Me, record: CustomerKind, id: string) =>
  canSeeDealsOf(me.rights, recordKinds[record].module)
    ? stagedOf(me, record, id, Deals, 'deals').map(deal => partOf(DealLine, deal))
    : []

const projectsOf = (me: Me, record: CustomerKind, id: string) =>
  stagedOf(me, record, id, Projects, 'projects').map(project => partOf(ProjectLine, project))
