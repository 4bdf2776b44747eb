/*
 * Holds what a search finds in either of its forms: the fields of a search form, or a saved filter
 * with conditions. The helper found parses the search, has searchTest make one test of it and runs
 * that over the arrays below, so the records searched need not be stored. Deals, incomes, a tag
 * and own fields are stored as well, because some searches look them up while they judge another
 * record. The demo is shared and the last test takes rights away for good, so whatever needs the
 * seller's rights belongs before it.
 */
import { Deals } from 'backend/deals/kinds'
import { Incomes } from 'backend/finance/kinds'
import type { Me } from 'backend/platform/me'
import { prepareReachable } from 'backend/platform/reachable'
import { Tasks } from 'backend/tasks/kinds'
import { openDemo } from 'backend/testing'
import type { Document } from 'live/selector'
import { noteReads, Reads } from 'live/server/reads'
import { CompanyRecord } from 'model/companies/companies'
import { ContactRecord } from 'model/contacts/contacts'
import { DealRecord } from 'model/deals/deals'
import { IncomeRecord } from 'model/finance/finance'
import { readDate } from 'model/platform/dates'
import { clean } from 'model/platform/schema'
import { searchOf } from 'model/record/criteria'
import type { RecordKind } from 'model/record/recordKinds'
import { TaskRecord } from 'model/tasks/tasks'
import { expect, test } from 'vitest'
import { CustomFieldsOf, Tags } from './kinds'
import { searchTest } from './search'

const { personOf, refuse } = await openDemo()
const root = personOf('demo')
/** His group may not see the phones of contacts. */
const seller = personOf('seller')

const day = (text: string) => readDate(text)!
const choice = (_id: string, radioId: string) => ({ _id, type: 'radiobox' as const, radioId })

/**
 * Emil's name is full of signs that mean something in a pattern, which proves that typed text is
 * taken as it stands: '(.*[' finds him, and 'E.il' finds nobody. The two phone numbers are spelled
 * with 0 and with +994 and differ in the last digit alone, so '050 123' finds both and
 * '0501234568' only Emil.
 */
const contacts = [
  {
    _id: 'aysel',
    contactname: 'Aysel Qasımova',
    phones: [{ type: 'work', number: '(050) 123-45-67' }],
    birthday: day('15.04.1990'),
    gender: 'female',
    tagIds: ['vip', 'expo'],
    contactSource: 'fair',
    customFields: {
      radio: [choice('size', 'small')],
      input: [{ _id: 'city', type: 'input', content: 'text', value: 'ŞƏKİ' }],
    },
  },
  {
    _id: 'emil',
    contactname: 'Emil 100% (.*[ \\d',
    phones: [{ type: 'work', number: '+994 50 123 45 68' }],
    birthday: day('15.04.1971'),
    gender: 'male',
    tagIds: ['vip'],
    groupId: 'managers',
    responsibleUser: 'demoUserseller',
  },
  { _id: 'olga', contactname: 'Ольга', birthday: day('14.04.1990'), company: 'seki', contactCategory: 'partner' },
].map(contact => prepareReachable(clean(ContactRecord, contact)))

/**
 * Both names hold "seki" once case and special letters are evened out, so that finds both. 'MMC
 * ŞƏKİ' finds the first alone, though its words stand the other way round.
 */
const companies = [
  { _id: 'seki', companyname: 'Şəki MMC', contacts: ['olga'], voen: '1400' },
  { _id: 'other', companyname: 'Sekizinci', contacts: [] },
].map(company => clean(CompanyRecord, company))

/**
 * The defaults are spread before the deal's own fields, so Won keeps its line 'last' while the
 * other two stand on 'l'.
 */
const deals = [
  {
    _id: 'won',
    leadname: 'Won',
    contacts: 'aysel',
    status: true,
    budget: 100.1,
    currency: 'azn',
    project_id: 'paidProject',
    line: 'last',
    lineDates: ['l', 'last'].map(line_id => ({ line_id, sDate: day('01.03.2024'), eDate: null })),
  },
  { _id: 'lost', leadname: 'Lost', contacts: 'aysel', status: false, fail_reason: 'price', lead_perc: 50 },
  { _id: 'open', leadname: 'Open', company: 'seki', webform: 'site', budget: 2000, date: day('10.03.2024') },
].map(deal => clean(DealRecord, { pipe: 'p', line: 'l', lineDates: [], ...deal }))

