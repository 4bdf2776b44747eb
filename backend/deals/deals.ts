/*
 * Joins the answers and feeds of the card, the list and new deals into one set each, and adds
 * moving, closing and reopening. A change of status is stored first and settled afterwards, and a
 * deal that is won may go on to open a project. The helpers at the end collect the sales of a
 * customer, for his card and for the search of names.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { answers, feeds, slow } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { openProject } from 'backend/projects/fromDeal'
import { projectsOf } from 'backend/projects/projects'
import { stagedOf } from 'backend/record/cards'
import { isNameOf, suggestions } from 'backend/record/pickers'
import { changeFailure, close, moveTo, reopen } from 'backend/staged/staged'
import { canSeeDealsOf } from 'model/accounts/rights'
import { DealLine, DealNameRow, dealMethods, dealPublications } from 'model/deals/dealMethods'
import { partOf } from 'model/platform/schema'
import { type CustomerKind, recordKinds } from 'model/record/recordKinds'
import { dealCardAnswers, dealCardFeeds } from './card'
import { dealListAnswers, dealListFeeds } from './dealList'
import { Deals, Offers } from './kinds'
import { newDealAnswers } from './newDeal'
import { replaceGonePlaces } from './offers'
import { remainsOf } from './remains'
import { settleDeal } from './settle'

/**
 * The spreads stand first, so a method written below would replace one of the same name from them.
 */
export const dealAnswers = answers(dealMethods, {
  ...dealCardAnswers,
  ...newDealAnswers,
  ...dealListAnswers,
  checkLeadIdandName: (me, id, name) => isNameOf(me, 'deal', id, name),
  // This move and the two below end in moveTo and differ in what they hand over: here the pipeline
  // and from, next only the stage, then the stage with an order.
  editLeadPipeline: (me, { pipe, line }, id, from) => moveTo(me, 'deal', id, line, { pipe, from }),
  editPipelineWithClick: (me, id, line) => moveTo(me, 'deal', id, line),
  changeLeadLine: (me, id, line, order) => moveTo(me, 'deal', id, line, { order }),
  changeLeadStatusCompleted(me, id, endDay, project) {
    // Earlier versions left stores in its offers that were gone.
    replaceGonePlaces(me, me.table(Offers).lookUp('lead', id))
    // The places have to be replaced before this: replaceGonePlaces passes over offers whose deal
    // is no longer open.
    close(me, 'deal', id, { status: true, endDay })
    // It gets only the id, so the new status must be stored by now; the failed and the reopened
    // deal keep the same order.
    settleDeal(me, id)
    // Opening the project comes last, and its result is the answer; without a project the answer
    // is true.
    return project ? openProject(me, id, project) : true
  },
  changeLeadStatusFailed(me, id, fail_reason, fail_desc, isEdit) {
    // A new reason for a failure leaves the status as it is, so neither close nor settleDeal runs.
    if (isEdit) return changeFailure(me, 'deal', id, fail_reason, fail_desc)
    close(me, 'deal', id, { status: false, fail_reason, fail_desc })
    return settleDeal(me, id)
  },
  changeLeadStatusBack(me, id, seen) {
    reopen(me, 'deal', id, seen)
    return settleDeal(me, id)
  },
  namesOfSales: slow(async (me, ids) => {
    // A project is mostly called as its deal.
    const names = new Set<string>()
    for (const id of ids) {
      // This calls the function at the end, not this method again: a key of an object is no name
      // in its scope.
      for (const name of namesOfSales(me, id)) names.add(name)
      // Each of them may have bought a thousand times, and others want to be served.
      await nextTurn()
    }
    // Each name comes once, in the order in which it was first met, also when several customers
    // share it.
    return [...names]
  }),
})

export const dealFeeds = feeds(dealPublications, {
  ...dealListFeeds,
  ...dealCardFeeds,
  // The remains of all the deals asked for come as one flat list, in the order of the ids.
  leadRemains: (me, ids) => ({ lead_remains: ids.flatMap(id => remainsOf(me, id)) }),
  leadNamesOnly: (me, typed) => ({
    lead_names: suggestions(me, 'deal', typed).map(deal => partOf(DealNameRow, deal)),
  }),
})

/** The deals of a customer, as his card shows them. */
export const dealsOf = (me: Me, record: CustomerKind, id: string) =>
  canSeeDealsOf(me.rights, recordKinds[record].module)
    ? stagedOf(me, record, id, Deals, 'deals').map(deal => partOf(DealLine, deal))
    : []

/** The deals and projects that the person sees on the card of a contact or a company. */
const namesOfSales = (me: Me, id: string) =>
  (['contact', 'company'] as const).flatMap(kind => [
    ...dealsOf(me, kind, id).map(({ leadname }) => leadname),
    ...projectsOf(me, kind, id).map(({ projectname }) => projectname),
  ])
