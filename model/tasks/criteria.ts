import { contains, criterion, is, isPerson, isValue, tagged, within } from 'model/record/criterion'

/** All that such records can be searched by. */
export const taskCriteria = {
  ...tagged,
  mission: contains('mission'),
  contact_id: is('contact_id'),
  company_id: is('company_id'),
  lead_id: is('lead_id'),
  tasktype: is('tasktype'),
  responsibleUser: isPerson('responsibleUser'),
  author: is('author'),
  createdAt: within('createdAt'),
  finishedAt: within('finishedAt'),
  deadline: within('deadline'),
  date_start: criterion('date', 'within')('deadline', '$gte'),
  date_end: criterion('date', 'untilDay')('deadline'),
  isPast: criterion('flag', 'isPast')('deadline'),
  done: isValue('done'),
  recurring: isValue('recurring'),
  // Tabs of earlier versions ask by these two.
  originalDeadline: within('deadline'),
  $and: criterion('deadlines', 'withinAll')('deadline'),
}