const date = day('12.03.2024')
/**
 * The payment shares its project with the deal Won: of 100.1 it has paid 60.1, and 40 is still
 * owed. The project of the rent belongs to none of the deals above, so it is as little from a deal
 * as the gift, which has no project.
 */
const incomes = [
  { _id: 'payment', name: 'p', amount: 60.1, currency: 'azn', date, project: 'paidProject' },
  { _id: 'rent', name: 'r', amount: 5, currency: 'azn', date, project: 'ownProject' },
  { _id: 'gift', name: 'g', amount: 5, currency: 'azn', date },
].map(income => clean(IncomeRecord, income))

/**
 * The late one is due in the evening, so a search up to 12.03.2024 finds it only if that whole day
 * counts.
 */
const tasks = [
  { _id: 'early', mission: 'Early', deadline: day('10.03.2024 09:00') },
  { _id: 'late', mission: 'Late', deadline: day('12.03.2024 18:00'), done: true },
].map(task => clean(TaskRecord, task))

// The own fields need the same _ids as the values that Aysel has: a saved filter that asks for an
// undefined field is refused.
root.transaction(() => {
  root.insertMissing(Deals, deals)
  root.insertMissing(Incomes, incomes)
  root.insertMissing(Tags, [{ _id: 'expo', name: 'Expo' }])
  const [own] = root.find(CustomFieldsOf, { type: 'contact' })
  root.change(CustomFieldsOf, own!._id, {
    settings: [
      { _id: 'city', type: 'input', name: 'City' },
      { _id: 'size', type: 'radiobox', name: 'Size' },
    ],
  })
})

const records: Partial<Record<RecordKind, Document[]>> = {
  contact: contacts,
  company: companies,
  deal: deals,
  income: incomes,
  task: tasks,
}

/**
 * Where searchTest gives no test, the search asks nothing and every record passes. The ids come in
 * the order of the arrays above, which the expected lists have to follow.
 */
function found(me: Me, kind: RecordKind, search: object) {
  const passes = searchTest(me, kind, searchOf(kind).parse(search)) ?? (() => true)
  return records[kind]!.filter(passes).map(({ _id }) => _id)
}

const everybody = ['aysel', 'emil', 'olga']
/**
 * NaN at one end of a range sets no limit there: a debt from 1 to NaN finds the 40 that Won owes.
 */
const noBound = Number.NaN

