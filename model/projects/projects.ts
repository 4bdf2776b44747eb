import { DealRecord } from 'model/deals/deals'
import { text } from 'model/platform/schema'
import { z } from 'zod'

/** Like a deal, but it goes through a planning pipeline and has to be started before it can end. */
export const ProjectRecord = DealRecord.omit({
  leadname: true,
  date: true,
  lead_perc: true,
  project_id: true,
  project_name: true,
}).extend({
  projectname: text(),
  started: z.boolean().default(false),
  startDate: z.date().optional(),
  endDate: z.date().optional(),
  /** For which days it was planned before it was stopped: the next start begins with them. */
  formerDays: z.tuple([z.date(), z.date()]).optional(),
  /** How probable its success is, in percent. */
  project_perc: z.number().min(0).max(100).optional(),
})
export type ProjectRecord = z.infer<typeof ProjectRecord>
