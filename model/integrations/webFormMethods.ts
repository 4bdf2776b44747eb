import { done, method, publication } from 'model/platform/contract'
import { changesOf, Id } from 'model/platform/schema'
import { z } from 'zod'
import { questionProblems, WebFormRecord } from './webForms'

/** What people set up. All else about a form comes of what happens to it. */
export const WebFormSettings = WebFormRecord.omit({
  active: true,
  seenBy: true,
  countedFrom: true,
  author: true,
  createdAt: true,
  updatedAt: true,
}).extend({
  fields: WebFormRecord.shape.fields.refine(fields => questionProblems(fields).size === 0),
})
export type WebFormSettings = z.infer<typeof WebFormSettings>

const SeenLists = WebFormSettings.pick({ fields: true, tagIds: true })
export type SeenLists = z.infer<typeof SeenLists>

const Count = z.int().min(0)

/** A form with what it has brought. */
export const WebFormRow = WebFormRecord.pick({
  _id: true,
  name: true,
  active: true,
  pipe: true,
  line: true,
  author: true,
  respon: true,
  seenBy: true,
  createdAt: true,
  updatedAt: true,
}).extend({
  leadsCount: Count,
  // For those who may know how deals end.
  successfulLeads: Count.optional(),
  openLeads: Count.optional(),
  failedLeads: Count.optional(),
})
export type WebFormRow = z.infer<typeof WebFormRow>

export const webFormMethods = {
  'add.webForm': method([WebFormSettings], done),
  /** Takes the lists as the person saw them when he began, too: what others have done to them since stays. */
  'edit.webForm': method([changesOf(WebFormSettings), Id, SeenLists.optional()], done),
  /** The state that the person saw: the form gets the other one. */
  'changeStatus.webForm': method([Id, z.enum(['active', 'deactive'])], done),
  /** Its figures begin at 0 again. */
  resetWebFormStatistica: method([Id], done),
  /** Its deals stay. */
  'delete.webForm': method([Id], done),
}

export const webFormPublications = {
  /** The newest comes first. */
  webForms: publication([], { webforms: WebFormRow }),
  thisForm: publication([Id], { this_form: WebFormRecord }),
}
