/*
 * Checks how the values of a search form become the criteria for the back-end, how criteria become
 * values again, and which controls a person is shown. The tests run on the real forms of nine
 * kinds of record. They share one context: a root user, the panel as host, a fixed time, and
 * neither tags nor custom fields. A test spreads this context and replaces just the part it is
 * about.
 */
import { companySearch } from 'client/companies/search'
import { contactSearch } from 'client/contacts/search'
import { dealSearch } from 'client/deals/search'
import { expenseSearch, incomeSearch, reportSearch } from 'client/finance/search'
import { productSearch } from 'client/products/search'
import { projectSearch } from 'client/projects/search'
import { buildCriteria, shownControls, valuesOf, withValue } from 'client/record/search/buildCriteria'
import { type FilterContext, type FilterValues, type SearchForm, text } from 'client/record/search/controls'
import { taskSearch } from 'client/tasks/search'
import { access_fields } from 'model/accounts/accessFields'
import type { Rights } from 'model/accounts/rights'
import { searchOf } from 'model/record/criteria'
import type { CustomFieldDefinition } from 'model/record/customFields'
import type { RecordKind } from 'model/record/recordKinds'
import { describe, expect, test } from 'vitest'

/**
 * The satisfies clause checks the keys against RecordKind but keeps them narrow, so Searched holds
 * exactly the kinds listed here.
 */
const forms = {
  company: companySearch,
  contact: contactSearch,
  deal: dealSearch,
  expense: expenseSearch,
  income: incomeSearch,
  product: productSearch,
  project: projectSearch,
  report: reportSearch,
  task: taskSearch,
} satisfies Partial<Record<RecordKind, SearchForm>>
type Searched = keyof typeof forms

const root: Rights = { isRoot: true }
/**
 * Fixed, because a day without a year takes its year from now: '15.04' is expected as 15 April
 * 2026 below.
 */
const now = new Date('2026-03-10T09:00:00+04:00')
const context: FilterContext = { host: 'panel', rights: root, tags: [], definitions: [], now }
/**
 * The written offset keeps the expected moments the same in whatever time zone the tests run.
 */
const day = (date: string) => new Date(`${date}T00:00:00.000+04:00`)
/**
 * The last millisecond of the day, since the upper bounds are compared with $lte, which includes
 * the bound.
 */
const endOf = (date: string) => new Date(`${date}T23:59:59.999+04:00`)

/** What one group may do: everything, but for the fields and modules that are named. */
function group(without: Partial<Record<string, string[]>>, hidden: string[] = []): Rights {
  // Builds new entries and leaves the shared access_fields as they are. With group({ contact:
  // ['phones'] }, ['leads']), the contact entry gets phones: 0 and the leads entry has no actions
  // at all.
  const access = access_fields.map(({ type, actions, fields, ...entry }) => ({
    ...entry,
    type,
    actions: hidden.includes(type) ? {} : actions,
    fields: { ...fields, ...Object.fromEntries((without[type] ?? []).map(field => [field, 0 as const])) },
  }))
  return { isRoot: false, access }
}

/**
 * The ids come in the order of the form, and whatever stands in more wins over the shared context.
 */
const ids = (kind: Searched, values: FilterValues = {}, more: Partial<FilterContext> = {}) =>
  shownControls(forms[kind], values, { ...context, ...more }).map(({ id }) => id)

test('an untouched form asks for nothing, in the words that lists expect', () => {
  // Nothing has several forms here: '' for typed text and some choices, 'none' for other choices,
  // null for the company and [] for tags. toEqual also fails on a key too many.
  expect(buildCriteria(forms.contact, {}, { ...context, host: 'page' })).toEqual({
    contactname: '',
    phones: '',
    emails: '',
    contactCategory: '',
    web_site: '',
    social: '',
    post: '',
    checkLead: '',
    failReason: '',
    groupId: '',
    responsibleUser: 'none',
    author: 'none',
    contactSource: 'none',
    gender: 'none',
    linkedDealStatus: 'none',
    company: null,
    tagIds: [],
  })
  // Numbers that are not filled in become NaN, and their keys stay. The names below expand to
  // countFrom, countTo, priceFrom and so on; the matcher takes NaN as equal to NaN, which ===
  // would not.
  const products = buildCriteria(forms.product, {}, context)
  const bounds = ['count', 'price', 'sale_price', 'buy_price'].flatMap(name => [`${name}From`, `${name}To`])
  for (const key of [...bounds, 'type']) expect(products).toHaveProperty(key, Number.NaN)
  // Tasks leave unanswered keys out altogether. The person in taskUser comes in from the context,
  // without any value in the form.
  expect(buildCriteria(forms.task, {}, context)).toEqual({})
  expect(buildCriteria(forms.task, {}, { ...context, taskUser: 'me' })).toEqual({ responsibleUser: 'me' })
})

