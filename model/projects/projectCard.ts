import { DealCompany, DealContact } from 'model/deals/dealCard'
import { done, method, publication } from 'model/platform/contract'
import { Amount, anyText, changesOf, Id, ManyIds, OptionalId, text } from 'model/platform/schema'
import { hanging, ofRecord } from 'model/record/cardMethods'
import { z } from 'zod'
import { ProjectRecord } from './projects'

/** What incomes or expenses come to, by currency. */
const Sums = z.record(z.string(), z.number()).optional()

/** A project whose card is open. Fields that the person may not see are missing. */
export const OpenProject = ProjectRecord.partial().extend({
  _id: Id,
  projectname: z.string(),
  payments: Sums,
  expenses: Sums,
  /** Amount and currency are those of its deal's offer. */
  hasOffer: z.boolean(),
})
export type OpenProject = z.infer<typeof OpenProject>

const Info = changesOf(
  ProjectRecord.pick({ voen: true, responsibleUser: true, groupId: true, tagIds: true, customFields: true }),
)

export const projectCardMethods = {
  /** Amount and currency only where they were changed. */
  editProjectName: method([text(), Id, Amount.min(0).optional(), OptionalId], done),
  /** The project, the next customer or none, and the one that the person saw. */
  editProjectCompany: method([Id, Id.nullable(), Id.nullish()], done),
  editProjectContact: method([Id, Id.nullable(), Id.nullish()], done),
  /** Only root dates a project back. */
  editProjectProfileOther: method([Id, Info.extend({ createdAt: z.exactOptional(z.date()) }), Info.optional()], done),
  editProjectPerc: method([Id, z.number().int().min(0).max(100).nullable()], done),
  /**
   * The first and the last day, "01.06.2026 - 28.06.2026"; on a board also the stage where the card was put, and its
   * cards.
   */
  startThisProject: method([Id, anyText({ max: 30 }), z.tuple([Id, ManyIds]).optional()], done),
  stopThisProject: method([Id], done),
  /** 1 while something is left to be paid. */
  checkPaymentStatus: method([Id], z.literal([0, 1])),
  removeProject: ofRecord,
  followThisProject: ofRecord,
  unFollowThisProject: ofRecord,
}

export const projectCardPublications = {
  thisProject: publication([Id], {
    this_project: OpenProject,
    this_project_contact: DealContact,
    this_project_company: DealCompany,
    ...hanging,
  }),
}
