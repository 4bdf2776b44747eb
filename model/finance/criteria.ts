/*
 * Builds the search criteria of expenses, incomes and reports by spreading shared entries into
 * larger objects, which the kind descriptions then take up as their criteria.
 */
import { common, contains, criterion, is, isPerson, within } from 'model/record/criterion'

const { groupId, createdAt } = common
const ofAll = {
  groupId,
  responsibleUser: isPerson('responsibleUser'),
  tags: criterion('ids', 'holdsAll')('tags'),
}

/**
 * Three keys besides project test the project field, as money stores no deal. Their right stands
 * after the spread, so 'lead' replaces any right that criterion gives.
 */
const ofMoney = {
  ...ofAll,
  createdAt,
  author: is('author'),
  name: contains('name'),
  report: is('report'),
  project: is('project'),
  /** Money names the project that was made from a deal. */
  lead: { ...criterion('choice', 'ofDeal')('project'), right: 'lead' },
  fromDeal: { ...criterion('flag', 'fromDeal')('project'), right: 'lead' },
  lead_pipeline: { ...criterion('choice', 'ofPipeline')('project'), right: 'lead' },
  date: within('date'),
  currency: is('currency'),
  amount: criterion('number', 'is')('amount'),
  category: is('category'),
}

export const expenseCriteria = { ...ofMoney, merchant: is('merchant') }
/**
 * This is the same object as ofMoney, not a copy: an entry added there reaches incomes and
 * expenses alike.
 */
export const incomeCriteria = ofMoney
export const reportCriteria = {
  ...ofAll,
  title: contains('title'),
  startDate: within('startDate'),
  endDate: within('endDate'),
}
