/*
 * Turns search criteria into tests that tell whether a record fits. The table `comparisons` takes
 * a question and gives back a function over one document, or undefined where nothing is asked, or
 * throws `outdated` where the question can no longer be put. Entries that depend on deals, offers,
 * tasks or payments first gather ids or sums into a set or map, so that testing a record is a
 * lookup. Several entries only reshape their value and hand it to `is` or `within`, whose rules
 * then hold for them too. The helpers below read amounts, dates and the company's own fields from
 * a document.
 */
import { Deals, Offers } from 'backend/deals/kinds'
import type { Me } from 'backend/platform/me'
import { Tasks } from 'backend/tasks/kinds'
import { CallError } from 'live/CallError'
import { type Document, valuesAt } from 'live/selector'
import { hasPassed } from 'live/server/reads'
import { allOf, type Test } from 'live/server/tests'
import { isHidden, type ModuleName } from 'model/accounts/rights'
import type { DealRecord } from 'model/deals/deals'
import { owedOf } from 'model/finance/money'
import { endOfDay, getDateString, readDate, showDate, startOfDay } from 'model/platform/dates'
import { dialledPart } from 'model/platform/phones'
import type { ProductRecord } from 'model/products/products'
import { stockOf, totalOf } from 'model/products/stock'
import { type Comparison, deletedPerson } from 'model/record/criterion'
import type { CustomFieldValues } from 'model/record/customFields'
import { type RecordKind, recordKinds, type StagedKind } from 'model/record/recordKinds'
import { ownFieldsOf } from './ownFields'
import { canOwe, paidByProject } from './payments'
import { hasIds, hasTyped, numbersAt, ownIds, ownWords, wordsAt } from './texts'

/** What one criterion asks. */
interface Question {
  me: Me
  kind: RecordKind
  field: string
  value: unknown
  /**
   * The value that asks for records with nothing in the field; only `isOrLacks` reads it.
   */
  lacking?: string
}

export type RecordTest = Test<Document>
type Fields = Record<string, unknown>

const fieldOf = (document: Document, field: string) => (document as unknown as Fields)[field]

/** What is asked for is gone, or hidden from the person: without that part, a search would find more than is meant. */
export const outdated = () => new CallError('search.filterOutdated')

/** Nobody tells records apart by others that he may not see. */
function mustSee(me: Me, module: ModuleName, ...fields: string[]) {
  // Without `fields`, the right to see the module is enough; with them, a single hidden one makes
  // the question outdated.
  if (!me.can(module, 'show') || fields.some(field => isHidden(me.rights, module, field))) throw outdated()
}

/**
 * Both criteria and stored fields are held against this set. 0 and false are not in it, so they
 * count as values.
 */
const withoutValue = new Set<unknown>([undefined, null, '', 'none'])

/**
 * How each kind of criterion becomes a test. Only a value that asks nothing gives none: one that can no longer be asked is
 * `outdated`. What a test knows of other records is read when it is made: a list is worked out again when that changes, and
 * a hundred thousand records are tested quickly.
 */
