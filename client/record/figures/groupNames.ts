/*
 * Turns the ids by which figures are grouped into words. A component first calls `useGroupNames`
 * with its way of grouping, which subscribes to the lists those names come from; `groupName` then
 * looks a single id up in the collections. Both take the same option, so a new way to group may
 * need a line in each. Until the lists have come, names may fall back to the texts for records
 * that say nothing.
 */
import {
  Expense_Category,
  Income_Category,
  Manufacturers,
  Pipelines,
  ProductCategories,
  Tenants,
} from 'client/platform/collections'
import { useSubscription } from 'client/platform/connection'
import { language, type TextKey, t } from 'client/platform/texts'
import { categoryName, failReasonName, personName, sourceName } from 'client/record/names'
import { stageOf } from 'client/record/pipelines'
import type { Publications } from 'model/api'
import { type TaskType, taskProps } from 'model/platform/codes'
import type { ArgsOf } from 'model/platform/contract'
import type { FigureGroupName } from 'model/record/figures'
import type { OwnerKind } from 'model/record/recordKinds'

/** The ways to tell records apart that somebody can choose. */
export const groupOptions = {
  by_users: 'statistics.by_receivers',
  by_receivers: 'statistics.by_receivers',
  by_authors: 'statistics.by_authors',
  by_assignee: 'statistics.by_assignee',
  by_types: 'statistics.by_types',
  by_status: 'statistics.by_status',
  by_fail_reasons: 'statistics.by_fail_reason',
  by_deadline: 'statistics.by_deadline',
  by_category: 'statistics.by_category',
  by_manufacturer: 'statistics.by_manufacturer',
} as const satisfies Partial<Record<FigureGroupName, TextKey>>
export type GroupOption = keyof typeof groupOptions

/**
 * `by_assignee` is not among them: its ids are kinds of records, such as `deal`, and need no list
 * of people.
 */
const ofPeople = ['by_users', 'by_receivers', 'by_authors']

/** Brings what `groupName` needs for records that are told apart in this way, and tells when it is there. */
export function useGroupNames(option = ''): boolean {
  const isCategory = option === 'by_category'
  // The array is built in full before `every` looks at it. Calling `useList` inside `every` would
  // stop at the first list that is not there, and the number of hooks would change from one
  // drawing to the next, which React forbids.
  return [
    useList(ofPeople.includes(option), 'thisComaniesResponsibleUsers'),
    useList(option === 'by_fail_reasons', 'thisLeadFailes'),
    useList(option === 'by_source', 'thisContactSources'),
    useList(option === 'by_manufacturer', 'all.manufacturer'),
    useList(option === 'by_pipe' || option === 'by_line', 'pipelineAll'),
    useList(isCategory, 'contactCategory', language.current),
    useList(isCategory, 'thisContactUserCategory'),
    useList(isCategory, 'thisCompaniesUserCategory'),
    useList(isCategory, 'productCategory.all'),
    useList(isCategory, 'expenseCategories'),
    useList(isCategory, 'incomeCategories'),
  ].every(isThere => isThere)
}

/**
 * A list that is not needed passes `false` as its name and counts as there, so it holds nothing
 * up. The hook itself still runs.
 */
function useList<Name extends keyof Publications>(isNeeded: boolean, name: Name, ...args: ArgsOf<Publications[Name]>) {
  const { ready } = useSubscription(isNeeded && name, ...args)
  return !isNeeded || ready
}

/**
 * The id does not say which kind of category it is, so each collection is asked in turn and the
 * first name found wins.
 */
const categoryOfAny = (id: string) =>
  categoryName(id) || (ProductCategories.get(id) ?? Expense_Category.get(id) ?? Income_Category.get(id))?.name

/** Emails may have come to the company as a whole. */
const ownerName = (id: string) => (Tenants.get(id) ? t('statistics.companyMailbox') : personName(id))

type NameOf = (id: string) => string

/** What records have in common that are counted together, and what it is called where they say nothing. */
const names: Partial<Record<string, NameOf>> = {
  by_users: id => ownerName(id) || t('cavabdehi_olmayan'),
  by_receivers: id => ownerName(id) || t('cavabdehi_olmayan'),
  by_authors: id => personName(id) || t('statistics.no_author'),
  by_fail_reasons: id => failReasonName(id) || t('statistics.no_reason'),
  // The id arrives as text, while the plural form is chosen by a number: `'3'` becomes a count of
  // 3.
  by_deadline: days => t('day', { count: Number(days) }),
  by_category: id => categoryOfAny(id) || t('kategorisi_olmayan'),
  by_source: id => sourceName(id) || t('menbesi_olmayan'),
  by_manufacturer: id => Manufacturers.get(id)?.name ?? t('statistics.no_manufacturer'),
  by_types: id => t(taskProps[id as TaskType].text),
  // A kind without a text of its own, the empty one included, is called "other".
  by_assignee: kind => t(kindTexts[kind] ?? 'statistics.other'),
  by_status: state =>
    t(state === 'sent' ? 'statistics.successful' : state === 'failed' ? 'statistics.failed' : 'statistics.other'),
  // Whatever is not `income` reads as expense.
  by_side: side => t(side === 'income' ? 'report.income' : 'report.expense'),
  by_pipe: id => Pipelines.get(id)?.pipe ?? t('statistics.other'),
  by_line: id => stageOf('deal', id)?.name ?? t('statistics.other'),
} satisfies Record<FigureGroupName | 'by_side', NameOf>

/**
 * `satisfies` demands a text for every `OwnerKind`, while the wider declared type lets any string
 * be looked up and makes the fallback necessary.
 */
const kindTexts: Partial<Record<string, TextKey>> = {
  contact: 'menu.contact',
  company: 'menu.company',
  deal: 'menu.lead',
  project: '_project',
} satisfies Record<OwnerKind, TextKey>

/**
 * A way to group that has no entry in `names` shows the id itself: `groupName('', 5)` gives `'5'`.
 * Ids may be numbers, so they become text before the lookup.
 */
export const groupName = (option: string, id: string | number) => names[option]?.(String(id)) ?? String(id)
