import { type Action, can, canSee, isTicked, type ModuleName, type Rights } from 'model/accounts/rights'
import { getDateIntervalQuery, readDate } from 'model/platform/dates'
import type { criteria } from 'model/record/criteria'
import type { RecordKind } from 'model/record/recordKinds'
import {
  birthday,
  type Control,
  choice,
  days,
  type Entry,
  type FilterContext,
  type FilterValues,
  from,
  numberIn,
  numbers,
  owner,
  ownFields,
  percents,
  pipeline,
  record,
  stage,
  tags,
  text,
  tick,
  wholeIn,
} from './controls'

const may =
  (module: ModuleName, action: Action = 'show') =>
  (rights: Rights) =>
    can(rights, module, action)
const sees = (module: ModuleName, field: string) => (rights: Rights) => canSee(rights, module, field)
const ticked = (module: ModuleName, field: string) => (rights: Rights) => isTicked(rights, module, field)

/** Is this what the other control holds? */
const has = (name: string, value: string) => (values: FilterValues) => values[name] === value

// Choices that several forms offer

const person = { from: 'people', prompt: ['none', 'contact.cavabdeh_sec'] } as const
const author = { from: 'people', prompt: ['none', 'chooseCreator'] } as const
const group = { from: 'groups', prompt: ['', 'company.kimgorebiler'] } as const
const category = { prompt: ['', 'contact.kateqoria_sec'], entries: [['less', 'kategoriyasi_olmayan']] } as const
const source = { from: 'source', prompt: ['none', 'contact.menbeyi_sec'] } as const
const sourceOrNone = { ...source, entries: [['less', 'menbesi_olmayan']] } as const
const reason = { from: 'failReason', prompt: ['none', 'profile.sebeb_sec'] } as const

const statuses: Entry[] = [
  ['null', 'lead.status_aciq'],
  ['true', 'lead.status_ugurlu'],
  ['false', 'lead.status_ugursuz'],
]
const status = { prompt: ['none', 'lead.status_sec'], entries: statuses } as const

/** Whether a contact or company has deals, in which state, and why they failed. */
const linkedDeals = (hasDeals: string, dealStatus: string, dealReason: string) => [
  choice('checkLead', hasDeals, 'search.uygun_sozlesme', {
    prompt: ['', 'search.uygun_sozlesme'],
    entries: [
      ['true', 'search.movcuddur'],
      ['false', 'search.movcudd_deil'],
    ],
  }),
  choice('linkedDealStatus', dealStatus, 'leadStatus', {
    ...status,
    needs: sees('deals', 'status'),
    when: has('checkLead', 'true'),
  }),
  choice('failReason', dealReason, 'lead.ugursuzluq_sebebi', {
    ...reason,
    needs: sees('deals', 'fail_reason'),
    when: has('linkedDealStatus', 'false'),
    absent: { failReason: '' },
  }),
]

/** Has it been paid, or is something owed? In a panel the sums come out when there are some. */
const money = (kind: 'deals' | 'projects') => {
  const needs = ticked(kind, 'budget')
  const sum = (
    key: 'paid' | 'debt',
    status: 'paymentStatus' | 'debtStatus',
    id: 'payment' | 'debt',
    entries: Entry[],
  ) => [
    choice(status, `${id}_status`, id, {
      prompt: ['none', 'lead.status_sec'],
      entries,
      read: held => (held === 'none' ? {} : { [status]: held === 'true' }),
      absent: {},
      hosts: ['panel'],
      needs,
    }),
    numbers(key, id, id, {
      names: [`lead_${id}Start`, `lead_${id}End`],
      needs,
      when: (values, { host }) => host === 'page' || values[status] === 'true',
    }),
  ]
  return [
    ...sum('paid', 'paymentStatus', 'payment', [
      ['true', 'hasPayment'],
      ['false', 'noPayment'],
    ]),
    ...sum('debt', 'debtStatus', 'debt', [
      ['true', 'hasDebt'],
      ['false', 'noDebt'],
    ]),
  ]
}

const taskCriteria: Record<string, object> = {
  true: { task_count: { $exists: true, $gt: 0 } },
  false: { task_count: { $in: [null, 0] } },
  overdue: { task_overdue: true },
}

/** An empty bound of a budget is an empty text. */
const budgetIn = (typed: string) => (Number.isNaN(wholeIn(typed)) ? '' : wholeIn(typed))

