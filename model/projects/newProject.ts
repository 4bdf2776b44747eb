import { PaymentRequest } from 'model/payments/paymentMethods'
import { method } from 'model/platform/contract'
import { Amount, ChosenId, Id } from 'model/platform/schema'
import { z } from 'zod'
import { ProjectRecord } from './projects'

/** What the form for a new project has to fill in. Its first stage says to which pipeline it belongs. */
export const NewProject = ProjectRecord.pick({
  projectname: true,
  contacts: true,
  company: true,
  line: true,
  responsibleUser: true,
  groupId: true,
  tagIds: true,
  voen: true,
  customFields: true,
}).extend({
  _id: Id,
  budget: Amount.min(0).default(0),
  currency: ChosenId,
  /** It may be completed as soon as it is there. */
  status: z.literal(true).nullable().default(null),
  paymentLink: PaymentRequest.omit({ paymentId: true }).optional(),
  /** Only root dates a project back. */
  createdAt: z.date().optional(),
})
export type NewProject = z.infer<typeof NewProject>

export const newProjectMethods = {
  /** The same id is the same form sent again. */
  addProject: method([NewProject], z.literal(true)),
}
