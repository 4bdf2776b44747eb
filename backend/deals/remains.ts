/*
 * Works out what outlasts a sale: whether goods were taken for it and what its project still owes.
 * The result is empty for a deal that the person does not get, otherwise a single row.
 */
import type { Me } from 'backend/platform/me'
import { seenRecord } from 'backend/platform/recordTables'
import { hasTaken } from 'backend/products/stock'
import { paidByProject } from 'backend/record/payments'
import { isHidden } from 'model/accounts/rights'
import type { DealRemains } from 'model/deals/dealMethods'
import { owedOf } from 'model/finance/money'
import { Deals } from './kinds'

/** What stays of a sale when its deal is reopened or deleted, as far as the person may know. */
export function remainsOf(me: Me, id: string): DealRemains[] {
  const deal = me.needs('deals', 'show').get(Deals, id)
  if (!deal) return []
  const hasSold = !isHidden(me.rights, 'deals', 'status') && hasTaken(me, id)
  const project = seenRecord(me, 'project', deal.project_id ?? '')
  // One hidden field of the three withholds the whole debt, not just that field.
  if (!project || ['budget', 'currency', 'debt'].some(field => isHidden(me.rights, 'projects', field)))
    return [{ _id: id, hasSold }]
  const { projectname, budget, currency = me.tenant.currency } = project
  // Only payments in the project's own currency count; without any, 0 is paid.
  const debt = owedOf(budget, paidByProject(me).get(project._id)?.[currency] ?? 0)
  return [{ _id: id, hasSold, ...(debt > 0 && { owing: { projectname, debt, currency } }) }]
}