// Many rows rest on a near miss. birthdayString compares day and month, so 15.04.2023 finds those
// born on 15.04 in 1990 and in 1971, but not Olga of 14.04. Of tags a contact needs all, of the
// choices of an own radio field just one. 'less' finds those whose field is empty; 'none' asks
// nothing about contactSource, but for groupId it finds those without a group. Olga does not count
// as having a deal, though her company has one.
test.each<[RecordKind, object, string[]]>([
  ['company', { companyname: 'MMC ŞƏKİ' }, ['seki']],
  ['company', { companyname: 'seki' }, ['seki', 'other']],
  ['company', { contacts: 'olga', voen: '40' }, ['seki']],
  ['contact', { contactname: 'QASIM' }, ['aysel']],
  ['contact', { contactname: ' Aysel Qasımova ' }, ['aysel']],
  ['contact', { contactname: '(.*[' }, ['emil']],
  ['contact', { contactname: '%' }, ['emil']],
  ['contact', { contactname: '\\D' }, ['emil']],
  ['contact', { contactname: 'E.il' }, []],
  ['contact', { phones: '050 123' }, ['aysel', 'emil']],
  ['contact', { phones: '99450 123-45-6' }, ['aysel', 'emil']],
  ['contact', { phones: '0501234568' }, ['emil']],
  ['contact', { phones: '+' }, ['emil']],
  ['contact', { phones: '+994 (50) 123 45 67' }, ['aysel']],
  ['contact', { birthdayString: day('15.04.2023') }, ['aysel', 'emil']],
  ['contact', { birthday: { $gte: day('01.01.1990'), $lte: day('31.12.1990') } }, ['aysel', 'olga']],
  ['contact', { birthday: { $gte: day('15.04.1990') } }, ['aysel']],
  ['contact', { tagIds: ['vip', 'expo'] }, ['aysel']],
  ['contact', { tagIds: ['vip', 'a tag that nobody has'] }, []],
  ['contact', { contactSource: 'less' }, ['emil', 'olga']],
  ['contact', { contactSource: 'none', contactCategory: 'less' }, ['aysel', 'emil']],
  ['contact', { groupId: 'none' }, ['aysel', 'olga']],
  ['contact', { checkLead: 'true' }, ['aysel']],
  ['contact', { checkLead: 'false' }, ['emil', 'olga']],
  ['contact', { checkLead: 'true', linkedDealStatus: 'false', failReason: 'price' }, ['aysel']],
  // She has a won deal and one that failed over the price, but not both in one.
  ['contact', { checkLead: 'true', linkedDealStatus: 'true', failReason: 'price' }, []],
  ['contact', { customFields: { radio: [choice('size', 'small'), choice('size', 'large')] } }, ['aysel']],
  [
    'contact',
    { customFields: { input: [{ _id: 'city', type: 'input', content: 'text', value: 'şəki ' }] } },
    ['aysel'],
  ],
  // What a form sends whose fields are all untouched
  [
    'contact',
    { contactname: '', responsibleUser: 'none', company: null, tagIds: [], gender: 'none', failReason: '' },
    everybody,
  ],
  ['deal', { webform: 'any' }, ['open']],
  ['deal', { webform: 'site' }, ['open']],
  ['deal', { webform: 'other' }, []],
  ['deal', { lead_perc_start: 0, lead_perc_end: 100 }, ['won', 'lost', 'open']],
  ['deal', { budget_start: 1000, budget_end: '' }, ['open']],
  // An open deal is worth more, but nobody has bought anything yet.
  ['deal', { paid: { start: noBound, end: noBound }, debt: { start: 1, end: noBound } }, ['won']],
  ['deal', { paymentStatus: true }, ['won']],
  ['deal', { status: 'null' }, ['open']],
  ['deal', { 'lineDates.line_id': ['l', 'elsewhere'] }, ['won']],
  ['deal', { conditions: [{ pipe: 'p', line: 'l' }, { pipe: 'elsewhere' }] }, ['lost', 'open']],
  ['deal', { conditions: [{ pipe: 'p' }] }, ['won', 'lost', 'open']],
  // What says nothing else is in the company's own currency.
  ['deal', { currency: root.tenant.currency }, ['lost', 'open']],
  ['deal', { currency: 'azn' }, ['won']],
  ['income', { fromDeal: true }, ['payment']],
  ['income', { fromDeal: false }, ['rent', 'gift']],
  ['task', { date_end: day('12.03.2024') }, ['early', 'late']],
  ['task', { date_start: day('11.03.2024') }, ['late']],
  ['task', { done: false, originalDeadline: { $lte: new Date() } }, ['early']],
])('%s %j', (kind, search, ids) => expect(found(root, kind, search)).toEqual(ids))

const condition = (field: string, queryValue: unknown, condition = 'included') => ({ field, queryValue, condition })

// Conditions look for text in the value as it is written: '1971' in a birthday, '00.' in the
// budget 100.1. Several tags with notIncluded leave out whoever has any of them, so 'vip' alone
// rules Emil out. Where both lists are given, a record must pass all of allConditions and at least
// one of anyConditions.
test.each<[RecordKind, object, string[]]>([
  ['contact', { allConditions: [condition('gender', 'male', 'notIncluded')] }, ['aysel', 'olga']],
  ['contact', { allConditions: [condition('tagIds', ['vip', 'expo'], 'notIncluded')] }, ['olga']],
  ['contact', { allConditions: [condition('birthdayString', '15.04'), condition('birthday', '1971')] }, ['emil']],
  ['contact', { anyConditions: [condition('gender', 'male'), condition('contactname', 'оль')] }, ['emil', 'olga']],
  ['deal', { allConditions: [condition('endDate', '10.03.2024')] }, ['open']],
  ['deal', { allConditions: [condition('status', 'true')], anyConditions: [condition('budget', '00.')] }, ['won']],
])('saved filter, %s %j', (kind, filter, ids) =>
  expect(found(root, kind, { filterSearch: true, ...filter })).toEqual(ids),
)

