/*
 * Adds and edits reports, puts expenses and incomes into them, takes them out again and works out
 * the balance. Which money a report holds is stored in the `report` list of the expense or income,
 * not in the report. So `hold` and `takeOutOfReport` change the money records, and `balanceOf`
 * looks them up by that list. Each exported function first asks `me.needs` for its right to
 * reports.
 */
import { Currencies } from 'backend/platform/kinds'
import { checkLinks } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { mustEdit, tellEdit } from 'backend/record/cards'
import { happened } from 'backend/record/happened'
import { mergedChanges } from 'backend/record/mergedChanges'
import { store } from 'backend/record/newRecords'
import { withTags } from 'backend/record/tags'
import { CallError } from 'live/CallError'
import { canSeeSums, editablePart, isHidden } from 'model/accounts/rights'
import { ReportRecord } from 'model/finance/finance'
import type { BalanceRow, NewReport } from 'model/finance/financeMethods'
import { type MoneyKind, sumsOf } from 'model/finance/money'
import { clean } from 'model/platform/schema'
import { recordKinds } from 'model/record/recordKinds'
import { Expenses, Incomes, Reports } from './kinds'
import { tableOf } from './money'

type Held = Record<MoneyKind, string[]>

export function addReport(me: Me, typed: NewReport, held: Held): true {
  // Has to be asked before `store`: afterwards the report is there in either case, and a repeated
  // call would be told as a new report.
  const isNew = !me.needs('reports', 'add').table(Reports).get(typed._id)
  // A report that is sent again is stored with the number it already has, whatever `typed` says.
  const { number } = me.table(Reports).get(typed._id) ?? {}
  store(me, Reports, clean(ReportRecord, { ...typed, number, author: me.id }))
  hold(me, typed._id, held)
  if (isNew) happened(me, { type: 'report', action: 'add', record: me.wants(Reports, typed._id) })
  return true
}

export function editReport(
  me: Me,
  id: string,
  changes: Partial<ReportRecord>,
  held: Held,
  saw: Partial<ReportRecord> = {},
): true {
  const before = me.needs('reports', 'edit').wants(Reports, id)
  const merged: Partial<ReportRecord> = mergedChanges({ ...before }, { ...saw }, withTags(me, { ...changes }))
  const allowed = editablePart(me.rights, 'reports', merged)
  checkLinks(me, Reports, allowed, before)
  // The dates are compared as they will stand after the edit, so a new `startDate` alone is held
  // against the stored `endDate`. Equal dates pass, and an edit that sets neither date is not
  // refused because of them.
  const { startDate, endDate } = { ...before, ...allowed }
  if ((allowed.startDate || allowed.endDate) && startDate > endDate) throw new CallError('report.endsBeforeStart')
  me.change(Reports, id, allowed)
  // The keys `expense` and `income` are checked like fields of the report, so `hold` may get just
  // one of the lists, or none.
  hold(me, id, editablePart(me.rights, 'reports', held))
  return tellEdit(me, 'report', before)
}

/** Expenses and incomes say themselves in which reports they stand; a report only ever gets more of them. */
function hold(me: Me, report: string, held: Partial<Held>) {
  for (const [kind, ids] of Object.entries(held) as [MoneyKind, string[]][])
    for (const id of ids) {
      // Seeing the money is enough here, since the right to change the report was asked for by the
      // caller.
      const before = me.needs(recordKinds[kind].module, 'show').wants(tableOf(kind), id)
      // The set keeps each report once: `['a']` stays `['a']` when 'a' is added again and becomes
      // `['a', 'b']` with 'b'. Saving the same report twice therefore changes nothing.
      me.change(tableOf(kind), id, { report: [...new Set([...(before.report ?? []), report])] })
    }
}

/** They stay where they are otherwise, also in other reports. */
export function takeOutOfReport(me: Me, kind: MoneyKind, ids: string[], report: string): number {
  const record = me.needs('reports', 'edit').needs(recordKinds[kind].module, 'show').wants(Reports, report)
  mustEdit(me, 'report', kind)
  // Ids that do not stand in this report drop out here, so the number returned is that of the
  // records really taken out. If it is 0, no event is told.
  const held = me.lookUp(tableOf(kind), 'report', report).filter(({ _id }) => ids.includes(_id))
  for (const money of held) me.change(tableOf(kind), money._id, { report: money.report!.filter(id => id !== report) })
  if (held.length > 0) happened(me, { type: 'report', action: 'edit', record })
  return held.length
}

/**
 * All that a report holds, in each currency, whoever may see the single records. A figure that the person may not see is
 * left out.
 */
export function balanceOf(me: Me, id: string): BalanceRow[] {
  const { rights } = me.needs('reports', 'show')
  const report = me.get(Reports, id)
  if (!report) return []
  const sumsSeen = (kind: MoneyKind) =>
    !isHidden(rights, 'reports', kind) && canSeeSums(rights, recordKinds[kind].module)
  const advances = (report.advances ?? []).map(({ value = 0, currency = '' }) => ({ amount: value, currency }))
  // Undefined stands for a figure that may not be seen and leaves it out of all rows, while an
  // empty list stays and counts as 0.
  const figures = Object.entries({
    expense: sumsSeen('expense') ? me.table(Expenses).lookUp('report', id) : undefined,
    income: sumsSeen('income') ? me.table(Incomes).lookUp('report', id) : undefined,
    advance: isHidden(rights, 'reports', 'advance') ? undefined : advances,
  }).flatMap(([figure, money]) => (money ? [[figure, sumsOf(money)] as const] : []))
  const currencies = new Set(figures.flatMap(([, sums]) => Object.keys(sums)))
  // A currency gets a row as soon as one figure has it. With expenses of 10 usd and incomes of 5
  // eur, the usd row says expense 10 and income 0, the eur row expense 0 and income 5. A currency
  // without a record of its own gets no row.
  return [...currencies].flatMap(currency => {
    const name = me.get(Currencies, currency)?.name
    return name
      ? { _id: name, ...Object.fromEntries(figures.map(([figure, sums]) => [figure, sums[currency] ?? 0])) }
      : []
  })
}
