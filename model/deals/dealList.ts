import { method, publication } from 'model/platform/contract'
import { searchOf } from 'model/record/criteria'
import { exportOf } from 'model/record/exports'
import { pageArgs, Selected } from 'model/record/lists'
import { boardOf, orderStages } from 'model/staged/boards'
import { type BoardCard, stagedRow } from 'model/staged/rows'
import { z } from 'zod'

const named = { leadname: z.string().optional() }

/** A deal as the list shows it. */
export const DealRow = z.object({ ...stagedRow, ...named })
export type DealRow = z.infer<typeof DealRow>

/** What a board shows of a deal. */
export type DealCard = BoardCard & Pick<DealRow, 'leadname'>

export const dealListMethods = {
  getSearchLeadsCount: method([searchOf('deal').optional()], z.number()),
  /** Gives back how many are gone. */
  removeLeads: method([Selected], z.number()),
  prepareExportDataLead: exportOf('deal'),
  changeLinesIndex: orderStages,
}

export const dealListPublications = {
  getLeads: publication(pageArgs('deal'), { all_leads: DealRow }),
  kanbanLead: boardOf('deal', named),
}
