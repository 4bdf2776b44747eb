import { upTo } from 'model/platform/schema'
import { z } from 'zod'
import type { Criterion } from './criterion'
import { FilterCondition } from './filters'
import { type RecordKind, recordKinds } from './recordKinds'
import { searchValues } from './searchValues'

type Criteria<Kind extends RecordKind> = (typeof recordKinds)[Kind]['criteria']

/** What somebody looks for in a list: any of the keys that this kind of record is searched by. */
export type SearchCriteria<Kind extends RecordKind> = {
  [Key in keyof Criteria<Kind>]?: Criteria<Kind>[Key] extends Criterion<infer Value>
    ? z.input<(typeof searchValues)[Value]>
    : never
} & { filterSearch?: false }

/** A condition as an applied filter has it: the day of a birthday has become a date. */
const AppliedCondition = FilterCondition.pick({
  field: true,
  condition: true,
  customField: true,
  customFieldType: true,
}).extend({ queryValue: z.union([z.string(), z.array(z.string()), z.date()]) })
export type AppliedCondition = z.infer<typeof AppliedCondition>

/** A saved filter that was put in the place of typed criteria. */
export const AppliedFilter = z.object({
  filterSearch: z.literal(true),
  allConditions: z.array(AppliedCondition).default(() => []),
  anyConditions: z.array(AppliedCondition).default(() => []),
})
export type AppliedFilter = z.infer<typeof AppliedFilter>

/** So many letters: a filter with some dozens of conditions fits well. */
const longestSearch = 20_000

/** What forms hold that nobody has filled in, whatever the key wants. */
const nothing = z.union([z.null(), z.nan(), z.enum(['', 'none'])]).transform(() => undefined)

function searchSchema(kind: RecordKind) {
  const keys = Object.entries<Criterion>(recordKinds[kind].criteria).map(([key, { value }]) => [
    key,
    z.union([searchValues[value], nothing]).optional(),
  ])
  const typed = z.object({ ...Object.fromEntries(keys), filterSearch: z.literal(false).optional() })
  return upTo(longestSearch, z.union([AppliedFilter, typed]).nullish())
}

const searches = new Map<RecordKind, ReturnType<typeof searchSchema>>()

/**
 * What a list or a count can be asked for; of each kind there is one. A value of another form than its key wants is refused:
 * without it, the search would find more than is meant.
 */
export function searchOf<Kind extends RecordKind>(kind: Kind) {
  const search = searches.get(kind) ?? searchSchema(kind)
  searches.set(kind, search)
  return search as unknown as z.ZodType<
    AppliedFilter | SearchCriteria<Kind> | null | undefined,
    z.input<typeof AppliedFilter> | SearchCriteria<Kind> | null | undefined
  >
}
export type Search = z.infer<ReturnType<typeof searchOf<RecordKind>>>
