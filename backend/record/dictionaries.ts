/*
 * Answers the subscriptions that fill the lists people choose from. A feed gets the person who
 * asks, with the arguments of the subscription, and returns rows under a named key; whatever it
 * reads, it reads through `me`. Some feeds send entries whole, others cut them down to an id and a
 * name or to one language, and a few ask for a right first. `mayTag` is no feed: it decides who
 * may make new tags.
 */
import { ExpenseCategories, IncomeCategories, Merchants, Reports } from 'backend/finance/kinds'
import { Branches, LegalEntities, Stores, Suppliers } from 'backend/organisation/kinds'
import { feeds } from 'backend/platform/answers'
import {
  ContactCategories,
  Countries,
  CustomerTypes,
  Industries,
  LegalTypes,
  TaxTypes,
  UserGroups,
} from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { Pipelines, PlanningPipelines } from 'backend/staged/kinds'
import { visiblePart } from 'model/accounts/rights'
import { type LanguageCode, nameIn, type TranslatedRecord } from 'model/platform/reference'
import { dictionaryPublications } from 'model/record/dictionaryMethods'
import {
  ContactSources,
  CustomFieldsOf,
  FailReasons,
  Manufacturers,
  OwnCompanyCategories,
  OwnContactCategories,
  ProductCategories,
  ProductOptions,
  SizeTypes,
  StoreTypes,
  Tags,
  Taxes,
} from './kinds'
import { likeliest } from './pickers'

const byName = { sort: { name: 1 } } as const
const byValue = { sort: { value: 1 } } as const
const byPlace = { sort: { index: 1 } } as const
const newestFirst = { sort: { createdAt: -1 } } as const

/**
 * Builds a new object instead of deleting fields, so a field that is added to a record later stays
 * out of the answer unless somebody names it here.
 */
const nameOnly = ({ _id, name }: { _id: string; name: string }) => ({ _id, name })

