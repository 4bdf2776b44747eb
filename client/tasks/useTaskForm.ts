/*
 * Sets up the task form for adding and for editing on top of useRecordForm. Typed values pass
 * through taskMeant, get the uploaded files and tag ids added, and are checked against the schema
 * before they are sent. A new task is sent whole, an edit only as the fields that were touched,
 * plus the files. An owner means that the form stands on the card of a record, which changes the
 * edit method and what is kept for the next task.
 */
import { login } from 'client/platform/login'
import { t } from 'client/platform/texts'
import { useRecordForm } from 'client/record/add/useRecordForm'
import { ofTasks, useAttachments } from 'client/record/attachments'
import type { PickedOwner } from 'client/record/fields/OwnerPicker'
import { tagIdsOf, tagNames } from 'client/record/tags'
import { ownersOf } from 'model/activity/notes'
import { Id } from 'model/platform/schema'
import type { OwnerKind } from 'model/record/recordKinds'
import type { OpenTask, TaskChanges } from 'model/tasks/taskMethods'
import { WrittenTask } from 'model/tasks/tasks'
import { useState } from 'react'
import { newTask, storedAs, type TypedTask, taskMeant, typedOf } from './typedTask'

export interface TaskFormOptions {
  /** The one that is being edited. */
  task?: OpenTask
  /** The record on whose card the form stands. Without it the person chooses one. */
  owner?: { kind: OwnerKind; id: string }
  /** `staysOpen`: the form is there for the next task. */
  onSaved?(staysOpen: boolean): void
}

/** A task belongs to something. */
const Targeted = WrittenTask.extend({ target: Id })

export function useTaskForm({ task, owner, onSaved }: TaskFormOptions) {
  // Computed on the first render only. taskMeant compares the typed rule with this one to decide
  // whether the start may stay where it is, so it must not follow later changes.
  const [before] = useState(() => task && typedOf(task, tagNames(task.tagIds)))
  const target: PickedOwner = owner ? { kind: owner.kind, record: { id: owner.id, name: '' } } : { record: null }
  const start = before ?? newTask(login.userId ?? '', target)
  const uploads = useAttachments(ofTasks, task)

  const open = useRecordForm({
    start,
    schema: Targeted,
    nameField: 'mission',
    means(typed: TypedTask) {
      const files = { images: uploads.idsIn('task_images'), files: uploads.idsIn('task_file') }
      return { ...taskMeant(typed, before), ...files, tagIds: tagIdsOf(typed.tags, task?.tagIds) }
    },
    wrong: {
      target: () => t('lead.teinat_secilmeyib'),
      deadline: () => t('notValidStartDateAndTime'),
      recurDetails: () => t('task.endsBeforeStart'),
    },
    add: {
      method: 'addTask',
      // The target serves the check that something was chosen. The record already names its owner
      // in a field such as contact_id, so the target is not sent.
      args: ({ target: _, ...record }) => [record],
      done: 'contact.tapsiriq_elave_olundu',
    },
    edit: task && {
      method: owner ? 'editTask' : 'editTaskMain',
      args(record, touched) {
        const { images, files, tagIds } = task
        // A single field of the form can stand for several of the record: touching only the time
        // sends deadline, recurring and recurDetails, because they are worked out together. If the
        // date was touched too, the names occur twice and Object.fromEntries folds them into one.
        const names = Object.entries(storedAs).flatMap(([field, names]) =>
          touched(field as keyof TypedTask) ? names : [],
        )
        const changes: TaskChanges = Object.fromEntries(
          [...names, 'images' as const, 'files' as const].map(name => [name, record[name]]),
        )
        // The files and tags as the task had them go along beside the new ones.
        const seen = { images, files, tagIds }
        return owner ? [changes, task._id, seen] : [changes, task._id, ownersOf(record)[0]?.kind ?? 'contact', seen]
      },
      done: 'task.taskEdited',
    },
    onSaved({ staysOpen, typed }) {
      uploads.taken()
      // The form is refilled before the focus moves to its first field and before the caller hears
      // of the save.
      if (!task) beginNext(typed)
      if (staysOpen) open.focusFirst()
      onSaved?.(staysOpen)
    },
  })

  /** How somebody plans stays for the next task; what it is about does not. */
  function beginNext({ date, time, recurring, rule, remindTime, tasktype, done }: TypedTask) {
    // On a card the date, time and type go back to those of a new task; elsewhere they stay as
    // typed.
    const kept = owner ? { recurring, rule, remindTime } : { date, time, recurring, rule, remindTime, tasktype, done }
    const next = { ...newTask(login.userId ?? '', target), ...kept }
    open.form.setValues(next)
    // Makes the refilled values the untouched state. Otherwise the kept ones would count as typed
    // before anybody wrote a word of the next task.
    open.form.resetDirty(next)
  }

  return { ...open, before, uploads }
}
