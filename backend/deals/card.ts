/*
 * Answers the changes made on the card of one deal and publishes that card with its contact,
 * company and counts. Changes of amount, currency, customer or other fields run inside
 * correctDeal, which gets the actual write as a callback; the name alone, the date and the
 * percentage go straight to edit. The feed reads the deal first, because the ids of the linked
 * records come from it.
 */
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import { seenRecord } from 'backend/platform/recordTables'
import { countedOf, edit, follow, mustEdit, openRecord, relink } from 'backend/record/cards'
import { mustKeepCurrency } from 'backend/record/payments'
import { removeRecord } from 'backend/record/removal'
import { mustBeOpen } from 'backend/staged/staged'
import { CallError } from 'live/CallError'
import { visiblePart } from 'model/accounts/rights'
import { DealCompany, DealContact, dealCardMethods, dealCardPublications, OpenDeal } from 'model/deals/dealCard'
import { partOf } from 'model/platform/schema'
import { offersOf } from './offers'
import { correctDeal, hasOffer } from './sale'

export const dealCardAnswers = answers(dealCardMethods, {
  editLeadName(me, leadname, id, budget, currency) {
    // A budget of 0 counts as a change of amount, since only undefined means that none was sent;
    // an empty currency counts as none.
    if (budget === undefined && !currency) return edit(me, 'deal', id, { leadname })
    const before = mustBeOpen(me.needs('deals', 'edit'), 'deal', id)
    // The budget of a deal follows the total of its newest offer, so a typed amount would
    // contradict it.
    if (hasOffer(me, id)) throw new CallError('currency_and_budget_only_edited_offer')
    // This needs the deal as it was before the change, for the project that it already belongs to.
    mustKeepCurrency(me, before.project_id, currency)
    // What was not sent is left out altogether: a budget of 0 becomes { leadname, budget: 0 }, a
    // missing one gives no budget key.
    const changes = { leadname, ...(budget !== undefined && { budget }), ...(currency && { currency }) }
    return correctDeal(me, id, () => edit(me, 'deal', id, changes))
  },
  editLeadCompany: (me, id, next, seen) => correctDeal(me, id, () => relink(me, 'deal', id, 'company', next, seen)),
  editLeadContact: (me, id, next, seen) => correctDeal(me, id, () => relink(me, 'deal', id, 'contacts', next, seen)),
  editLeadProfileOther: (me, id, changes, seen) => correctDeal(me, id, () => edit(me, 'deal', id, changes, seen)),
  editLeadDate(me, id, date) {
    mustEdit(me, 'deal', 'date')
    return edit(me, 'deal', id, { date })
  },
  editLeadPerc(me, id, percent) {
    mustEdit(me, 'deal', 'lead_perc')
    // Null becomes undefined here, while 0 stays 0.
    return edit(me, 'deal', id, { lead_perc: percent ?? undefined })
  },
  removeLead: (me, id) => removeRecord(me, 'deal', id),
  followThisLead: (me, id) => follow(me, 'deal', id, true),
  unFollowThisLead: (me, id) => follow(me, 'deal', id, false),
})

export const dealCardFeeds = feeds(dealCardPublications, {
  thisLead(me, id) {
    // Where this gives nothing, the three lookups below are skipped and the lists of deal, contact
    // and company get nothing to show.
    const seen = openRecord(me, 'deal', id)
    const contact = seen?.contacts ? seenRecord(me, 'contact', seen.contacts) : undefined
    const company = seen?.company ? seenRecord(me, 'company', seen.company) : undefined
    const project = seen?.project_id ? seenRecord(me, 'project', seen.project_id) : undefined
    // The keys after the spread replace those of the deal: project_id goes out only if the project
    // was found for this person, while hasProject still tells that there is one.
    return {
      this_lead: atMostOne(
        seen &&
          partOf(OpenDeal, {
            ...seen,
            project_id: project && seen.project_id,
            project_name: project?.projectname,
            hasOffer: hasOffer(me, id),
            offerCount: offersOf(me, id).length,
            hasProject: !!seen.project_id,
          }),
      ),
      this_lead_contact: atMostOne(contact && partOf(DealContact, visiblePart(me.rights, 'contacts', contact))),
      this_lead_company: atMostOne(company && partOf(DealCompany, visiblePart(me.rights, 'companies', company))),
      ...countedOf(me, 'deal', id),
    }
  },
})
