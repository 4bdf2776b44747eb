/*
 * Declares the controls of the task search and the criteria they fill. The status and the deadline
 * translate what was picked through functions of their own, askTaskStatus and askDeadline; the
 * other controls are described by their field, texts and entries alone.
 */
import { choice, days, owner, searchForm, tags, text, tick } from 'client/record/search/controls'
import { can } from 'model/accounts/rights'
import { getDateIntervalQuery, readDate } from 'model/platform/dates'

/** What is late says the clock of the back-end: a list that stays open follows it. */
function askTaskStatus(status: string) {
  if (status === 'none') return {}
  // "overdue" asks for { done: false, isPast: true }, while "undone" gives { done: false } without
  // isPast, so late tasks are not left out there.
  return status === 'overdue' ? { done: false, isPast: true } : { done: status === 'done' }
}

function askDeadline(ends: [string, string]) {
  const { $gte, $lte } = getDateIntervalQuery(...ends) ?? {}
  // Two usable bounds become one range on deadline. With one bound or none, each end is read by
  // itself and goes out under its own name, date_start or date_end.
  return $gte && $lte ? { deadline: { $gte, $lte } } : { date_start: readDate(ends[0]), date_end: readDate(ends[1]) }
}

export const taskSearch = searchForm('task', [
  owner('contact_id', 'task_name_search', 'task.contactName', {
    isOpen: true,
    // One viewing right is enough: somebody who may see deals but neither contacts nor companies
    // meets this need.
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
])
