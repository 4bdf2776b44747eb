/** Styles, tests and outside scripts know the fields of the form by these, in each place where it stands. */
export interface TaskFormNames {
  /**
   * A Record over the whole union: a set of names that leaves out a field does not compile.
   */
  ids: Record<Field | RuleField, string>
  /**
   * Classes may repeat on a page, so they carry no suffix for the single task as ids do.
   */
  classes: Record<'save' | 'dates' | 'suggestion' | 'upload' | 'removeImage' | 'removeFile' | 'agenda', string>
}
/**
 * The fields of every form; those of the recurrence rule stand apart in RuleField, because they
 * are renamed as a group.
 */
type Field =
  | ('taskType' | 'target' | 'assignee' | 'remindTime' | 'recurring' | 'date' | 'time' | 'duration' | 'mission')
  | ('description' | 'tags' | 'files' | 'uploaded' | 'done' | 'agenda' | 'agendaHolder')
export type RuleField = 'recurFreq' | 'monthDay' | 'yearModuleMonth' | 'recurEndDate'

/**
 * Both pageAdd and pageEdit take these ids as they are; only cardEdit changes them, since it may
 * share the document with another form.
 */
const rule = {
  recurFreq: 'recurFreq',
  monthDay: 'monthDay',
  yearModuleMonth: 'yearModuleMonth',
  recurEndDate: 'recurEndDate',
}

/**
 * The base for cardAdd too: a change to an id here also reaches the card, unless cardAdd overrides
 * it.
 */
export const pageAdd: TaskFormNames = {
  ids: {
    taskType: 'taskType',
    target: 'task_name',
    assignee: 'responsibleUser',
    remindTime: 'remindTime',
    recurring: 'recurringTask',
    date: 'task_date',
    time: 'task_time_add',
    duration: 'duration',
    mission: 'input_name_task_mission',
    description: 'contenteditable-task-div',
    tags: 'tags',
    done: 'done',
    files: 'file_task_download',
    uploaded: 'taskAddFileDropdown',
    agenda: 'calendar',
    agendaHolder: 'calendar_tast',
    ...rule,
  },
  classes: {
    save: 'addTask',
    dates: 'agendaTaskDate',
    upload: 'taskDownloadButton',
    agenda: 'removeIdCalendar',
    removeImage: 'deleteimageTask',
    removeFile: 'deletefileTask',
    suggestion: 'search_li',
  },
}

/**
 * The later keys win, so four ids are replaced and the rest, with all classes, come from pageAdd.
 * The agenda is calendar2 because cardEdit, which may be open beside it, uses calendar.
 */
export const cardAdd: TaskFormNames = {
  ...pageAdd,
  ids: {
    ...pageAdd.ids,
    assignee: 'responsibleUserTask',
    time: 'task_time',
    tags: 'tagsInputTaskAdd',
    agenda: 'calendar2',
  },
}

/**
 * Spelled out in full because the names follow no single pattern: task_date becomes
 * task_date_edit, but taskType becomes taskTypeEdit.
 */
export const pageEdit: TaskFormNames = {
  ids: {
    taskType: 'taskTypeEdit',
    target: 'task_name_edit',
    assignee: 'edit_responsibleUser',
    remindTime: 'remindTimeEdit',
    recurring: 'recurringTaskEdit',
    date: 'task_date_edit',
    time: 'task_time_edit',
    duration: 'duration_edit',
    mission: 'input_name_task_mission_edit',
    tags: 'tags_edit',
    done: 'done_edit',
    description: 'contenteditable-task-div-edit',
    files: 'file_task_download_edit',
    uploaded: 'taskAddFileDropdownEdit',
    agenda: 'calendar_edit',
    agendaHolder: 'calendar_tast_edit',
    ...rule,
  },
  classes: {
    suggestion: 'search_li_edit',
    save: 'editTask',
    dates: 'agendaTaskDateEdit',
    upload: 'taskDownloadButtonEdit',
    removeImage: 'deleteimageTaskEdit',
    removeFile: 'deletefileTaskEdit',
    agenda: 'removeIdCalendar_edit',
  },
}

/**
 * Changes the values and keeps the keys: recurFreq: 'recurFreq' with the suffix Edit gives
 * recurFreq: 'recurFreqEdit'. Object.fromEntries forgets which keys there were, hence the cast.
 */
const withSuffix = <Name extends string>(ids: Record<Name, string>, suffix: string) =>
  Object.fromEntries(Object.entries(ids).map(([field, id]) => [field, id + suffix])) as Record<Name, string>

/**
 * The spreads depend on their order: the renamed rule ids must follow pageEdit.ids, or the plain
 * ones would win. For a task t1 that is not the first, cardEditOf adds its suffix on top, so
 * recurFreq ends as recurFreqEdit_t1 and assignee as responsibleUserTaskEdit_t1.
 */
const cardEdit: TaskFormNames = {
  ids: {
    ...pageEdit.ids,
    assignee: 'responsibleUserTaskEdit',
    tags: 'taskModalEditTags',
    agenda: 'calendar',
    // The form for a new task may be open beside it.
    ...withSuffix(rule, 'Edit'),
  },
  classes: { ...pageEdit.classes, dates: 'agendaTaskDate_Edit' },
}

/** Several tasks of a card may be edited at once: only the first has the plain names, for a label belongs to one field. */
export const cardEditOf = (taskId: string, isFirst: boolean): TaskFormNames =>
  isFirst ? cardEdit : { ...cardEdit, ids: withSuffix(cardEdit.ids, `_${taskId}`) }