/** What deals and projects are both searched by, in two parts: deals have more between and after them. */
const ofDealsAndProjects = (kind: 'deals' | 'projects') => ({
  first: [
    // Each of the two follows the tick of the other, as groups have been set up.
    record('company', 'company_name', 'lead.sirket_ad', { of: 'company', needs: ticked(kind, 'contacts') }),
    record('contacts', 'contact_name_search_table', 'lead.elaqe_ad', { of: 'contact', needs: ticked(kind, 'company') }),
    text('voen', 'voen', 'sms.company_voen', { absent: {} }),
    numbers('budget_start', 'budget', 'lead.budce', {
      names: ['lead_budgetStart', 'lead_budgetEnd'],
      read: from('budget_start', 'budget_end', budgetIn),
    }),
    ...money(kind),
    choice('status', 'lead_status', 'lead.lead_status', { ...status, isListOnly: true }),
    choice('fail_reason', 'fail_reason_search', 'lead.ugursuzluq_sebebi', {
      ...reason,
      needs: ticked(kind, 'status'),
      when: (values, { host }) => host === 'page' || values.status === 'false',
      isListOnly: true,
    }),
    choice('task_count', 'lead_task_status', 'contact.tapsirig_elave', {
      prompt: ['', 'lead.status_sec'],
      entries: [
        ['true', 'lead.task_var'],
        ['false', 'lead.task_yoxdu'],
        ['overdue', 'hasLateUndoneTask'],
      ],
      read: held => taskCriteria[held] ?? {},
      isOpen: true,
      needs: may('tasks'),
    }),
  ],
  last: [
    days('createdAt', 'createdAt', 'contact.createdAt', { names: ['lead_createdAtStart', 'lead_createdAtEnd'] }),
    days('date', 'dataTo', 'lead.gozlenilen_tarix', { names: ['lead_dateStart', 'lead_dateEnd'] }),
    days('endDay', 'endDay', 'leadEndDay', { names: ['lead_endDayStart', 'lead_endDayEnd'] }),
    choice('groupId', 'groupId', 'lead.kimgorebiler', group),
    tags('tagIds', kind === 'deals' ? 'leadAddTags' : 'projectAddTags', 'search.tag'),
    choice('responsibleUser', 'responsibleUserLead', 'contact.cavabdeh', person),
    choice('contactSource', 'contactSourceLead', 'contact.menbeyi', {
      from: 'source',
      prompt: ['', 'contact.menbeyi_sec'],
      entries: [['none', 'menbesi_olmayan']],
    }),
  ],
})
const ofDeals = ofDealsAndProjects('deals')
const ofProjects = ofDealsAndProjects('projects')

const own = ownFields('customFields', 'customFields', 'search.param', { isOpen: true })

// Tasks

const bothDays = (ends: unknown) => {
  const interval = getDateIntervalQuery(...((ends ?? []) as [string?, string?]))
  return interval?.$gte && interval.$lte ? interval : undefined
}

/** Of tasks that are late already, the deadline is asked for together with that. */
function askTaskStatus(status: string, { now }: FilterContext, { deadline }: FilterValues) {
  if (status === 'none') return {}
  if (status !== 'overdue') return { done: status === 'done' }
  const late = { originalDeadline: { $lte: now } }
  const within = bothDays(deadline)
  return { done: false, ...(within ? { $and: [{ originalDeadline: within }, late] } : late) }
}

function askDeadline(ends: [string, string], _: FilterContext, { done }: FilterValues) {
  const both = bothDays(ends)
  if (both) return done === 'overdue' ? {} : { deadline: both }
  return { date_start: readDate(ends[0]), date_end: readDate(ends[1]) }
}

type Forms = { [Kind in RecordKind]: readonly Control<keyof (typeof criteria)[Kind] & string>[] }