/**
 * Mixes values for several forms, such as birthday for contacts and done for tasks, so that one
 * object can be given to all nine.
 */
const full: FilterValues = {
  contactname: 'a',
  company: { id: 'c1', name: 'C' },
  checkLead: 'true',
  linkedDealStatus: 'false',
  failReason: 'f1',
  birthday: ['15.04', ''],
  createdAt: ['05.03.2024', ''],
  budget_start: ['1', '2'],
  status: 'false',
  fail_reason: 'f1',
  paymentStatus: 'true',
  paid: ['5', ''],
  task_count: 'false',
  countFrom: ['1', '2'],
  type: '0',
  contact_id: { kind: 'deal', record: { id: 'd1', name: 'D' } },
  done: 'overdue',
  recurring: true,
}

test.each(Object.keys(forms) as Searched[])('the back-end understands all that is asked of a %s', kind => {
  // A value that parse refuses throws and fails the test; the comparison catches what parse would
  // drop or change.
  const search = buildCriteria(forms[kind], full, context)
  expect(searchOf(kind).parse(search)).toEqual(search)
})

// Each row gives a kind, the values of its form and a part of the criteria. toMatchObject compares
// just the keys that the row names, so the defaults of the form need not be repeated.
describe('values', () => {
  // A birthday with day and year covers that one day, a year alone runs from 1 January to 31
  // December, and a day alone becomes birthdayString. For '29.02' the year goes back from 2026 to
  // 2024, the nearest earlier leap year. A '0' in a range is an answer and stays 0, while an empty
  // bound becomes '' for a budget and NaN for a price. Choices such as 'true' turn into a boolean
  // or into a query, depending on the control.
  test.each<[Searched, FilterValues, object]>([
    ['contact', { birthday: ['15.04', '1990'] }, { birthday: { $gte: day('1990-04-15'), $lte: endOf('1990-04-15') } }],
    ['contact', { birthday: ['', '1990'] }, { birthday: { $gte: day('1990-01-01'), $lte: endOf('1990-12-31') } }],
    ['contact', { birthday: ['15.04', ''] }, { birthdayString: day('2026-04-15') }],
    // This year has no such day.
    ['contact', { birthday: ['29.02', ''] }, { birthdayString: day('2024-02-29') }],
    ['contact', { company: { id: 'c1', name: 'Sahil' } }, { company: 'c1' }],
    ['contact', { createdAt: ['05.03.2024', ''] }, { createdAt: { $gte: day('2024-03-05') } }],
    // So the date field of a phone gives it.
    ['contact', { createdAt: ['2024-03-05', ''] }, { createdAt: { $gte: day('2024-03-05') } }],
    ['deal', { budget_start: ['1500.75', ''] }, { budget_start: 1500.75, budget_end: '' }],
    ['deal', { budget_start: ['0', ''] }, { budget_start: 0 }],
    ['deal', {}, { lead_perc_start: 0, lead_perc_end: 100, paid: { start: Number.NaN, end: Number.NaN } }],
    ['deal', { task_count: 'true' }, { task_count: { $exists: true, $gt: 0 } }],
    ['deal', { task_count: 'false' }, { task_count: { $in: [null, 0] } }],
    ['project', { task_count: 'overdue' }, { task_overdue: true }],
    ['project', { project_pipeline: 'p1', lead_line: 's1' }, { project_pipeline: 'p1', lead_line: 's1' }],
    ['deal', { paymentStatus: 'true', paid: ['10.5', ''] }, { paymentStatus: true, paid: { start: 10.5 } }],
    ['deal', { debtStatus: 'false' }, { debtStatus: false }],
    ['product', { type: '0', priceFrom: ['1.5', ''] }, { type: 0, priceFrom: 1.5, priceTo: Number.NaN }],
  ])('%s %j', (kind, values, asked) => expect(buildCriteria(forms[kind], values, context)).toMatchObject(asked))

  test('a search for what nobody answers names no key', () => {
    // Both 'none' and a range of two empty strings count as unanswered. customFields is missing
    // because this context defines no such fields.
    const search = buildCriteria(forms.deal, { debtStatus: 'none', date: ['', ''] }, context)
    for (const key of ['debtStatus', 'paymentStatus', 'task_count', 'date', 'createdAt', 'customFields'])
      expect(search).not.toHaveProperty(key)
  })

  test('a tag that nobody has made is searched by what no record has', () => {
    // Of the two chosen names only vip is among the known tags.
    const search = buildCriteria(
      forms.contact,
      { tagIds: ['new', 'vip'] },
      { ...context, tags: [{ _id: 't1', name: 'vip' }] },
    )
    // The known tag becomes its id and comes first, though it was chosen second. The unknown one
    // keeps its name behind a '#', so the search still asks for it and does not widen.
    expect(search.tagIds).toEqual(['t1', '#new'])
  })

  test("of the company's own fields only the filled ones are asked", () => {
    // The cast is needed because the object holds just the keys that matter here.
    const city = { _id: 'city', type: 'input', name: 'City', content: 'text' } as CustomFieldDefinition
    const note = { ...city, _id: 'note' }
    const withFields = { ...context, definitions: [city, note] }
    // The filled fields are grouped by their type, here input. toMatchObject compares the length
    // of arrays too, so an entry for the empty note would fail the test.
    expect(buildCriteria(forms.contact, { customFields: { city: ['Bakı'], note: [''] } }, withFields)).toMatchObject({
      customFields: { input: [{ _id: 'city', type: 'input', content: 'text', value: 'Bakı' }] },
    })
    // When no field is filled, the key itself is missing, not merely empty.
    expect(buildCriteria(forms.contact, { customFields: { city: [''] } }, withFields)).not.toHaveProperty(
      'customFields',
    )
  })
})

