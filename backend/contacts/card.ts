/*
 * Serves the card of a single contact: edits, following, and the feed with its employer, deals and
 * projects. Field edits go straight to `edit`, while a change of employer goes through `employ`
 * and is then told with the contact as it was before.
 */
import { dealsOf } from 'backend/deals/deals'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { seenRecord } from 'backend/platform/recordTables'
import { projectsOf } from 'backend/projects/projects'
import { countedOf, edit, follow, mustEdit, openRecord, tellEdit } from 'backend/record/cards'
import { employ } from 'backend/record/newRecords'
import { visiblePart } from 'model/accounts/rights'
import { contactCardMethods, contactCardPublications, LinkedCompany } from 'model/contacts/contactCard'
import { partOf } from 'model/platform/schema'
import { Contacts } from './kinds'

export const contactCardAnswers = answers(contactCardMethods, {
  editContactName: (me, id, contactname) => edit(me, 'contact', id, { contactname }),
  editContactPhones: (me, id, changes, seen) => edit(me, 'contact', id, changes, seen),
  editContactProfileOther: (me, id, changes, seen) => edit(me, 'contact', id, changes, seen),
  // `companyId` is the new employer, or null to leave the present one; `seen` is the employer that
  // the person had on the screen.
  editContactCompanyName(me, id, companyId, seen) {
    mustEdit(me, 'contact', 'company')
    // Whoever works elsewhere by now has left the company that the person saw already.
    const before = me.wants(Contacts, id)
    // Somebody saw company A and removes it, but the contact has moved to B meanwhile: nothing is
    // changed and B stays. With a new company given, `seen` isn't compared and the move goes
    // ahead.
    if (companyId === null && before.company !== seen) return true
    employ(me.needs('companies', 'show'), [id], companyId)
    return tellEdit(me, 'contact', before)
  },
  followThisContact: (me, id) => follow(me, 'contact', id, true),
  unFollowThisContact: (me, id) => follow(me, 'contact', id, false),
  getContactLeadCount: (me, id) => dealsOf(me, 'contact', id).length,
})

export const contactCardFeeds = feeds(contactCardPublications, {
  thisContact(me, id) {
    const seen = openRecord(me, 'contact', id)
    // Stays undefined if the contact has no employer or `seenRecord` yields none; the feed then
    // has no company row, but the contact is still shown.
    const employer = seen?.company ? seenRecord(me, 'company', seen.company) : undefined
    return {
      this_contact: atMostOne(seen),
      this_contact_company: atMostOne(employer && partOf(LinkedCompany, visiblePart(me.rights, 'companies', employer))),
      this_contact_leads: dealsOf(me, 'contact', id),
      this_project_contact: projectsOf(me, 'contact', id),
      ...countedOf(me, 'contact', id),
    }
  },
  connectedLeadsContact: (me, id, limit) => ({ connected_lead_contact: dealsOf(me, 'contact', id).slice(0, limit) }),
})