export const comparisons: Record<Comparison, (question: Question) => RecordTest | undefined> = {
  contains: ({ field, value }) => hasTyped([wordsAt(field)], String(value)),

  hasNumber({ field, value }) {
    const typed = String(value)
    // Of "+" and "00", nothing is dialled.
    const number = /[^\d\s()+.-]/.test(typed) ? '' : dialledPart(typed)
    // Text with any other character, such as "flat 12", is sought as words, and so is input of
    // which no number to dial is left.
    return number ? hasTyped([numbersAt(field)], number) : hasTyped([wordsAt(field)], typed)
  },

  is({ field, value }) {
    // NaN equals nothing, so a comparison with it would turn every plain value away; here it
    // counts as not asked. Undefined and null do go on to the test.
    if (value === '' || value === 'none' || Number.isNaN(value)) return undefined
    return document => {
      const stored = fieldOf(document, field)
      // No conversion takes place: 5 does not fit "5". A field that holds a list fits when one of
      // its entries is the value.
      return stored === value || (Array.isArray(stored) && stored.includes(value))
    }
  },

  isPerson(question) {
    if (question.value !== deletedPerson) return comparisons.is(question)
    // A deleted person is recognised by absence: the record names somebody who is not among the
    // colleagues. Records that name nobody are left out by the test below.
    const people = new Set<unknown>(question.me.colleagues().map(({ _id }) => _id))
    return document => {
      const id = fieldOf(document, question.field)
      return !withoutValue.has(id) && !people.has(id)
    }
  },

  isOrLacks(question) {
    if (question.value !== question.lacking) return comparisons.is(question)
    return document => withoutValue.has(fieldOf(document, question.field))
  },

  isOrAny(question) {
    if (question.value !== 'any') return comparisons.is(question)
    return document => !withoutValue.has(fieldOf(document, question.field))
  },

  holdsAll({ field, value }) {
    const ids = value as string[]
    if (ids.length === 0) return undefined
    // The ids must all be held, whereas `holdsOneOf` is content with one.
    const hasAll = containing(ids)
    return document => hasAll(valuesAt(document, field))
  },

  holdsOneOf({ field, value }) {
    const ids = new Set<unknown>(value as string[])
    return ids.size > 0 ? document => valuesAt(document, field).some(id => ids.has(id)) : undefined
  },

  inCurrency({ me, field, value }) {
    if (withoutValue.has(value)) return undefined
    const own = me.tenant.currency
    // A record without a currency counts as being in the tenant's own: where that is EUR, it fits
    // EUR and not USD.
    return document => (fieldOf(document, field) ?? own) === value
  },

  standsInOneOf({ value }) {
    const places = value as { pipe: string; line?: string }[]
    if (places.length === 0) return undefined
    return document => {
      const { pipe, line } = document as DealRecord
      // A place without a line takes in the whole pipe. With places {pipe: a} and {pipe: b, line:
      // x}, all of a fits, but of b only line x.
      return places.some(place => place.pipe === pipe && (!place.line || place.line === line))
    }
  },

  between(question) {
    // With both ends open there is no range test, and the criterion falls away.
    const fits = rangeTest(question.value as NumberRange)
    return fits && hasAmount(question, fits)
  },

  isPositive(question) {
    const isThere = hasAmount(question, amount => amount > 0)
    // False asks for the records that do not pass, among them those with no amount, since that
    // counts as 0.
    return document => isThere(document) === question.value
  },

  within({ field, value }) {
    const { $gte, $lte } = value as { $gte?: Date; $lte?: Date }
    if (!$gte && !$lte) return undefined
    // An end left out becomes infinite, so one comparison serves ranges open on either side. Both
    // ends belong to the range.
    const from = $gte?.getTime() ?? -Infinity
    const to = $lte?.getTime() ?? Infinity
    return document => {
      const date = dateOf(document, field)
      // A record without a date never fits, even if the range has no beginning.
      return !!date && date.getTime() >= from && date.getTime() <= to
    }
  },

  withinAll(question) {
    const ranges = question.value as { originalDeadline: unknown }[]
    // Ranges with neither end give no test and drop out. If none is left, `every` over the empty
    // list is true and all records pass.
    const tests = ranges.flatMap(range => comparisons.within({ ...question, value: range.originalDeadline }) ?? [])
    return document => tests.every(test => test(document))
  },

  // The end of the day is taken so that times during that day still fit.
  untilDay: question => comparisons.within({ ...question, value: { $lte: endOfDay(question.value as Date) } }),

  onDay(question) {
    const day = question.value instanceof Date ? question.value : readDate(String(question.value))
    // An unreadable day must throw: as a missing bound it would widen the search instead of
    // narrowing it.
    if (!day) throw outdated()
    return comparisons.within({ ...question, value: { $gte: startOfDay(day), $lte: endOfDay(day) } })
  },

  isPast({ field, value }) {
    return document => {
      const date = dateOf(document, field)
      // Records without a date fit neither true nor false.
      return !!date && hasPassed(date) === value
    }
  },

  inYear(question) {
    const { value } = question
    // Text may be a bare year or begin with one: "2026" and "2026-05-01" both give 2026.
    const year = value instanceof Date ? showDate(value, 'YYYY') : String(value).slice(0, 4)
    const [first, last] = [readDate(`01.01.${year}`), readDate(`31.12.${year}`)]
    if (!first || !last) throw outdated()
    // `last` is extended to the end of 31 December, or records from later that day would be
    // missed.
    return comparisons.within({ ...question, value: { $gte: first, $lte: endOfDay(last) } })
  },

  returnsOn({ field, value }) {
    // The field is compared as text, so a date is first brought into the form of `getDateString`.
    const day = value instanceof Date ? getDateString(value) : String(value)
    return day ? document => fieldOf(document, field) === day : undefined
  },

  ofDeal({ me, field, value }) {
    if (!value || value === 'none') return undefined
    const project = me.get(Deals, String(value))?.project_id
    // Without the check for a project, a deal that has none would match records whose field is
    // undefined as well.
    return document => !!project && fieldOf(document, field) === project
  },

  fromDeal({ me, field, value }) {
    // Deals without a project add nothing, so undefined does not get into the set and records
    // without a project count as not from a deal.
    const projects = new Set<unknown>(me.find(Deals).flatMap(({ project_id }) => project_id ?? []))
    return document => projects.has(fieldOf(document, field)) === value
  },

  ofPipeline({ me, field, value }) {
    if (!value || value === 'none') return undefined
    // Comes before the deals are read, as the result would reveal which pipe they are in.
    mustSee(me, 'deals', 'pipe')
    const deals = me.find(Deals, { pipe: String(value) })
    const projects = new Set<unknown>(deals.flatMap(({ project_id }) => project_id ?? []))
    // A pipe without projects leaves the set empty, and then no record fits; the criterion does
    // not fall away.
    return document => projects.has(fieldOf(document, field))
  },

  hasStatus({ field, value }) {
    if (withoutValue.has(value)) return undefined
    // Values are compared as text: true fits "true", and a missing status fits "null".
    return document => String(fieldOf(document, field) ?? null) === value
  },

  fitsCustomFields({ me, kind, value }) {
    const asked = value as CustomFieldValues
    // A radio entry stands for one ticked choice and gets the whole `radio` list for its test. Two
    // ticks in one field thus give two equal tests, each satisfied by either choice, so joining
    // them with "and" does no harm.
    const { input = [], textarea = [], select = [], selectMulti = [], checkbox = [], radio = [] } = asked
    const questions = [
      ...[...input, ...textarea].map(({ _id, value }) => ({ _id, test: customText(_id, value) })),
      ...[...select, ...selectMulti].map(({ _id, selected }) => ({
        _id,
        test: hasChoices(_id, [selected ?? []].flat()),
      })),
      ...checkbox.map(({ _id, ids }) => ({ _id, test: hasChoices(_id, ids) })),
      ...radio.map(({ _id }) => ({ _id, test: hasOneOf(_id, radio) })),
    ]
    const seen = new Set(ownFieldsOf(me, kind).map(({ _id }) => _id))
    // Only fields with a test count: one that was left blank may be gone without making the search
    // outdated.
    if (questions.some(({ _id, test }) => test && !seen.has(_id))) throw outdated()
    return allOf(questions.map(({ test }) => test))
  },

  // About other records

  hasDeals({ me, kind, value }) {
    const { any = '', status = '', fail_reason = '' } = value as { any?: string; status?: string; fail_reason?: string }
    const asked = { status, fail_reason }
    // Just the fields with a value are asked, and only these need to be visible to the person.
    const fields = (['status', 'fail_reason'] as const).filter(field => !withoutValue.has(asked[field]))
    if (fields.length === 0 && withoutValue.has(any)) return undefined
    mustSee(me, 'deals', ...fields)
    // Contacts are found through the deal's list of contacts, other kinds through its company.
    const link = kind === 'contact' ? 'contacts' : 'company'
    const fits = (deal: DealRecord) => fields.every(field => String(deal[field] ?? null) === asked[field])
    const linked = new Set(me.find(Deals, fits).flatMap(deal => deal[link] ?? []))
    // "false" turns the answer round: with a status given as well, it finds records that have no
    // deal of that status.
    return document => linked.has(document._id) === (any !== 'false')
  },

  offersProduct({ me, value }) {
    if (!value) return undefined
    mustSee(me, 'offers', 'products')
    // An item counts if it is the product itself or has it as its parent.
    const offers = me
      .find(Offers)
      .filter(({ products }) => products.some(item => [item._id, item.parentId].includes(value as string)))
    const deals = new Set(offers.map(({ lead }) => lead))
    return document => deals.has(document._id)
  },

  hasTasks(question) {
    const owners = ownersOfTasks(question, 'open')
    // Whether `$gt` is there decides, not its number: with it, records with an open task are
    // wanted, without it those that have none.
    const wanted = (question.value as { $gt?: number }).$gt !== undefined
    return document => owners.has(document._id) === wanted
  },

  hasLateTask(question) {
    // False asks nothing here, unlike in `hasTasks`, where the opposite can be asked.
    if (!question.value) return undefined
    const owners = ownersOfTasks(question, 'late')
    return document => owners.has(document._id)
  },

  inStock({ value }) {
    const { store, ...range } = value as NumberRange & { store?: string }
    const fits = rangeTest(range)
    if (!fits && !store) return undefined
    return document => {
      const stock = stockOf(document as ProductRecord).filter(row => !store || row.store === store)
      // A product with no row for the store does not fit, even if the range would include 0.
      if (store && stock.length === 0) return false
      return !fits || fits(totalOf(stock))
    }
  },
}

