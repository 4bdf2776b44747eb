import { Choice, common, contains, criterion, is, within } from 'model/record/criterion'
import { z } from 'zod'

const { groupId, createdAt } = common
const ofAll = {
  groupId,
  responsibleUser: is('responsibleUser'),
  tags: criterion(z.array(z.string()), 'holdsAll')('tags'),
}

const ofMoney = {
  ...ofAll,
  createdAt,
  author: is('author'),
  name: contains('name'),
  report: is('report'),
  project: is('project'),
  /** Money names the project that was made from a deal. */
  lead: { ...criterion(Choice, 'ofDeal')('project'), right: 'lead' },
  fromDeal: { ...criterion(z.boolean(), 'fromDeal')('project'), right: 'lead' },
  date: within('date'),
  currency: is('currency'),
  amount: criterion(z.number(), 'is')('amount'),
  category: is('category'),
}

export const expenseCriteria = { ...ofMoney, merchant: is('merchant') }
export const incomeCriteria = ofMoney
export const reportCriteria = {
  ...ofAll,
  title: contains('title'),
  startDate: within('startDate'),
  endDate: within('endDate'),
}
