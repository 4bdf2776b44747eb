import type { SearchValue } from './searchValues'

/** How a value is compared with a record; `backend/record/comparisons.ts` has one function for each. */
export type Comparison =
  | 'contains'
  | 'hasNumber'
  | 'is'
  | 'isPerson'
  | 'isOrLacks'
  | 'isOrAny'
  | 'holdsAll'
  | 'between'
  | 'within'
  | 'withinAll'
  | 'untilDay'
  | 'returnsOn'
  | 'inYear'
  | 'onDay'
  | 'isPast'
  | 'hasStatus'
  | 'fitsCustomFields'
  | 'isPositive'
  | 'hasTasks'
  | 'hasLateTask'
  | 'hasDeals'
  | 'offersProduct'
  | 'ofDeal'
  | 'fromDeal'
  | 'ofPipeline'
  | 'inCurrency'
  | 'holdsOneOf'
  | 'standsInOneOf'
  | 'inStock'

/** One key of a search: what its value may be, and what it asks of a record. */
export interface Criterion<Value extends SearchValue = SearchValue> {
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
  <Value extends SearchValue>(value: Value, comparison: Comparison) =>
  (field: string, part?: string): Criterion<Value> => ({ value, comparison, field, part })

export const contains = criterion('text', 'contains')
export const is = criterion('choice', 'is')
/** Who looks after a record. `deletedPerson` finds what all those did who have left. */
export const isPerson = criterion('choice', 'isPerson')
export const deletedPerson = 'deleted'
export const isValue = criterion('code', 'is')
export const bound = criterion('bound', 'between')
const between = criterion('range', 'between')
export const within = criterion('dates', 'within')
const isPositive = criterion('flag', 'isPositive')
const hasDeals = criterion('text', 'hasDeals')
export const inCurrency = criterion('choice', 'inCurrency')
export const inStock = criterion('bound', 'inStock')

/** Some selects have an entry for records without a value, and not all call it alike. */
export const isOrLacks = (field: string, lacking: 'less' | 'none') => ({
  ...criterion('choice', 'isOrLacks')(field),
  lacking,
})

export const tagged = { tagIds: criterion('ids', 'holdsAll')('tagIds') }
export const common = {
  ...tagged,
  groupId: isOrLacks('groupId', 'none'),
  customFields: criterion('ownFields', 'fitsCustomFields')('customFields'),
  createdAt: within('createdAt'),
}

export const ofPeopleAndCompanies = {
  ...common,
  responsibleUser: isPerson('responsibleUser'),
  author: is('author'),
  phones: criterion('text', 'hasNumber')('phones.number'),
  emails: contains('emails.value'),
  social: contains('social.link'),
  web_site: contains('web_site'),
  contactCategory: isOrLacks('contactCategory', 'less'),
  contactSource: isOrLacks('contactSource', 'less'),
  checkLead: hasDeals('leads', 'any'),
  linkedDealStatus: hasDeals('leads', 'status'),
  failReason: hasDeals('leads', 'fail_reason'),
}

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
  conditions: { ...criterion('stages', 'standsInOneOf')('pipe'), also: 'line' },
  /** Stages that it has ever stood in. */
  'lineDates.line_id': criterion('ids', 'holdsOneOf')('lineDates.line_id'),
  status: criterion('text', 'hasStatus')('status'),
  fail_reason: is('fail_reason'),
  responsibleUser: isPerson('responsibleUser'),
  contactSource: isOrLacks('contactSource', 'none'),
  paid: between('paid'),
  debt: between('debt'),
  paymentStatus: isPositive('paid'),
  debtStatus: isPositive('debt'),
  task_count: criterion('taskCount', 'hasTasks')('tasks'),
  task_overdue: criterion('flag', 'hasLateTask')('tasks'),
  date: within('date'),
  endDay: within('endDay'),
  currency: inCurrency('currency'),
}

/** Whoever lacks this right of the record's module finds nothing out by the key. */
export const rightOf = ({ field, right = field }: Criterion): string => right.split('.')[0]!

/** All the rights that a key needs. */
export const rightsOf = ({ also, ...criterion }: Criterion): string[] => [rightOf(criterion), ...(also ? [also] : [])]
