import { NewDeal } from 'model/deals/newDeal'
import { done, method } from 'model/platform/contract'
import { text } from 'model/platform/schema'
import type { z } from 'zod'

/** What the form for a new project has to fill in: it begins like a deal, and may be completed at once. */
export const NewProject = NewDeal.omit({ leadname: true, date: true, lead_perc: true, contactSource: true }).extend({
  projectname: text(),
})
export type NewProject = z.infer<typeof NewProject>

export const newProjectMethods = {
  /** The same id is the same form sent again. */
  addProject: method([NewProject], done),
}
