import type { Me } from 'backend/platform/me'
import { CallError } from 'live/CallError'
import { isSame } from 'live/merge'
import { allOf, anyOf } from 'live/server/tests'
import { type Search, type SearchCriteria, searchOf } from 'model/record/criteria'
import { type Comparison, type Criterion, deletedPerson, rightsOf } from 'model/record/criterion'
import { type RecordKind, recordKinds } from 'model/record/recordKinds'
import { comparisons, outdated, type RecordTest } from './comparisons'
import { conditionTests, mayAsk } from './filterConditions'

/**
 * A search may look at so many fields of each record. One of the company's own takes as long as two others, and a
 * hundred thousand records then less than a tenth of a second.
 */
const highestCost = 100

function costOf(search: Search): number {
  if (!search?.filterSearch) {
    const { customFields = {} } = (search ?? {}) as SearchCriteria<'contact'>
    return 2 * Object.values(customFields).flat().length
  }
  const conditions = [...search.allConditions, ...search.anyConditions]
  return conditions.length + conditions.filter(({ customField }) => customField).length
}

/** A search that comes with the name of its kind beside it, which the contract cannot check. */
export function readSearch(kind: RecordKind, typed: object | null | undefined): Search {
  const { success, data } = searchOf(kind).safeParse(typed)
  if (!success) throw outdated()
  return data
}

/** What a search asks of a record: nothing when it has no test. */
interface Asked {
  test?: RecordTest
  /** All that the test depends on besides the person's rights. It has none where that is more than the record. */
  name?: string
}

/** Refuses a search that can no longer be asked whole: it would find more than is meant, and an SMS may go to all of them. */
export function askedOf(me: Me, kind: RecordKind, search: Search): Asked {
  if (costOf(search) > highestCost) throw new CallError('search.tooManyConditions')
  if (search?.filterSearch) {
    const all = conditionTests(me, kind, search.allConditions)
    const any = conditionTests(me, kind, search.anyConditions)
    return { test: allOf([...all, any.length > 0 ? anyOf(any) : undefined]), name: JSON.stringify(search) }
  }
  const maySeek = (criterion: Criterion) => rightsOf(criterion).every(right => mayAsk(me, kind, right))
  if (questionsOf(me, kind, search ?? {}, criterion => !maySeek(criterion)).some(asksSomething)) throw outdated()
  const asked = questionsOf(me, kind, search ?? {}, maySeek).flatMap(({ comparison, ...question }) => {
    const { field, lacking, value } = question
    const test = comparisons[comparison](question)
    return test
      ? { test, name: readsMore(comparison, field, value) ? undefined : [comparison, field, lacking, value] }
      : []
  })
  return {
    test: allOf(asked.map(({ test }) => test)),
    name: asked.every(({ name }) => name)
      ? JSON.stringify([me.tenant.currency, ...asked.map(({ name }) => name)])
      : undefined,
  }
}

/** Forms send what was left empty, too, also to whoever may not ask for it. */
const asksSomething = ({ comparison, ...question }: ReturnType<typeof questionsOf>[number]) =>
  !isAnyChance(question) && !!comparisons[comparison](question)

/** The slider for it stands like this while nobody has moved it. */
const isAnyChance = ({ field, value }: { field: string; value: unknown }) =>
  field === 'lead_perc' && isSame(value, { start: 0, end: 100 })

/** One plain test for all that a search asks of a record; nothing when it asks nothing. */
export const searchTest = (me: Me, kind: RecordKind, search: Search): RecordTest | undefined =>
  askedOf(me, kind, search).test

/** To compare texts takes the longest, so they come last: most records have failed by then. */
const ofTexts = new Set<Comparison>(['contains', 'hasNumber', 'fitsCustomFields'])
const isOfText = ({ criterion }: { criterion: Criterion }) => Number(ofTexts.has(criterion.comparison))

function questionsOf(
  me: Me,
  kind: RecordKind,
  search: Record<string, unknown>,
  isMeant: (criterion: Criterion) => boolean,
) {
  const questions = new Map<string, { criterion: Criterion; value: unknown }>()
  for (const [key, criterion] of Object.entries<Criterion>(recordKinds[kind].criteria)) {
    const asked = search[key]
    if (asked === undefined || asked === null || !isMeant(criterion)) continue
    const { comparison, field, part } = criterion
    const name = part ? `${comparison} ${field}` : key
    const otherParts = questions.get(name)?.value as object | undefined
    questions.set(name, { criterion, value: part ? { ...otherParts, [part]: asked } : asked })
  }
  return [...questions.values()]
    .sort((a, b) => isOfText(a) - isOfText(b))
    .map(({ criterion: { comparison, field, lacking }, value }) => ({ me, kind, comparison, field, lacking, value }))
}

/** These look at other records or at the clock too: what passes changes with them. */
const ofMore = new Set<Comparison>([
  'fromDeal',
  'hasDeals',
  'hasLateTask',
  'hasTasks',
  'isPast',
  'ofDeal',
  'ofPipeline',
  'offersProduct',
])
const readsMore = (comparison: Comparison, field: string, value: unknown) =>
  ofMore.has(comparison) || field === 'paid' || field === 'debt' || value === deletedPerson