/** All that each kind of record can be searched by, in the order in which it stands on the screen. */
export const filterForms: Forms = {
  contact: [
    text('contactname', 'contact_name_table_simple_search', 'contact.elaqenin_adi_soyadi', { isName: true }),
    record('company', 'company_name', 'lead.sirket_ad', { of: 'company', needs: may('companies') }),
    choice('author', 'creator', 'creator', author),
    choice('responsibleUser', 'responsibleUser', 'contact.cavabdeh', person),
    text('phones', 'contact_number', 'contact.phone'),
    text('emails', 'contact_email', 'contact.email'),
    choice('contactCategory', 'contactCategory', 'contact.kateqoria', { ...category, from: 'contactCategory' }),
    choice('contactSource', 'contactSource', 'contact.menbeyi', { ...source, hosts: ['page'] }),
    choice('contactSource', 'contactSource', 'contact.menbeyi', { ...sourceOrNone, hosts: ['panel'] }),
    ...linkedDeals('checkContactLead', 'contact_lead_status', 'contact_fail_reason_search'),
    text('social', 'web_val_social', 'contact.sosial_sebeke_profili'),
    text('web_site', 'web_val_contact', 'contact.web'),
    choice('gender', 'gender_contact', 'contact.cinsi', {
      prompt: ['none', 'contact.cinsi'],
      entries: [
        ['male', 'profile.male'],
        ['female', 'profile.female'],
      ],
    }),
    birthday('birthday', 'birthday', 'contact.tevelud', { names: ['birthdayMonth', 'birthdayYear'] }),
    text('post', 'post_contact', 'contact.vezife'),
    days('createdAt', 'contact_createdAt', 'contact.createdAt', {
      names: ['contact_createdAtStart', 'contact_createdAtEnd'],
      hosts: ['panel'],
    }),
    tags('tagIds', 'tags_contact', 'search.tag'),
    choice('groupId', 'groupId_contact', 'company.kimgorebiler', group),
    own,
  ],

  company: [
    text('companyname', 'company_name', 'company.sirketin_adi', { isName: true }),
    text('voen', 'voen', 'sms.company_voen', { absent: {} }),
    record('contacts', 'contact_name_search_table', 'lead.elaqe_ad', {
      of: 'contact',
      needs: rights => can(rights, 'contacts', 'show') && isTicked(rights, 'companies', 'company'),
    }),
    choice('author', 'creatorCompany', 'creator', { ...author, absent: { author: '' } }),
    choice('responsibleUser', 'responsibleUserCompany', 'contact.cavabdeh', person),
    text('phones', 'company_number', 'contact.phone'),
    text('emails', 'company_email', 'contact.email'),
    choice('contactCategory', 'contactCategoryCompany', 'contact.kateqoria', { ...category, from: 'companyCategory' }),
    choice('contactSource', 'contactSourceCompany', 'contact.menbeyi', sourceOrNone),
    ...linkedDeals('checkCompanyLead', 'company_lead_status', 'company_fail_reason_search'),
    text('social', 'web_val_social_company', 'contact.sosial_sebeke_profili'),
    text('web_site', 'web_val_company', 'contact.web'),
    days('createdAt', 'company_createdAt', 'contact.createdAt', {
      names: ['company_createdAtStart', 'company_createdAtEnd'],
      hosts: ['panel'],
    }),
    tags('tagIds', 'tags_company', 'search.tag'),
    choice('groupId', 'groupId_company', 'company.kimgorebiler', group),
    own,
  ],

  deal: [
    text('leadname', 'lead_name', 'lead.sozlesme_ad'),
    ...ofDeals.first,
    pipeline('lead_pipeline', 'sector_select_lead_pipeline', 'lead.qif', { isListOnly: true }),
    stage('lead_line', 'sector_select_lead', 'lead.merhele', { needs: ticked('deals', 'pipe'), isListOnly: true }),
    record('product', 'product_or_barcode', 'product.name', { of: 'product', isOpen: true }),
    ...ofDeals.last,
    percents('lead_perc_start', 'lead_perc', 'lead.sozlesme_ehtimali', {
      names: ['lead_perc_start', 'lead_perc_end'],
      read: from('lead_perc_start', 'lead_perc_end', wholeIn),
    }),
    own,
  ],

  project: [
    text('projectname', 'project_name', 'projectname'),
    ...ofProjects.first,
    pipeline('project_pipeline', 'sector_select_lead_pipeline', 'lead.qif', { isListOnly: true }),
    stage('lead_line', 'sector_select_lead', 'lead.merhele', { needs: ticked('projects', 'pipe'), isListOnly: true }),
    ...ofProjects.last,
    own,
  ],

  product: [
    choice('store', 'store_select', 'branch_and_store', {
      from: 'store',
      prompt: ['', 'choose_branch_and_store'],
      absent: {},
      hosts: ['page', 'panel'],
    }),
    // There the quantities are those of the chosen store.
    choice('store', 'store_select', 'branch_and_store', { from: 'store', absent: {}, hosts: ['dialog'] }),
    text('name', 'productName', 'product.name'),
    choice('type', 'select_type', 'product.group', {
      prompt: ['', 'product.chooseType'],
      entries: [
        ['0', 'product.service'],
        ['1', 'product.item'],
      ],
      read: held => ({ type: numberIn(held) }),
    }),
    tags('tagIds', 'tags', 'product.teq', { hosts: ['panel'] }),
    tags('tagIds', 'tags', 'product.teq', { maxLength: 20, hosts: ['page', 'dialog'] }),
    choice('category', 'select_category', 'product.category', {
      from: 'productCategory',
      prompt: ['', 'product.chooseCategory'],
    }),
    numbers('countFrom', 'count', 'product.count', {
      names: ['countFrom', 'countTo'],
      read: from('countFrom', 'countTo', wholeIn),
    }),
    numbers('priceFrom', 'price', 'product.qiymet', {
      names: ['priceFrom', 'priceTo'],
      read: from('priceFrom', 'priceTo', numberIn),
    }),
    choice('tax_type', 'tax_type', 'product.vergi_novu', {
      from: 'tax',
      prompt: ['', 'chooseTaxType'],
      entries: [['none', 'product.vergisiz']],
    }),
    days('createdAt', 'product_createdAt', 'contact.createdAt', {
      names: ['product_createdAtStart', 'product_createdAtEnd'],
    }),
    numbers('sale_priceFrom', 'sale_price', 'product.satis_qiymeti', {
      names: ['sale_priceFrom', 'sale_priceTo'],
      read: from('sale_priceFrom', 'sale_priceTo', numberIn),
    }),
    numbers('buy_priceFrom', 'buy_price', 'buyPrice', {
      names: ['buy_priceFrom', 'buy_priceTo'],
      read: from('buy_priceFrom', 'buy_priceTo', numberIn),
    }),
    text('code', 'product_code', 'productCode'),
    text('barcode', 'barcode', 'product.barcode'),
    choice('groupId', 'userCategory', 'lead.kimgorebiler', group),
    choice('manufacturer', 'manufacturer', 'product_manufacturer', {
      from: 'manufacturer',
      prompt: ['', 'choose_manufacturer'],
      absent: {},
    }),
    choice('supplier', 'supplier', 'supplier', { from: 'supplier', prompt: ['', 'choose_supplier'], absent: {} }),
    choice('country', 'country', 'product_country', { from: 'country', prompt: ['', 'choose_country'], absent: {} }),
    own,
  ],

  task: [
    owner('contact_id', 'task_name_search', 'task.contactName', {
      isOpen: true,
      needs: rights => (['contacts', 'companies', 'deals'] as const).some(module => can(rights, module, 'show')),
    }),
    choice('tasktype', 'taskTypeSearch', 'contact.tasktype', {
      isOpen: true,
      prompt: ['none', 'contact.tasktype'],
      entries: [
        ['topic', 'contact.mesele'],
        ['call', 'contact.zeng'],
        ['meet', 'contact.gorus'],
        ['email', 'contact.email'],
        ['urgent', 'contact.tecili'],
        ['lunch', 'contact.isguzar_nahar'],
        ['other', 'contact.diger'],
      ],
    }),
    choice('done', 'taskStatusSearch', 'task.status_uzre', {
      isOpen: true,
      prompt: ['none', 'task.status_uzre'],
      entries: [
        ['done', 'contact.bitmis'],
        ['undone', 'contact.bitmemis'],
        ['overdue', 'task.vaxti_kecmis'],
      ],
      read: askTaskStatus,
    }),
    text('mission', 'task_name_input_search', 'contact.mission', { isOpen: true }),
    days('deadline', 'dataTo', 'contact.deadline', {
      isOpen: true,
      names: ['task_dateStart', 'task_dateEnd'],
      read: askDeadline,
    }),
    tick('recurring', 'recurringTaskCheckbox', 'recurring', { isOpen: true }),
    tags('tagIds', 'tasksAddTagsSearch', 'search.tag', { isOpen: true }),
  ],
}