export const dictionaryFeeds = feeds(dictionaryPublications, {
  tags: me => ({ tags: me.find(Tags, {}, byName) }),
  contactCategory: (me, language) => ({
    contact_category: inLanguage(me.find(ContactCategories, {}, byPlace), language),
  }),
  thisContactUserCategory: me => ({ users_contact_categories_local: me.find(OwnContactCategories, {}, byValue) }),
  thisCompaniesUserCategory: me => ({ users_companies_categories: me.find(OwnCompanyCategories, {}, byValue) }),
  thisContactSources: me => ({ users_contact_sources: me.find(ContactSources, {}, byValue) }),
  // User groups are cut to their names, since nothing else about a group is meant to leave through
  // this list.
  user_group_settings: me => ({
    users_groups_data: me.find(UserGroups, {}, byName).map(nameOnly),
  }),
  thisLeadFailes: me => ({ fail_reason: me.find(FailReasons, {}, byName) }),
  pipelineAll: me => ({ user_pipeline: me.find(Pipelines, {}, byPlace) }),
  planningPipelineAll: me => ({ user_planningPipeline: me.find(PlanningPipelines, {}, byPlace) }),
  'productCategory.all': me => ({ productCategories: me.find(ProductCategories, {}, newestFirst) }),
  productOptions: me => ({ productOptions: me.find(ProductOptions, {}, newestFirst) }),
  'tax.all': me => ({ taxes: me.find(Taxes, {}, newestFirst) }),
  'all.manufacturer': me => ({ manufacturer: me.find(Manufacturers, {}, newestFirst) }),
  'all.sizeTypes': me => ({ sizeTypes: me.find(SizeTypes, {}, newestFirst) }),
  'all.storeTypes': me => ({ storeTypes: me.find(StoreTypes, {}, newestFirst) }),
  expenseCategories: me => ({ expense_category: me.find(ExpenseCategories, {}, newestFirst) }),
  incomeCategories: me => ({ income_category: me.find(IncomeCategories, {}, newestFirst) }),
  // The subscription sends the count before the start, while `page` takes the start first.
  // Swapping them would still compile if both are numbers.
  merchants: (me, count, from) => ({
    merchant: me.needs('settings', 'show').page(Merchants, newestFirst, from, count),
  }),
  // Sends the count as a list with a single row. Its fixed id keeps it the same row whenever the
  // number changes.
  merchantCount: me => ({
    merchantCount: [{ _id: 'merchants', count: me.needs('settings', 'show').count(Merchants) }],
  }),
  merchantsByName: (me, typed, except) => ({ merchant_names: merchantsLike(me, typed, except) }),
  'all.reports.for.select': me => ({
    report: me.can('reports', 'show')
      ? me.find(Reports, {}, newestFirst).map(({ _id, title, ...report }) => {
          // The title is taken out beforehand and is sent whatever the group may see. The
          // responsible user and the start date come from what `visiblePart` returns, so they
          // follow the person's rights to fields.
          const { responsibleUser, startDate } = visiblePart(me.rights, 'reports', { _id, ...report })
          return { _id, title, responsibleUser, startDate }
        })
      : [],
  }),
  'all.suppliers.for.select': me => ({ suppliers: me.find(Suppliers, {}, byName).map(nameOnly) }),
  // Of the settings only `stores` goes along; a new setting of a branch has to be added here
  // before a form can use it.
  getBranchesForSelect: me => ({
    branches: me
      .find(Branches, {}, byName)
      .map(({ settings, ...branch }) => ({ ...nameOnly(branch), settings: { stores: settings.stores } })),
  }),
  getLegalEntityForSelect: me => ({
    legalEntity: me
      .find(LegalEntities, {}, { sort: { companyName: 1 } })
      .map(({ _id, companyName }) => ({ _id, companyName })),
  }),
  // `active` is kept beside the name, so whoever gets the list can tell stores in use from the
  // others.
  getStoresForSelect: me => ({
    stores: me
      .find(Stores, {}, byName)
      .map(({ settings, ...store }) => ({ ...nameOnly(store), settings: { active: settings.active } })),
  }),
  customFieldsForGroup: me => ({ users_settings: me.needs('settings', 'show').find(CustomFieldsOf) }),
  // The language comes from the person's profile here, not from the subscription, and the
  // translations themselves are not sent: one name per country is left.
  countries: me => ({
    countries: me
      .find(Countries)
      .map(country => ({ _id: country._id, name: nameIn(country, me.user.profile.language) })),
  }),
  industries: (me, language) => ({ industries: inLanguage(me.find(Industries, {}, byPlace), language) }),
  legalTypes: (me, language) => ({ legaltype: inLanguage(me.find(LegalTypes, {}, byPlace), language) }),
  taxTypes: (me, language) => ({ taxtype: inLanguage(me.find(TaxTypes, {}, byPlace), language) }),
  customerTypes: (me, language) => ({ customertype: inLanguage(me.find(CustomerTypes, {}, byPlace), language) }),
})

/** Whoever may write a record that has tags may make new ones for it. */
export function mayTag(me: Me): boolean {
  // `as const` keeps the names as literals, so that `me.can` gets module names and not plain
  // strings.
  const needed = [
    'contacts',
    'companies',
    'deals',
    'products',
    'tasks',
    'projects',
    'expenses',
    'incomes',
    'reports',
  ] as const
  // One right in one module is enough: somebody who may only edit tasks may make a tag, and so may
  // somebody who only sees the settings. The right to see records does not count.
  return needed.some(module => me.can(module, 'add') || me.can(module, 'edit')) || me.can('settings', 'show')
}

/**
 * Without either right the answer is an empty list, not an error, unlike the feeds that call
 * `needs`. `except` leaves one merchant out; when it is undefined, no id equals it and all likely
 * merchants stay.
 */
function merchantsLike(me: Me, typed: string, except?: string) {
  const maySee = me.can('expenses', 'show') || me.can('settings', 'show')
  return maySee ? likeliest(me, Merchants, 'name', typed, ({ _id }) => _id !== except).map(nameOnly) : []
}

/** Only the variant that was asked for; without one, the entry keeps the name in which it was first written. */
const inLanguage = (entries: TranslatedRecord[], language: LanguageCode): TranslatedRecord[] =>
  entries.map(({ i18n, ...entry }) => ({ ...entry, i18n: i18n?.[language] && { [language]: i18n[language] } }))
