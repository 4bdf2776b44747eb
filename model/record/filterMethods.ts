import { done, method, publication } from 'model/platform/contract'
import { Id } from 'model/platform/schema'
import { z } from 'zod'
import { SavedFilter } from './filters'

/** Who saved it is not for the form to say. */
const FilterForm = SavedFilter.omit({ responsibleUser: true })

export const filterMethods = {
  /** A filter with the same id is the same form sent again. */
  'add.filter': method([FilterForm], done),
  'edit.filter': method([Id, FilterForm.omit({ _id: true })], done),
  'delete.filter': method([Id], done),
}

/** One that looks for what is gone, or hidden from the person, has to be changed before he can use it. */
export const FilterRow = SavedFilter.extend({ isOutdated: z.boolean() })
export type FilterRow = z.infer<typeof FilterRow>

export const filterPublications = {
  /** The saved filters of one list that the person may use. */
  'all.filters': publication([SavedFilter.shape.type], { filters: FilterRow }),
}