// The test is only built here and not run on a deal: building it must already note until when its
// answer holds. An earlier moment than the deadline does no harm, but with a later one the deal
// would be missing from the list after its task has become late.
test('deals with a late task are looked for again when the next task becomes late', () => {
  const deadline = new Date(Date.now() + 60_000)
  root.transaction(() => root.insert(Tasks, clean(TaskRecord, { mission: 'Call', deadline, lead_id: 'open' })))
  const reads = new Reads()
  noteReads(reads, () => searchTest(root, 'deal', searchOf('deal').parse({ task_overdue: true })))
  expect(reads.until).toBeLessThanOrEqual(deadline.getTime())
})

// A condition on an own field costs 2, and a search may cost 100: 50 of them make exactly 100 and
// pass, 51 make 102 and are refused. Own fields in a search form are counted alike, so 51 values
// fail there too.
test('a filter may have some dozens of conditions; one that would hold everybody up is refused', () => {
  const own = { ...condition('city', 'şəki'), customField: true, customFieldType: 'input' }
  const filterOf = (count: number) => ({ filterSearch: true, anyConditions: Array(count).fill(own) })
  expect(found(root, 'contact', filterOf(50))).toEqual(['aysel'])
  expect(() => found(root, 'contact', filterOf(51))).toThrow('search.tooManyConditions')
  const typed = {
    customFields: { input: Array(51).fill({ _id: 'city', type: 'input', content: 'text', value: 'x' }) },
  }
  expect(() => found(root, 'contact', typed)).toThrow('search.tooManyConditions')
})

// An operator where text belongs fails the parse, with the name of the field in the error. An
// unknown key, or an operator that the field does not offer, has no effect: that search asks
// nothing and finds everybody.
test('nobody gets an operator past the table', () => {
  expect(() => found(root, 'contact', { contactname: { $regex: '.*' } })).toThrow('contactname')
  expect(found(root, 'contact', { $where: 'false', birthday: { $ne: null } })).toEqual(everybody)
})

// In a plain search an unknown tag just finds nobody. In a saved filter one unknown tag beside a
// good one is enough to refuse the whole.
test.each<[RecordKind, string, unknown, own?: object]>([
  ['contact', 'tagIds', ['vip', 'gone']],
  ['contact', 'contactSource', 'gone'],
  ['contact', 'password', 'x'],
  ['contact', 'gone', 'x', { customField: true, customFieldType: 'input' }],
  ['deal', 'line', 'gone'],
  // Hidden from him alone
  ['contact', 'phones.number', '123'],
])('a saved filter finds nobody by mistake: of a %s, %s %j cannot be asked for', (kind, field, value, own) => {
  // Both ways are tried because a condition that was silently skipped would do the greater harm
  // with notIncluded: everybody would seem to fit.
  for (const deed of ['included', 'notIncluded'])
    expect(() =>
      found(seller, kind, { filterSearch: true, allConditions: [{ ...condition(field, value, deed), ...own }] }),
    ).toThrow('search.filterOutdated')
})

// While the seller may see tasks and offers, the search is allowed and merely fits no deal. Once
// they are refused it has to throw, as any answer would tell him about records he may not see.
test('deals cannot be told apart by tasks and offers that somebody may not see', () => {
  const overdue = { task_overdue: true, product: 'nobody offers it' }
  expect(found(seller, 'deal', overdue)).toEqual([])
  refuse('sellers', 'tasks', 'show')
  refuse('sellers', 'offers', 'show')
  expect(() => found(seller, 'deal', overdue)).toThrow('search.filterOutdated')
})