describe('tasks', () => {
  // Monday to Sunday of the week before now, both days included.
  const week = { $gte: day('2026-03-02'), $lte: endOf('2026-03-08') }
  // toEqual is strict here, so each row lists the whole criteria. A deadline with both bounds
  // stays one range under deadline, but with only a first day it moves to date_start. A chosen
  // company is asked for as company_id, after the kind of the picked record. The last row shows
  // that 'none', '', [] and false all leave no key.
  test.each<[string, FilterValues, object]>([
    ['late ones', { done: 'overdue' }, { done: false, isPast: true }],
    [
      'late ones of a week',
      { done: 'overdue', deadline: ['02.03.2026', '08.03.2026'] },
      { done: false, isPast: true, deadline: week },
    ],
    [
      'late ones from a day on',
      { done: 'overdue', deadline: ['02.03.2026', ''] },
      { done: false, isPast: true, date_start: day('2026-03-02') },
    ],
    ['those of a week', { deadline: ['02.03.2026', '08.03.2026'] }, { deadline: week }],
    ['open ones', { done: 'undone' }, { done: false }],
    ['of a company', { contact_id: { kind: 'company', record: { id: 'c1', name: '' } } }, { company_id: 'c1' }],
    ['recurring calls', { tasktype: 'call', recurring: true }, { tasktype: 'call', recurring: true }],
    ['nothing again', { tasktype: 'none', mission: '', tagIds: [], recurring: false }, {}],
  ])('%s', (_, values, asked) => expect(buildCriteria(forms.task, values, context)).toEqual(asked))
})

describe('who sees which controls', () => {
  test('a group sees those of its fields, and a picker only with the right to those records', () => {
    // The expected list is what root sees minus three ids, so the test also proves that no other
    // control disappears or moves. The two withheld fields take away contact_number and
    // checkContactLead, and the closed companies module takes away the company picker.
    expect(ids('contact', {}, { rights: group({ contact: ['phones', 'leads'] }, ['companies']) })).toEqual(
      ids('contact').filter(id => !['contact_number', 'checkContactLead', 'company_name'].includes(id)),
    )
    // Even a group from which nothing is withheld does not get this control.
    expect(ids('project', {}, { rights: group({}) })).not.toContain('contactSourceLead')
    // Withholding sale_price also removes the control for buy_price.
    expect(ids('product', {}, { rights: group({ product: ['stores', 'sale_price'] }) })).toEqual(
      ids('product').filter(id => !['store_select', 'sale_price', 'buy_price'].includes(id)),
    )
  })

  // A control can depend on a whole module or on one field of it: product_or_barcode goes both
  // when offer has no actions and when only its products field is withheld.
  test.each<[Searched, string, Rights]>([
    ['contact', 'checkContactLead', group({}, ['leads'])],
    ['company', 'checkCompanyLead', group({}, ['leads'])],
    ['deal', 'product_or_barcode', group({}, ['offer'])],
    ['deal', 'product_or_barcode', group({ offer: ['products'] })],
    ['deal', 'debt_status', group({ leads: ['status'] })],
  ])('a search for a %s offers no %s to whom it would be refused', (kind, id, rights) => {
    // Proves first that full rights show the control. Otherwise a misspelt id would pass the next
    // check.
    expect(ids(kind, {}, { rights: group({}) })).toContain(id)
    expect(ids(kind, {}, { rights })).not.toContain(id)
  })

  test('what a person may not see is not asked, even if it stood in the form', () => {
    const rights = group({ contact: ['phones'] })
    // The typed '050' is dropped, but the key stays with its empty value, as in an untouched form.
    expect(buildCriteria(forms.contact, { phones: '050' }, { ...context, rights })).toMatchObject({ phones: '' })
  })

  test('the search page, the panel and the dialog differ', () => {
    // The shared context has the panel as host, so the calls without a host in this test speak of
    // the panel.
    expect(ids('contact', {}, { host: 'page' })).not.toContain('contact_createdAt')
    expect(ids('contact')).toContain('contact_createdAt')
    // On the page these controls stand there from the start. In the panel, payment appears only
    // once paymentStatus is answered, and fail_reason_search is there with the status 'false'.
    expect(ids('deal', {}, { host: 'page' })).toEqual(expect.arrayContaining(['payment', 'debt', 'fail_reason_search']))
    expect(ids('deal')).not.toContain('payment')
    expect(ids('deal', { paymentStatus: 'true' })).toContain('payment')
    expect(ids('deal', { status: 'false' })).toContain('fail_reason_search')
  })

  test('a board shows its own pipeline, and hides the status without forgetting it', () => {
    // The pipeline of the board wins over the chosen p1, and the stage s1 that was chosen with p1
    // is emptied. The status has no control on a board but keeps its value, unlike a control that
    // is hidden for lack of rights.
    const onBoard = { ...context, boardPipeline: 'p2' }
    expect(ids('deal', {}, onBoard)).not.toContain('lead_status')
    expect(buildCriteria(forms.deal, { status: 'true', lead_pipeline: 'p1', lead_line: 's1' }, onBoard)).toMatchObject({
      status: 'true',
      lead_pipeline: 'p2',
      lead_line: '',
    })
  })
})

