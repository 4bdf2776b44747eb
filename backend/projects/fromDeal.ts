import { Deals } from 'backend/deals/kinds'
import { Incomes } from 'backend/finance/kinds'
import { successor } from 'backend/platform/caretakers'
import type { Me } from 'backend/platform/me'
import { happened } from 'backend/record/happened'
import { madeBy } from 'backend/record/newRecords'
import { firstPlace } from 'backend/staged/staged'
import type { NextProject } from 'model/deals/dealMethods'
import { clean } from 'model/platform/schema'
import { ProjectRecord } from 'model/projects/projects'
import type { z } from 'zod'
import { Projects } from './kinds'

/**
 * The work that a won deal leads to, for the same customer and as much money. A deal becomes one project only, and who asks
 * for another one may not see the first.
 */
export function openProject(me: Me, dealId: string, { _id, line }: z.infer<typeof NextProject>): true {
  const deal = me.needs('projects', 'add').wants(Deals, dealId)
  if (me.table(Projects).get(deal.project_id ?? '')) return true
  const { leadname, contacts, company, budget, currency, contactSource, voen, tagIds, groupId } = deal
  const project = clean(
    ProjectRecord,
    madeBy(me, {
      _id,
      projectname: leadname,
      contacts,
      company,
      budget,
      currency,
      contactSource,
      voen,
      tagIds,
      responsibleUser: successor(me, deal.responsibleUser, me.id),
      groupId,
      customFields: {},
      ...firstPlace(me, 'project', line),
    }),
  )
  me.insert(Projects, project)
  happened(me, { type: 'project', action: 'add', record: project })
  takePayments(me, dealId, project)
  return me.change(Deals, dealId, { project_id: _id, project_name: leadname })
}

/** Some customers pay by the link of their deal before it is won. */
function takePayments(me: Me, dealId: string, { _id, currency }: ProjectRecord) {
  const incomes = me.table(Incomes)
  for (const income of incomes.lookUp('pulpalPaymentResult.paymentId', dealId))
    if (!income.project && income.currency === currency)
      me.backend.store.database.put(incomes, { ...income, project: _id, type: 'payment', groupId: 'none' })
}
