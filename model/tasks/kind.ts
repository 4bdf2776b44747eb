/*
 * Gathers the facts about tasks that code for several kinds of record reads from one object:
 * rights, paths, table columns and search criteria. `satisfies` checks it against the common
 * shape, while `as const` keeps the literal values as types.
 */
import type { ColumnRow } from 'model/record/columnRows'
import type { KindFacts } from 'model/record/kindFacts'
import { taskCriteria } from './criteria'

/**
 * `sortBy` is given apart from `field` because the two can differ: `createdAtDate` is shown, but
 * `createdAt` is sorted by. Columns without `sortBy` name no field to sort by.
 */
const taskColumns: ColumnRow[] = [
  { field: 'action', title: 'task.actions', width: 48, disable_drag: true, isFixed: true },
  { field: 'mission', title: 'lead.mission', sortBy: 'mission', width: 252 },
  { field: 'tasktype', title: 'lead.tasktype', sortBy: 'tasktype' },
  { field: 'deadline', title: 'startDate', sortBy: 'deadline' },
  { field: 'done', title: 'task.done_status', sortBy: 'done' },
  { field: 'responsibleUser', title: 'contact.tapsiriq_verilen_sexs' },
  { field: 'teyinati', title: 'task.teinat', width: 252 },
  { field: 'description', title: 'contact.metn', width: 252 },
  { field: 'createdAtDate', title: 'contact.createdAt', sortBy: 'createdAt' },
  { field: 'finishedAtDate', title: 'task.finishedAt', sortBy: 'finishedAt' },
]

/** What both sides know of a task. */
export const taskKind = {
  module: 'tasks',
  rights: { type: 'task', actions: 'show add edit delete' },
  nameField: 'mission',
  path: '/task',
  listPath: '/task',
  addPath: '/task',
  hasCard: false,
  table: 'task',
  settings: 'taskTable',
  columns: taskColumns,
  criteria: taskCriteria,
  customFields: 'tasks',
  filterType: undefined,
} as const satisfies KindFacts