test('what another choice takes away is empty when it comes back', () => {
  let values: FilterValues = {}
  const choose = (key: string, value: string) => {
    // Only a control that is shown at this moment can be found, so the order of the calls below
    // matters: each choice has to bring up the next one.
    const control = shownControls(forms.contact, values, context).find(each => each.key === key)!
    // withValue returns the new values, and they have to be kept for the next choice.
    values = withValue(forms.contact, values, control, value, context)
  }
  choose('checkLead', 'true')
  choose('linkedDealStatus', 'false')
  choose('failReason', 'f1')
  expect(buildCriteria(forms.contact, values, context)).toMatchObject({ linkedDealStatus: 'false', failReason: 'f1' })
  // Clearing checkLead takes its dependent answers away for good.
  choose('checkLead', '')
  choose('checkLead', 'true')
  // With linkedDealStatus back at 'none', the control for the fail reason is not shown either,
  // since it needs the answer 'false' there.
  expect(buildCriteria(forms.contact, values, context)).toMatchObject({ linkedDealStatus: 'none', failReason: '' })
  expect(ids('contact', values)).not.toContain('contact_fail_reason_search')
})

test('a list that was opened from a dashboard goes on from what it shows', () => {
  // These are criteria, not form values: the tasks are asked for by a query, which has to be read
  // back as the choice 'false'.
  const search = { status: 'null', responsibleUser: 'u1', project_pipeline: 'p1', task_count: { $in: [null, 0] } }
  const values = valuesOf(forms.project, search, context)
  expect(values).toEqual({ status: 'null', responsibleUser: 'u1', project_pipeline: 'p1', task_count: 'false' })
  // Going there and back must keep all that the list was opened with. toMatchObject allows the
  // keys that unanswered controls add.
  expect(buildCriteria(forms.project, values, context)).toMatchObject(search)
})

// Criteria for nothing still hold '', 'none' or NaN. Read back, these must not look like answers,
// so a value is either missing or equal to the start of its control.
test.each(Object.keys(forms) as Searched[])('the form of a %s that asked for nothing opens untouched', kind => {
  const values = valuesOf(forms[kind], buildCriteria(forms[kind], {}, context), context)
  for (const { key, start } of shownControls(forms[kind], values, context))
    expect([undefined, start]).toContain(values[key])
})

test('rows that are no records are searched by controls of their own', () => {
  // A form can be a plain list of controls, with no kind of record behind it. The needs function
  // decides by the rights who gets the second one.
  const calls = [
    text('number', 'call_number', 'contact.phone'),
    text('mail', 'call_mail', 'contact.email', { needs: rights => rights?.isRoot }),
  ]
  const seller = { ...context, rights: group({}) }
  expect(shownControls(calls, {}, seller).map(({ key }) => key)).toEqual(['number'])
  // A control that is withheld still gives its key, with an empty value.
  expect(buildCriteria(calls, { number: '050' }, seller)).toEqual({ number: '050', mail: '' })
})
