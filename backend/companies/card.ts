/*
 * Serves the card of a single company: edits to its fields and staff, following, and the feed with
 * its contacts, deals and projects. Plain field edits go straight to `edit`. Two edits do more: a
 * change of the profile carries a new `voen` on to deals and projects, and a change of staff moves
 * contacts and then settles their order. Both read the company before they change it, because the
 * later steps need the earlier state.
 */
import { Contacts } from 'backend/contacts/kinds'
import { dealsOf } from 'backend/deals/deals'
import { Deals, Papers } from 'backend/deals/kinds'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import type { Kind } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { Projects } from 'backend/projects/kinds'
import { projectsOf } from 'backend/projects/projects'
import { countedOf, edit, follow, mustEdit, openRecord, tellEdit } from 'backend/record/cards'
import { employ } from 'backend/record/newRecords'
import type { Document } from 'live/selector'
import { visiblePart } from 'model/accounts/rights'
import { companyCardMethods, companyCardPublications, LinkedContact } from 'model/companies/companyCard'
import type { DealRecord } from 'model/deals/deals'
import { partOf } from 'model/platform/schema'
import { ClientCompanies } from './kinds'

export const companyCardAnswers = answers(companyCardMethods, {
  editCompanyName: (me, id, companyname) => edit(me, 'company', id, { companyname }),
  editCompanyContact: (me, id, changes, seen) => edit(me, 'company', id, changes, seen),
  editCompanyProfileOther(me, id, changes, seen) {
    // Has to be read before `edit`, since `passNumberOn` takes the new number from the table and
    // compares it with this one.
    const before = me.wants(ClientCompanies, id).voen
    edit(me, 'company', id, changes, seen)
    return passNumberOn(me, id, before)
  },
  // Releases, employs, then orders. Both rights are checked before anything moves, and the company
  // is kept as it was for `tellEdit`.
  editCompanyContactsArray(me, id, chosen, removed, added) {
    mustEdit(me, 'company', 'contacts')
    const before = me.needs('contacts', 'show').wants(ClientCompanies, id)
    // Whoever has left the company meanwhile, or is gone, needs no second farewell.
    const leaving = (removed ?? []).filter(contact => me.get(Contacts, contact)?.company === id)
    employ(me, leaving, null)
    employ(me, added, id)
    // Read again after both moves, so that the chosen order is laid over the present staff and not
    // over the list in `before`.
    const { contacts } = me.wants(ClientCompanies, id)
    me.change(ClientCompanies, id, { contacts: inOrderOf(chosen, contacts) })
    return tellEdit(me, 'company', before)
  },
  followThisCompany: (me, id) => follow(me, 'company', id, true),
  unFollowThisCompany: (me, id) => follow(me, 'company', id, false),
  getCompanyLeadCount: (me, id) => dealsOf(me, 'company', id).length,
})

export const companyCardFeeds = feeds(companyCardPublications, {
  // Contacts that `seenRecord` doesn't yield are left out, and the others are cut to the visible
  // fields of a `LinkedContact`. If the company itself can't be opened, its contacts are an empty
  // list.
  thisCompany(me, id) {
    const seen = openRecord(me, 'company', id)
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
  connectedLeadsCompany: (me, id, limit) => ({ connected_lead_company: dealsOf(me, 'company', id).slice(0, limit) }),
})

type Sale = Document & Pick<DealRecord, 'status' | 'voen'>

/**
 * Offers are printed with it, also those of deals that were closed before anybody knew it. What somebody has typed on a deal
 * himself stays, and so does what a deal was closed with.
 */
function passNumberOn(me: Me, id: string, before = ''): true {
  // An emptied number counts as `''`, so clearing it on the company also clears it on the records
  // that qualify below.
  const { voen = '' } = me.table(ClientCompanies).get(id)!
  // A record qualifies if the number has changed and the record has none or still has the old one.
  // When `'100'` becomes `'200'`, records with `''` or `'100'` qualify, while one with `'300'` was
  // typed by hand and stays.
  const isFormer = (number = '') => voen !== before && ['', before].includes(number)
  // A closed record is touched only if its paper exists and has no number; without a paper it
  // stays as it is.
  const lacksNumber = (paper?: Pick<Sale, 'voen'>) => !!paper && !paper.voen
  for (const kind of [Deals, Projects] as Kind<Sale>[])
    for (const record of me.table(kind).lookUp('company', id))
      if (isFormer(record.voen) && (record.status === null || lacksNumber(me.table(Papers).get(record._id))))
        me.backend.store.database.put(me.table(kind), { ...record, voen })
  return true
}

/** Those who were chosen take their places in the chosen order; everybody else keeps his. */
function inOrderOf(chosen: string[], ids: string[]): string[] {
  // With `ids` a, b, c, d and `chosen` d, b, the places of b and d are refilled in the order d, b,
  // which gives a, d, c, b. Chosen ids that aren't in `ids` are ignored and repeated ones count
  // once. `next` can't run dry as long as `ids` has no duplicates, since each placed id then has
  // exactly one place.
  const places = new Set(ids)
  const placed = new Set(chosen.filter(id => places.has(id)))
  const next = placed.values()
  return ids.map(id => (placed.has(id) ? next.next().value! : id))
}