// Lists

/** Whether all of these are held. However many are asked for, it takes no longer than the record has values. */
function containing(wanted: readonly unknown[]): (held: readonly unknown[]) => boolean {
  // Repeated ids must go before the lengths are compared: [a, a] would otherwise be too long for a
  // record that holds just a. Asked for a and b, a record with one value fails at once.
  const ids = [...new Set(wanted)]
  return held => ids.length <= held.length && ids.every(id => held.includes(id))
}

// Numbers and dates

interface NumberRange {
  start?: unknown
  end?: unknown
}

function rangeTest({ start, end }: NumberRange): ((amount: number) => boolean) | undefined {
  const from = boundOf(start) ?? -Infinity
  const to = boundOf(end) ?? Infinity
  // Both ends are included. Undefined tells the caller that no bound was given.
  return from > -Infinity || to < Infinity ? amount => amount >= from && amount <= to : undefined
}

function boundOf(value: unknown): number | undefined {
  // `Number` makes 0 of blank text and of null, which would set a bound nobody typed; both become
  // NaN instead. "12" gives 12, while "abc" gives no bound.
  const bound = typeof value === 'string' && !value.trim() ? Number.NaN : Number(value ?? Number.NaN)
  return Number.isFinite(bound) ? bound : undefined
}

/** A missing number counts as 0. */
function hasAmount({ me, kind, field }: Question, fits: (amount: number) => boolean): RecordTest {
  if (field !== 'paid' && field !== 'debt')
    return document => {
      const { multiVariant, variants } = document as ProductRecord
      // A product with variants is judged by them, and one that fits is enough; its own field is
      // then not looked at.
      const priced = multiVariant && variants ? variants : [document]
      return priced.some(one => fits(Number(fieldOf(one as Document, field) ?? 0)))
    }
  // Read once for the whole test, not for each record.
  const payments = paidByProject(me)
  const own = me.tenant.currency
  const staged = kind as StagedKind
  return document => {
    const { budget = 0, currency = own, project_id = '', status } = document as Partial<DealRecord>
    // A deal finds its payments through its project, other kinds through their own id. Only
    // payments in the record's currency count.
    const paid = payments.get(staged === 'deal' ? project_id : document._id)?.[currency] ?? 0
    if (field === 'paid') return fits(paid)
    // A record that cannot owe has a debt of 0, so it still fits a range that includes 0.
    return fits(canOwe(staged, { project_id, status }) ? owedOf(budget, paid) : 0)
  }
}

