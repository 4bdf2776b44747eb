/*
 * Builds the search controls that deals and projects have in common, once for each kind, with ids,
 * labels and ticks that differ a little between them. The controls come in two lists, `first` and
 * `last`, so that whoever puts a whole form together can place others between and after them. A
 * control turns what is typed into a piece of the search criteria, and some look at what another
 * one holds to decide whether they take part.
 */
import { group, may, person, reason, status, ticked } from 'client/record/search/commonControls'
import { choice, days, type Entry, from, numberIn, numbers, record, tags, text } from 'client/record/search/controls'

/** Has it been paid, or is something owed? In a panel the sums come out when there are some. */
const money = (kind: 'deals' | 'projects') => {
  // One tick governs all four controls below: the two choices and the two ranges.
  const needs = ticked(kind, 'budget')
  // Makes a pair: a choice of whether there is such a sum, then the range of the sum itself. `key`
  // and `id` differ for payments, where the criterion is `paid` but the fields are
  // `payment_status`, `lead_paymentStart` and `lead_paymentEnd`.
  const sum = (
    key: 'paid' | 'debt',
    status: 'paymentStatus' | 'debtStatus',
    id: 'payment' | 'debt',
    entries: Entry[],
  ) => [
    choice(status, `${id}_status`, id, {
      prompt: ['none', 'lead.status_sec'],
      entries,
      // The prompt's value `none` adds no criterion. Otherwise the text becomes a boolean: `true`
      // gives `{ paymentStatus: true }` and `false` gives `{ paymentStatus: false }`.
      read: held => (held === 'none' ? {} : { [status]: held === 'true' }),
      absent: {},
      hosts: ['panel'],
      needs,
    }),
    numbers(key, id, id, {
      names: [`lead_${id}Start`, `lead_${id}End`],
      needs,
      // The choice above is for the panel alone, so on the page the range cannot wait for it. What
      // is compared here is the text `true`, not the boolean that `read` makes of it.
      when: (values, { host }) => host === 'page' || values[status] === 'true',
    }),
  ]
  return [
    ...sum('paid', 'paymentStatus', 'payment', [
      ['true', 'hasPayment'],
      ['false', 'noPayment'],
    ]),
    ...sum('debt', 'debtStatus', 'debt', [
      ['true', 'hasDebt'],
      ['false', 'noDebt'],
    ]),
  ]
}

/**
 * The keys are the values of the task choice. In MongoDB `$in` with null also finds records that
 * lack the field, so a record that never had a count is found under `false` together with those
 * that have 0.
 */
export const taskCriteria: Record<string, object> = {
  true: { task_count: { $exists: true, $gt: 0 } },
  false: { task_count: { $in: [null, 0] } },
  overdue: { task_overdue: true },
}

/** An empty bound of a budget is an empty text. */
const budgetIn = (typed: string) => (Number.isNaN(numberIn(typed)) ? '' : numberIn(typed))

/** What deals and projects are both searched by, in two parts: deals have more between and after them. */
const ofDealsAndProjects = (kind: 'deals' | 'projects') => ({
  first: [
    // Each of the two follows the tick of the other, as groups have been set up.
    record('company', 'company_name', 'lead.sirket_ad', { of: 'company', needs: ticked(kind, 'contacts') }),
    record('contacts', 'contact_name_search_table', 'lead.elaqe_ad', { of: 'contact', needs: ticked(kind, 'company') }),
    text('voen', 'voen', 'sms.company_voen', { absent: {} }),
    numbers('budget_start', 'budget', 'lead.budce', {
      names: ['lead_budgetStart', 'lead_budgetEnd'],
      read: from('budget_start', 'budget_end', budgetIn),
    }),
    ...money(kind),
    choice('status', 'lead_status', kind === 'deals' ? 'lead.lead_status' : 'lead.status', {
      ...status,
      isListOnly: true,
    }),
    choice('fail_reason', 'fail_reason_search', 'lead.ugursuzluq_sebebi', {
      ...reason,
      needs: ticked(kind, 'status'),
      // Outside the page a reason can be asked for only while the chosen status is the text
      // `false`.
      when: (values, { host }) => host === 'page' || values.status === 'false',
      isListOnly: true,
    }),
    choice('task_count', 'lead_task_status', 'contact.tapsirig_elave', {
      prompt: ['', 'lead.status_sec'],
      entries: [
        ['true', 'lead.task_var'],
        ['false', 'lead.task_yoxdu'],
        ['overdue', 'hasLateUndoneTask'],
      ],
      // The prompt's empty text is no key of `taskCriteria`, so it falls back to `{}` and limits
      // nothing.
      read: held => taskCriteria[held] ?? {},
      isOpen: true,
      needs: may('tasks'),
    }),
  ],
  last: [
    days('createdAt', 'createdAt', 'contact.createdAt', { names: ['lead_createdAtStart', 'lead_createdAtEnd'] }),
    days('date', 'dataTo', 'lead.gozlenilen_tarix', { names: ['lead_dateStart', 'lead_dateEnd'] }),
    days('endDay', 'endDay', 'leadEndDay', { names: ['lead_endDayStart', 'lead_endDayEnd'] }),
    choice('groupId', 'groupId', 'lead.kimgorebiler', group),
    tags('tagIds', kind === 'deals' ? 'leadAddTags' : 'projectAddTags', 'search.tag'),
    choice('responsibleUser', 'responsibleUserLead', 'contact.cavabdeh', person),
    choice('contactSource', 'contactSourceLead', 'contact.menbeyi', {
      from: 'source',
      prompt: ['', 'contact.menbeyi_sec'],
      entries: [['none', 'menbesi_olmayan']],
    }),
  ],
})
export const ofDeals = ofDealsAndProjects('deals')
export const ofProjects = ofDealsAndProjects('projects')
