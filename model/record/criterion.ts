import { z } from 'zod'
import { CustomFieldValues } from './customFields'

/** How a value is compared with a record; `backend/record/comparisons.ts` has one function for each. */
export type Comparison =
  | 'contains'
  | 'hasNumber'
  | 'is'
  | 'isOrLacks'
  | 'holdsAll'
  | 'between'
  | 'within'
  | 'withinAll'
  | 'untilDay'
  | 'returnsOn'
  | 'inYear'
  | 'onDay'
  | 'hasStatus'
  | 'fitsCustomFields'
  | 'isPositive'
  | 'hasTasks'
  | 'hasLateTask'
  | 'hasDeals'
  | 'offersProduct'
  | 'ofDeal'
  | 'fromDeal'
  | 'inCurrency'
  | 'holdsOneOf'
  | 'standsInOneOf'
  | 'inStock'

/** One key of a search: the form of its value, and what it asks of a record. */
export interface Criterion<Value extends z.ZodType = z.ZodType> {
  value: Value
  comparison: Comparison
  /** The record's field, which is also the right that the person needs unless `right` names another. */
  field: string
  right?: string
  /** A second right that it needs. */
  also?: string
  /** Several keys ask one question together: this is the name of its part there. */
  part?: string
  /** The value that looks for records with nothing in this field. */
  lacking?: string
}

export const criterion =
  <Value extends z.ZodType>(value: Value, comparison: Comparison) =>
  (field: string, part?: string): Criterion<Value> => ({ value, comparison, field, part })

export const Text = z.string()
export const Choice = z.string().nullable()
/** What a form holds: a number, its text, or nothing that counts as one. */
export const Bound = z.union([z.number(), z.nan(), z.string()]).nullable()
export const Moment = z.date().optional().catch(undefined)
export const DateRange = z.object({ $gte: Moment, $lte: Moment })

export const contains = criterion(Text, 'contains')
export const is = criterion(Choice, 'is')
export const isValue = criterion(z.union([z.boolean(), z.number(), z.nan()]), 'is')
export const bound = criterion(Bound, 'between')
export const between = criterion(z.object({ start: Bound, end: Bound }), 'between')
export const within = criterion(DateRange, 'within')
export const isPositive = criterion(z.boolean(), 'isPositive')
export const hasDeals = criterion(Text, 'hasDeals')
export const inCurrency = criterion(Choice, 'inCurrency')
export const inStock = criterion(Bound, 'inStock')

/** Some selects have an entry for records without a value, and not all call it alike. */
export const isOrLacks = (field: string, lacking: 'less' | 'none') => ({
  ...criterion(Choice, 'isOrLacks')(field),
  lacking,
})

export const tagged = { tagIds: criterion(z.array(z.string()), 'holdsAll')('tagIds') }
export const common = {
  ...tagged,
  groupId: isOrLacks('groupId', 'none'),
  customFields: criterion(CustomFieldValues, 'fitsCustomFields')('customFields'),
  createdAt: within('createdAt'),
}

export const ofPeopleAndCompanies = {
  ...common,
  responsibleUser: is('responsibleUser'),
  author: is('author'),
  phones: criterion(Text, 'hasNumber')('phones.number'),
  emails: contains('emails.value'),
  social: contains('social.link'),
  web_site: contains('web_site'),
  contactCategory: isOrLacks('contactCategory', 'less'),
  contactSource: isOrLacks('contactSource', 'less'),
  checkLead: hasDeals('leads', 'any'),
  linkedDealStatus: hasDeals('leads', 'status'),
  failReason: hasDeals('leads', 'fail_reason'),
}

export const TaskCount = z.object({ $gt: z.number().optional(), $in: z.array(z.number().nullable()).optional() })

/** A pipeline, perhaps with one of its stages. */
const Place = z.object({ pipe: z.string(), line: z.string().optional() })

export const ofDealsAndProjects = {
  ...common,
  author: is('author'),
  contacts: is('contacts'),
  company: is('company'),
  voen: contains('voen'),
  budget_start: bound('budget', 'start'),
  budget_end: bound('budget', 'end'),
  lead_line: is('line'),
  lead_pipeline: is('pipe'),
  project_pipeline: is('pipe'),
  conditions: { ...criterion(z.array(Place).max(100), 'standsInOneOf')('pipe'), also: 'line' },
  /** Stages that it has ever stood in. */
  'lineDates.line_id': criterion(z.array(z.string()), 'holdsOneOf')('lineDates.line_id'),
  status: criterion(Text, 'hasStatus')('status'),
  fail_reason: is('fail_reason'),
  responsibleUser: is('responsibleUser'),
  contactSource: isOrLacks('contactSource', 'none'),
  paid: between('paid'),
  debt: between('debt'),
  paymentStatus: isPositive('paid'),
  debtStatus: isPositive('debt'),
  task_count: criterion(TaskCount, 'hasTasks')('tasks'),
  task_overdue: criterion(z.boolean(), 'hasLateTask')('tasks'),
  date: within('date'),
  endDay: within('endDay'),
  currency: inCurrency('currency'),
}

/** Whoever lacks this right of the record's module finds nothing out by the key. */
export const rightOf = ({ field, right = field }: Criterion): string => right.split('.')[0]!

/** All the rights that a key needs. */
export const rightsOf = ({ also, ...criterion }: Criterion): string[] => [rightOf(criterion), ...(also ? [also] : [])]