/** A project has only the day on which it should end, and that stands for its date. */
export const dateOf = (document: Document, field: string) => {
  const dates = document as unknown as Record<string, Date | null | undefined>
  if (field === 'latestDay') return dates.endDay ?? dates.createdAt
  // Only `date` has a substitute; other fields that are empty give no date.
  return dates[field] ?? (field === 'date' ? dates.endDate : undefined)
}

/** All open lists that ask for it share it, since it looks at every task. */
function ownersOfTasks({ me, kind }: Question, wanted: 'open' | 'late'): ReadonlySet<string | undefined> {
  const { ownerField } = recordKinds[kind] as { ownerField?: 'lead_id' }
  // The key must name everything the result depends on besides the tasks: without `wanted`, lists
  // of late and of open tasks would get the same set.
  return me.shared(Tasks, `whose are ${wanted}: ${ownerField}`, () => {
    const open = me.find(Tasks, ({ done }) => !done)
    const tasks = wanted === 'late' ? open.filter(({ deadline }) => hasPassed(deadline)) : open
    return new Set(tasks.map(task => task[ownerField!]))
  })
}

// The company's own fields

type CustomEntry = Partial<Record<'value' | 'ids' | 'radioId' | 'selected', string | string[] | null>>

function customEntry(document: Document, field: string): CustomEntry | undefined {
  const { customFields } = document as Document & { customFields?: CustomFieldValues }
  // Entries are grouped by kind of input, so all groups are searched, and the first entry with
  // this id is taken.
  for (const entries of Object.values(customFields ?? {}))
    for (const entry of entries ?? []) if (entry._id === field) return entry as CustomEntry
  return undefined
}

function heldIn({ value, ids, radioId, selected }: CustomEntry): string[] {
  // The first key that is neither null nor undefined decides. {ids: [a, b]} gives both, {radioId:
  // r} gives [r], and an empty `value` gives an empty list.
  const held = value ?? ids ?? radioId ?? selected
  if (Array.isArray(held)) return held
  return held ? [held] : []
}

/** What a record holds in such a field, whatever its input was. */
export function customValues(document: Document, field: string): string[] {
  const entry = customEntry(document, field)
  return entry ? heldIn(entry) : []
}

export const customText = (field: string, typed: string): RecordTest | undefined =>
  hasTyped([ownWords(field, customValues)], typed)

export const hasChoices = (field: string, chosen: string[]): RecordTest | undefined =>
  chosen.length > 0 ? hasIds(ownIds(field, customValues), chosen) : undefined

/** A record has one choice of these: somebody who ticks several takes any. */
function hasOneOf(field: string, chosen: { _id: string; radioId: string }[]): RecordTest {
  // `chosen` holds the ticks of all radio fields, so those of other fields are sorted out first.
  const ids = new Set(chosen.filter(({ _id }) => _id === field).map(({ radioId }) => radioId))
  return document => customValues(document, field).some(id => ids.has(id))
}
