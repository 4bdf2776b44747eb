import { areThere } from 'backend/platform/links'
import type { Me } from 'backend/platform/me'
import { pipelineTables, recordTables } from 'backend/platform/recordTables'
import { type Document, valuesAt } from 'live/selector'
import { not } from 'live/server/tests'
import { isHidden } from 'model/accounts/rights'
import type { AppliedCondition } from 'model/record/criteria'
import type { Comparison } from 'model/record/criterion'
import { optionsOf } from 'model/record/customFieldValues'
import { FieldsForFiltersTemplate } from 'model/record/filterFields'
import { type RecordKind, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { comparisons, customText, customValues, hasChoices, outdated, type RecordTest } from './comparisons'
import { CustomFieldsOf } from './kinds'
import { ownFieldsOf } from './ownFields'

/** Nobody finds out by searching what he may not see. */
export const mayAsk = (me: Me, kind: RecordKind, right: string) => !isHidden(me.rights, recordKinds[kind].module, right)

/** Without a condition that says nothing any more, a filter would find more than it is meant to. */
export const conditionTests = (me: Me, kind: RecordKind, conditions: AppliedCondition[]): RecordTest[] =>
  conditions.flatMap(condition => {
    if (!isAskable(me, kind, condition)) throw outdated()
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
