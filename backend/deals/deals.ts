import { answers, feeds } from 'backend/platform/answers'
import { Deals } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { stagedOf } from 'backend/record/cards'
import { isNameOf, suggestions } from 'backend/record/pickers'
import { canSeeDealsOf } from 'model/accounts/rights'
import { DealLine, DealNameRow, dealMethods, dealPublications } from 'model/deals/dealMethods'
import { partOf } from 'model/platform/schema'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'

export const dealAnswers = answers(dealMethods, {
  checkLeadIdandName: (me, id, name) => isNameOf(me, 'deal', id, name),
})

export const dealFeeds = feeds(dealPublications, {
  leadNamesOnly: (me, typed) => ({
    lead_names: suggestions(me, 'deal', typed).map(deal => partOf(DealNameRow, deal)),
  }),
})

/** The deals of a customer, as his card shows them. */
export const dealsOf = (me: Me, record: CustomerKind, id: string) =>
  canSeeDealsOf(me.rights, recordKinds[record].module)
    ? stagedOf(me, record, id, Deals, 'deals').map(deal => partOf(DealLine, deal))
    : []
