import { Id } from 'model/platform/schema'
import { rowNames } from 'model/record/lists'
import { z } from 'zod'

const name = z.string().optional()
const amount = z.number().optional()
const day = z.date().nullish()

/** Whom a deal or a project is made with. */
const customers = {
  /** The names; the ids beside them lead to the cards. */
  contacts: name,
  contactId: Id.optional(),
  company: name,
  companyId: Id.optional(),
}

/** What the lists of deals and projects have in common. What the person may not see is missing. */
export const stagedRow = {
  _id: Id,
  createdAt: z.date().optional(),
  ...rowNames,
  ...customers,
  contactPhone: z.array(z.string()).optional(),
  companyPhone: z.array(z.string()).optional(),
  voen: name,
  budget: amount,
  /** The name of the currency. */
  currency: name,
  paid: amount,
  debt: amount,
  /** The name of the stage. */
  line: name,
  status: z.boolean().nullish(),
  /** When it should end. */
  date: day,
  endDay: day,
  fail_reason: name,
  fail_desc: name,
}
export type StagedRow = z.infer<z.ZodObject<typeof stagedRow>>

/** An order for their lists: what is open, then what was closed, the latest first in both. */
export const openFirst = 'openFirst'

/** The same for cards on a board, which has one pipeline and one currency. */
export const boardCard = {
  _id: Id,
  /** The stage whose column it stands in. */
  line: Id,
  /** A deal becomes one project only. */
  hasProject: z.boolean().optional(),
  /** Projects wait for it. */
  started: z.boolean().optional(),
  startDate: day,
  endDate: day,
  /** The moment since when it has stood in its stage. */
  since: z.date().optional(),
  ...customers,
  contactPhone: name,
  companyPhone: name,
  budget: amount,
  debt: amount,
  /** How probable success is. */
  percent: amount,
  tagIds: z.array(z.string()).optional(),
  responsibleUser: name,
  responsibleUserId: rowNames.responsibleUserId,
  /** When the open tasks begin: one is late when its time has come. */
  tasks: z.array(z.date()).optional(),
}
export type BoardCard = z.infer<z.ZodObject<typeof boardCard>>
