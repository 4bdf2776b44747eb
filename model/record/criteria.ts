import { z } from 'zod'
import { CustomFieldValues } from './customFields'
import { FilterCondition } from './filters'
import type { RecordKind } from './recordKinds'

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
  | 'inStock'

/** One key of a search: the form of its value, and what it asks of a record. */
export interface Criterion<Value extends z.ZodType = z.ZodType> {
  value: Value
  comparison: Comparison
  /** The record's field, which is also the right that the person needs unless `right` names another. */
  field: string
  right?: string
  /** Several keys ask one question together: this is the name of its part there. */
  part?: string
  /** The value that looks for records with nothing in this field. */
  lacking?: string
}

const criterion =
  <Value extends z.ZodType>(value: Value, comparison: Comparison) =>
  (field: string, part?: string): Criterion<Value> => ({ value, comparison, field, part })

const Text = z.string()
const Choice = z.string().nullable()
/** What a form holds: a number, its text, or nothing that counts as one. */
const Bound = z.union([z.number(), z.nan(), z.string()]).nullable()
const Moment = z.date().optional().catch(undefined)
const DateRange = z.object({ $gte: Moment, $lte: Moment })

const contains = criterion(Text, 'contains')
const is = criterion(Choice, 'is')
const isValue = criterion(z.union([z.boolean(), z.number(), z.nan()]), 'is')
const bound = criterion(Bound, 'between')
const between = criterion(z.object({ start: Bound, end: Bound }), 'between')
const within = criterion(DateRange, 'within')
const isPositive = criterion(z.boolean(), 'isPositive')
const hasDeals = criterion(Text, 'hasDeals')
const inStock = criterion(Bound, 'inStock')

/** Some selects have an entry for records without a value, and not all call it alike. */
const isOrLacks = (field: string, lacking: 'less' | 'none') => ({ ...criterion(Choice, 'isOrLacks')(field), lacking })

const tagged = { tagIds: criterion(z.array(z.string()), 'holdsAll')('tagIds') }
const common = {
  ...tagged,
  groupId: isOrLacks('groupId', 'none'),
  customFields: criterion(CustomFieldValues, 'fitsCustomFields')('customFields'),
  createdAt: within('createdAt'),
}

const ofPeopleAndCompanies = {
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

const TaskCount = z.object({ $gt: z.number().optional(), $in: z.array(z.number().nullable()).optional() })

const ofDealsAndProjects = {
  ...common,
  contacts: is('contacts'),
  company: is('company'),
  voen: contains('voen'),
  budget_start: bound('budget', 'start'),
  budget_end: bound('budget', 'end'),
  lead_line: is('line'),
  lead_pipeline: is('pipe'),
  project_pipeline: is('pipe'),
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
  currency: is('currency'),
}

const Deadline = z.object({ originalDeadline: DateRange })

/** All that each kind of record can be searched by. Whatever else a search names is dropped. */
export const criteria = {
  contact: {
    ...ofPeopleAndCompanies,
    contactname: contains('contactname'),
    post: contains('post'),
    gender: is('gender'),
    company: is('company'),
    birthday: within('birthday'),
    birthdayString: criterion(z.date(), 'returnsOn')('birthdayString'),
  },
  company: {
    ...ofPeopleAndCompanies,
    companyname: contains('companyname'),
    voen: contains('voen'),
    contacts: is('contacts'),
  },
  deal: {
    ...ofDealsAndProjects,
    leadname: contains('leadname'),
    product: criterion(Choice, 'offersProduct')('offers'),
    lead_perc_start: bound('lead_perc', 'start'),
    lead_perc_end: bound('lead_perc', 'end'),
  },
  project: {
    ...ofDealsAndProjects,
    projectname: contains('projectname'),
    project_perc_start: bound('project_perc', 'start'),
    project_perc_end: bound('project_perc', 'end'),
  },
  product: {
    ...common,
    name: contains('name'),
    code: contains('code'),
    barcode: contains('barcode'),
    countFrom: { ...inStock('stores', 'start'), right: 'count' },
    countTo: { ...inStock('stores', 'end'), right: 'count' },
    store: criterion(Choice, 'inStock')('stores', 'store'),
    priceFrom: bound('price', 'start'),
    priceTo: bound('price', 'end'),
    sale_priceFrom: bound('sale_price', 'start'),
    sale_priceTo: bound('sale_price', 'end'),
    buy_priceFrom: { ...bound('buyPrice', 'start'), right: 'sale_price' },
    buy_priceTo: { ...bound('buyPrice', 'end'), right: 'sale_price' },
    type: isValue('type'),
    category: is('category'),
    manufacturer: is('manufacturer'),
    supplier: is('supplier'),
    country: is('country'),
    typeOfSize: is('typeOfSize'),
    tax_type: isOrLacks('tax_type', 'none'),
  },
  task: {
    ...tagged,
    mission: contains('mission'),
    contact_id: is('contact_id'),
    company_id: is('company_id'),
    lead_id: is('lead_id'),
    tasktype: is('tasktype'),
    responsibleUser: is('responsibleUser'),
    deadline: within('deadline'),
    date_start: criterion(z.date(), 'within')('deadline', '$gte'),
    date_end: criterion(z.date(), 'untilDay')('deadline'),
    done: isValue('done'),
    recurring: isValue('recurring'),
    originalDeadline: within('deadline'),
    $and: criterion(z.array(Deadline), 'withinAll')('deadline'),
  },
} satisfies Record<RecordKind, Record<string, Criterion>>

/** Whoever lacks this right of the record's module finds nothing out by the key. */
export const rightOf = ({ field, right = field }: Criterion): string => right.split('.')[0]!

type CriteriaTable = typeof criteria

/** What somebody looks for in a list: any of the keys that this kind of record is searched by. */
export type SearchCriteria<Kind extends RecordKind> = {
  [Key in keyof CriteriaTable[Kind]]?: CriteriaTable[Kind][Key] extends Criterion<infer Value> ? z.input<Value> : never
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

/** Each condition costs time for every record there is. A filter with some dozens fits well. */
const longestSearch = 10_000

/** What a list or a count can be asked for. A value of another form than its key wants is no condition. */
export function searchOf<Kind extends RecordKind>(kind: Kind) {
  const keys = Object.entries<Criterion>(criteria[kind]).map(([key, { value }]) => [
    key,
    value.optional().catch(undefined),
  ])
  const typed = z.object({ ...Object.fromEntries(keys), filterSearch: z.literal(false).optional() })
  const search = z.union([AppliedFilter, typed]).nullish()
  return search.refine(search => JSON.stringify(search ?? null).length <= longestSearch) as unknown as z.ZodType<
    AppliedFilter | SearchCriteria<Kind> | null | undefined,
    z.input<typeof AppliedFilter> | SearchCriteria<Kind> | null | undefined
  >
}
export type Search = z.infer<ReturnType<typeof searchOf<RecordKind>>>
