import { done, method, publication } from 'model/platform/contract'
import { Id, record } from 'model/platform/schema'
import { Selected } from 'model/record/lists'
import { isNameOf, nameOnly, Typed } from 'model/record/pickers'
import { fail, reopen, toNextStage, toPlace, toStage } from 'model/staged/methods'
import { progress } from 'model/staged/staged'
import { z } from 'zod'
import { dealCardMethods, dealCardPublications } from './dealCard'
import { dealListMethods, dealListPublications } from './dealList'
import { DealRecord } from './deals'
import { newDealMethods } from './newDeal'

/** Where a deal of a customer stands. */
export const DealLine = DealRecord.pick(progress).partial().extend({ _id: Id, leadname: z.string() })
export type DealLine = z.infer<typeof DealLine>

export const DealNameRow = DealRecord.pick({ ...nameOnly, leadname: true })
export type DealNameRow = z.infer<typeof DealNameRow>

/** What stays of a sale without its deal. */
export const DealRemains = z.object({
  _id: Id,
  /** Its goods are gone from their stores. */
  hasSold: z.boolean(),
  /** Its project, while the customer owes for it. */
  owing: z.object({ projectname: z.string(), debt: z.number(), currency: Id }).optional(),
})
export type DealRemains = z.infer<typeof DealRemains>

/** What a deal turns into once it is won, and the stage where that begins. */
export const NextProject = record({ _id: Id, line: Id })

export const dealMethods = {
  ...dealListMethods,
  ...dealCardMethods,
  ...newDealMethods,
  checkLeadIdandName: isNameOf,
  editLeadPipeline: toStage,
  editPipelineWithClick: toNextStage,
  changeLeadLine: toPlace,
  /** The deal, the day, and the project that it becomes. */
  changeLeadStatusCompleted: method([Id, z.date(), NextProject.optional()], done),
  changeLeadStatusFailed: fail,
  changeLeadStatusBack: reopen,
  /** What the deals and projects of contacts or companies are called. */
  namesOfSales: method([Selected], z.array(z.string())),
}

export const dealPublications = {
  ...dealListPublications,
  ...dealCardPublications,
  leadRemains: publication([Selected], { lead_remains: DealRemains }),
  /** The deals that a typed text may mean, the likeliest first. */
  leadNamesOnly: publication([Typed], { lead_names: DealNameRow }),
}
