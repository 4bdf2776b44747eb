import {
  choice,
  days,
  type FilterContext,
  type FilterValues,
  owner,
  searchForm,
  tags,
  text,
  tick,
} from 'client/record/search/controls'
import { can } from 'model/accounts/rights'
import { getDateIntervalQuery, readDate } from 'model/platform/dates'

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

export const taskSearch = searchForm('task', [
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
])
