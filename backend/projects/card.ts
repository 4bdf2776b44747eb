/*
 * Answers the calls made from the card of a project and feeds the card itself. Edits of budget,
 * company, contact and other details run inside correctProject, while starting and stopping write
 * the days themselves and then report the change through happened. Sums of money and the deals of
 * the project are read from whole tables, whoever may see the single records; for the sums, the
 * hidden fields of the project then decide what the person learns.
 */
import { Deals } from 'backend/deals/kinds'
import { correctProject, hasOffer } from 'backend/deals/sale'
import { Expenses, Incomes } from 'backend/finance/kinds'
import { answers, atMostOne, feeds } from 'backend/platform/answers'
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { countedOf, edit, follow, mustEdit, openRecord, relink } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { mustKeepCurrency } from 'backend/record/payments'
import { removeRecord } from 'backend/record/removal'
import { moveTo, mustBeOpen } from 'backend/staged/staged'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { isHidden, visiblePart } from 'model/accounts/rights'
import { DealCompany, DealContact } from 'model/deals/dealCard'
import { owedOf, sumsOf } from 'model/finance/money'
import { readDate, splitDateRange } from 'model/platform/dates'
import { TolvanErrorReasons } from 'model/platform/errorReasons'
import { partOf } from 'model/platform/schema'
import { projectCardMethods, projectCardPublications } from 'model/projects/projectCard'
import type { ProjectRecord } from 'model/projects/projects'
import { Projects } from './kinds'

export const projectCardAnswers = answers(projectCardMethods, {
  editProjectName(me, projectname, id, budget, currency) {
    // A new name alone touches no money, so it skips the checks below.
    if (budget === undefined && !currency) return edit(me, 'project', id, { projectname })
    const before = mustBeOpen(me.needs('projects', 'edit'), 'project', id)
    // An offer on any deal of the project closes budget and currency here.
    if (isOffered(me, id)) throw new CallError('currency_and_budget_only_edited_offer')
    mustKeepCurrency(me, id, currency)
    // The deals have to share a new currency with their project. Sending the present one again is
    // no change and passes.
    if (currency && currency !== before.currency && dealsOf(me, id).some(deal => deal.currency !== currency))
      throw new CallError('project.currencyOfDeal')
    // A budget of 0 is a value and is kept, hence the test against undefined; an empty currency is
    // left out.
    const changes = { projectname, ...(budget !== undefined && { budget }), ...(currency && { currency }) }
    return correctProject(me, id, () => edit(me, 'project', id, changes))
  },
  editProjectCompany: (me, id, next, seen) =>
    correctProject(me, id, () => relink(me, 'project', id, 'company', next, seen)),
  editProjectContact: (me, id, next, seen) =>
    correctProject(me, id, () => relink(me, 'project', id, 'contacts', next, seen)),
  editProjectProfileOther: (me, id, changes, seen) =>
    correctProject(me, id, () => edit(me, 'project', id, changes, seen)),
  editProjectPerc: (me, id, percent) => edit(me, 'project', id, { project_perc: percent ?? undefined }),
  // Without a stage the project starts where it stands, as the empty line skips the move at the
  // end.
  startThisProject(me, id, days, [line, order] = ['', []]) {
    mustEdit(me, 'project', 'line')
    const before = mustBeOpen(me, 'project', id)
    const [startDate, endDate] = splitDateRange(days.trim()).map(day => readDate(day))
    // Both days must be readable and in order; the same day twice is a valid period.
    if (!startDate || !endDate || startDate > endDate) throw new CallError('project.wrongPeriod')
    // A repeated start ends here, so nothing is changed or reported twice. A call without a stage
    // counts as the same one; other days or another stage are refused.
    if (before.started) {
      // Whose answer got lost on the way sends the same again.
      if (isSame({ ...before, startDate, endDate, line: line || before.line }, before)) return true
      throw new CallError(TolvanErrorReasons.alreadyStarted)
    }
    me.change(Projects, id, { started: true, startDate, endDate })
    // The record is read again after the change, so that the report carries the new days.
    happened(me, { type: 'project', action: 'edit', record: me.wants(Projects, id) })
    return line ? moveTo(me, 'project', id, line, { order }) : true
  },
  stopThisProject(me, id): true {
    mustEdit(me, 'project', 'line')
    // Stopping twice is no error. Going on would find no days any more and pass on formerDays as
    // undefined.
    if (!mustBeOpen(me, 'project', id).started) return true
    const { startDate, endDate } = me.wants(Projects, id)
    const formerDays: ProjectRecord['formerDays'] = startDate && endDate && [startDate, endDate]
    me.change(Projects, id, { started: false, startDate: undefined, endDate: undefined, formerDays })
    happened(me, { type: 'project', action: 'edit', record: me.wants(Projects, id) })
    return true
  },
  checkPaymentStatus(me, id) {
    // Income in other currencies than that of the project is left out; a project without a
    // currency takes the tenant's.
    const { budget, currency = me.tenant.currency } = me.needs('projects', 'show').wants(Projects, id)
    // The answer 0 also stands for "nothing owed", so a hidden debt does not show.
    if (isHidden(me.rights, 'projects', 'debt')) return 0
    return owedOf(budget, moneyOf(me, Incomes, id)[currency] ?? 0) > 0 ? 1 : 0
  },
  removeProject: (me, id) => removeRecord(me, 'project', id),
  followThisProject: (me, id) => follow(me, 'project', id, true),
  unFollowThisProject: (me, id) => follow(me, 'project', id, false),
})

/** Whoever may see the single ones: the project has cost or earned as much all the same. */
const moneyOf = (me: Me, kind: typeof Incomes | typeof Expenses, id: string) =>
  sumsOf(me.table(kind as typeof Incomes).lookUp('project', id))

/** Those that are paid through the project, whoever may see them. */
const dealsOf = (me: Me, id: string) => me.table(Deals).lookUp('project_id', id)
const isOffered = (me: Me, id: string) => dealsOf(me, id).some(deal => hasOffer(me, deal._id))

export const projectCardFeeds = feeds(projectCardPublications, {
  thisProject(me, id) {
    const seen = openRecord(me, 'project', id)
    // Contact and company go through seenRecord and are then cut to their visible part, unlike the
    // sums, which cover all records of the project.
    const contact = seen?.contacts ? seenRecord(me, 'contact', seen.contacts) : undefined
    const company = seen?.company ? seenRecord(me, 'company', seen.company) : undefined
    // Where a field is hidden, the spread below gets false and adds nothing, so the sum is missing
    // from the card, not 0.
    const shows = (field: string) => !isHidden(me.rights, 'projects', field)
    return {
      this_project: atMostOne(
        seen && {
          ...seen,
          ...(shows('paid') && { payments: moneyOf(me, Incomes, id) }),
          ...(shows('expense') && { expenses: moneyOf(me, Expenses, id) }),
          hasOffer: isOffered(me, id),
        },
      ),
      this_project_contact: atMostOne(contact && partOf(DealContact, visiblePart(me.rights, 'contacts', contact))),
      this_project_company: atMostOne(company && partOf(DealCompany, visiblePart(me.rights, 'companies', company))),
      ...countedOf(me, 'project', id),
    }
  },
})
