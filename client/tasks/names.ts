/** Styles, tests and outside scripts know the fields of the form by these, in each place where it stands. */
export interface TaskFormNames {
  taskType: string
  target: string
  assignee: string
  remindTime: string
  recurring: string
  date: string
  time: string
  duration: string
  mission: string
  description: string
  tags: string
  files: string
  uploaded: string
  done: string
  save: string
}

export const pageAdd: TaskFormNames = {
  ...{ taskType: 'taskType', target: 'task_name', assignee: 'responsibleUser', remindTime: 'remindTime' },
  ...{ recurring: 'recurringTask', date: 'task_date', time: 'task_time_add', duration: 'duration' },
  ...{ mission: 'input_name_task_mission', description: 'contenteditable-task-div', tags: 'tags', done: 'done' },
  ...{ files: 'file_task_download', uploaded: 'taskAddFileDropdown', save: 'addTask' },
}

export const cardAdd: TaskFormNames = {
  ...pageAdd,
  ...{ assignee: 'responsibleUserTask', time: 'task_time', tags: 'tagsInputTaskAdd' },
}

export const pageEdit: TaskFormNames = {
  ...{ taskType: 'taskTypeEdit', target: 'task_name_edit', assignee: 'edit_responsibleUser' },
  ...{ remindTime: 'remindTimeEdit', recurring: 'recurringTaskEdit', date: 'task_date_edit', time: 'task_time_edit' },
  ...{ duration: 'duration_edit', mission: 'input_name_task_mission_edit', tags: 'tags_edit', done: 'done_edit' },
  ...{ description: 'contenteditable-task-div-edit', files: 'file_task_download_edit' },
  ...{ uploaded: 'taskAddFileDropdownEdit', save: 'editTask' },
}

const cardEdit: TaskFormNames = { ...pageEdit, assignee: 'responsibleUserTaskEdit', tags: 'taskModalEditTags' }

/** Several tasks of a card may be edited at once: only the first has the plain names, for a label belongs to one field. */
export const cardEditOf = (taskId: string, isFirst: boolean): TaskFormNames =>
  isFirst
    ? cardEdit
    : (Object.fromEntries(
        Object.entries(cardEdit).map(([field, name]) => [field, field === 'save' ? name : `${name}_${taskId}`]),
      ) as unknown as TaskFormNames)
