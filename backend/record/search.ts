import { CustomFieldsOf } from 'backend/platform/kinds'
import { areThere } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { pipelineTables, recordTables } from 'backend/platform/recordTables'
import { CallError } from 'live/CallError'
import { type Document, valuesAt } from 'live/selector'
import { allOf, anyOf, not } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import type { AppliedCondition, Search, SearchCriteria } from 'model/record/criteria'
import { type Comparison, type Criterion, deletedPerson, rightsOf } from 'model/record/criterion'
import { optionsOf } from 'model/record/customFieldValues'
import { FieldsForFiltersTemplate } from 'model/record/filterFields'
import { type RecordKind, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { comparisons, customText, customValues, hasChoices, type RecordTest } from './comparisons'
import { ownFieldsOf } from './dictionaries'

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

/** What a search asks of a record: nothing when it has no test. */
export interface Asked {
  test?: RecordTest
  /** All that the test depends on besides the person's rights. It has none where that is more than the record. */
  name?: string
}

export function askedOf(me: Me, kind: RecordKind, search: Search): Asked {
  if (costOf(search) > highestCost) throw new CallError('search.tooManyConditions')
  if (search?.filterSearch) {
    const all = conditionTests(me, kind, search.allConditions)
    const any = conditionTests(me, kind, search.anyConditions)
    return { test: allOf([...all, any.length > 0 ? anyOf(any) : undefined]), name: JSON.stringify(search) }
  }
  const asked = questionsOf(me, kind, search ?? {}).flatMap(({ comparison, ...question }) => {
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

/** One plain test for all that a search asks of a record; nothing when it asks nothing. */
export const searchTest = (me: Me, kind: RecordKind, search: Search): RecordTest | undefined =>
  askedOf(me, kind, search).test

/** To compare texts takes the longest, so they come last: most records have failed by then. */
const ofTexts = new Set<Comparison>(['contains', 'hasNumber', 'fitsCustomFields'])
const isOfText = ({ criterion }: { criterion: Criterion }) => Number(ofTexts.has(criterion.comparison))

/** Nobody finds out by searching what he may not see. */
const mayAsk = (me: Me, kind: RecordKind, right: string) => !isHidden(me.rights, recordKinds[kind].module, right)

function questionsOf(me: Me, kind: RecordKind, search: Record<string, unknown>) {
  const questions = new Map<string, { criterion: Criterion; value: unknown }>()
  for (const [key, criterion] of Object.entries<Criterion>(recordKinds[kind].criteria)) {
    const asked = search[key]
    if (asked === undefined || asked === null) continue
    if (!rightsOf(criterion).every(right => mayAsk(me, kind, right))) continue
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
  ...(['fromDeal', 'hasDeals', 'hasLateTask', 'hasTasks', 'isPast', 'ofDeal', 'ofPipeline', 'offersProduct'] as const),
])
const readsMore = (comparison: Comparison, field: string, value: unknown) =>
  ofMore.has(comparison) || field === 'paid' || field === 'debt' || value === deletedPerson

// Saved filters

/** Without a condition that says nothing any more, a filter would find more than it is meant to. */
const conditionTests = (me: Me, kind: RecordKind, conditions: AppliedCondition[]): RecordTest[] =>
  conditions.flatMap(condition => {
    if (!isAskable(me, kind, condition)) throw new CallError('search.filterOutdated')
    const test = condition.customField ? ownFieldTest(condition) : fieldTest(me, kind, condition)
    if (!test) return []
    return condition.condition === 'included' ? test : not(test)
  })

type Sought = Pick<AppliedCondition, 'field' | 'customField' | 'queryValue'>

/** The field of a condition, or what it looks for there, may be gone, or hidden from the person. */
export function isAskable(me: Me, kind: RecordKind, { field, customField, queryValue }: Sought): boolean {
  const ids = [queryValue].flat().map(String)
  if (customField) {
    const own = ownFieldsOf(me, kind).find(({ _id }) => _id === field)
    const options = own ? optionsOf(own).map(({ _id }) => _id) : []
    return !!own && (options.length === 0 || ids.every(id => id === 'none' || options.includes(id)))
  }
  if (!filterField(kind, field) || !maySeek(me, kind, field)) return false
  if (field === 'line')
    return ids.every(id => me.lookUp(pipelineTables[kind as StagedKind], 'lines._id', id).length > 0)
  return areThere(me, recordTables[kind], field, ids)
}

/** Whether it asks for what others may see, and this person may not. */
export function isHiddenFrom(me: Me, kind: RecordKind, { field, customField }: Sought): boolean {
  if (!customField) return !maySeek(me, kind, field)
  const isThere = me.find(CustomFieldsOf).some(({ settings }) => settings.some(({ _id }) => _id === field))
  return isThere && ownFieldsOf(me, kind).every(({ _id }) => _id !== field)
}

function filterField(kind: RecordKind, field: string) {
  const { filterType } = recordKinds[kind]
  return filterType && FieldsForFiltersTemplate[filterType].find(({ key }) => key === field)
}

const storedIn = (kind: RecordKind, field: string) => (kind === 'deal' && field === 'endDate' ? 'date' : field)
const maySeek = (me: Me, kind: RecordKind, field: string) => mayAsk(me, kind, storedIn(kind, field).split('.')[0]!)

/** Fields whose value is neither a typed part of the text nor simply the one chosen. */
const filterComparisons: Record<string, Comparison> = {
  'phones.number': 'hasNumber',
  birthday: 'inYear',
  birthdayString: 'returnsOn',
  endDate: 'onDay',
  groupId: 'isOrLacks',
  status: 'hasStatus',
}

function fieldTest(me: Me, kind: RecordKind, { field, condition, queryValue: value }: AppliedCondition) {
  if (field === 'tagIds') {
    if (condition === 'included') return comparisons.holdsAll({ me, kind, field, value: [value].flat() })
    // "Not included" leaves out whoever has one of the tags.
    const ids = new Set<unknown>([value].flat())
    return (document: Document) => valuesAt(document, field).some(id => ids.has(id))
  }
  const comparison = filterComparisons[field] ?? (filterField(kind, field)?.typed ? 'contains' : 'is')
  return comparisons[comparison]({ me, kind, field: storedIn(kind, field), lacking: 'none', value })
}

function ownFieldTest({ field, customFieldType, queryValue }: AppliedCondition) {
  if (customFieldType === 'input' || customFieldType === 'textarea') return customText(field, String(queryValue))
  const chosen = [queryValue].flat().map(String)
  if (customFieldType === 'select' && chosen[0] === 'none')
    return (document: Document) => customValues(document, field).length === 0
  return hasChoices(field, chosen)
}
