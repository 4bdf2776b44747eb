/*
 * The form for writing and changing a task, with the agenda of the assignee beside it. The state,
 * the saving and the uploads come from useTaskForm; this component binds its values to the fields
 * and adds the buttons. The start worked out from the typed date, time and rule feeds the agenda,
 * the disabled date of a recurring task and RecurrenceFields. The ids and classes come in through
 * names, so that the same form can stand in different places.
 */
import { Button, Checkbox, Input, Switch, Textarea, TextInput } from '@mantine/core'
import { t } from 'client/platform/texts'
import { Form } from 'client/record/add/Form'
import { OwnerPicker } from 'client/record/fields/OwnerPicker'
import { PersonSelect } from 'client/record/fields/selects'
import { TagInput } from 'client/record/fields/TagInput'
import { DateField } from 'client/ui/DateField'
import { dateText } from 'client/ui/dateText'
import { FileInput } from 'client/ui/FileInput'
import { SaveButton } from 'client/ui/SaveButton'
import { Segments } from 'client/ui/Segments'
import { SelectField } from 'client/ui/SelectField'
import { TimeField } from 'client/ui/TimeField'
import { reminderChoices } from 'client/ui/timeText'
import { observer } from 'mobx-react-lite'
import { type TaskType, taskTypes } from 'model/platform/codes'
import { hoursText } from 'model/platform/durations'
import { type ReactNode, useRef } from 'react'
import { Agenda } from './Agenda'
import type { TaskFormNames } from './names'
import { RecurrenceFields } from './RecurrenceFields'
import styles from './TaskForm.module.css'
import { taskIcons, taskTypeName } from './taskTypes'
import { startOf } from './typedTask'
import { type TaskFormOptions, useTaskForm } from './useTaskForm'

/**
 * What is not taken out by name in TaskForm is passed on to useTaskForm, so a new prop that
 * concerns only the drawing has to be taken out there too.
 */
interface TaskFormProps extends TaskFormOptions {
  names: TaskFormNames
  /** Stands below the field for the record. */
  connected?: ReactNode
  /** Closes the form of a task that stays as it was. */
  onCancel?(): void
  /** Further buttons, after the one that saves. */
  buttons?: ReactNode
  /** Whether it can be saved and go on with the next task. */
  canContinue?: boolean
  /** Each draws a part that guards what is typed. */
  guard?(isTyped: () => boolean): ReactNode
}

/** Every task is written here, on its page and on cards, beside the day of whoever has to do it. */
export const TaskForm = observer(function TaskForm(props: TaskFormProps) {
  const {
    names: { ids, classes },
    connected,
    onCancel,
    buttons,
    canContinue,
    guard,
    ...options
  } = props
  // A stored task changes the label of the button that saves, takes the focus into the name and
  // gives its id to the agenda. A given owner removes the picker for the record.
  const { task, owner } = options
  const { element, field, form, typed, busy, isHeld, isTyped, submit, uploads, before } = useTaskForm(options)
  const { tasktype, recurring, task_time, responsibleUser } = typed
  // Can be missing while the date is incomplete, so each use below has a fallback of its own: the
  // agenda keeps the last start, and the rule takes the present moment.
  const start = startOf(typed, before)
  // While a date is being typed, the day beside it stays.
  const lastStart = useRef(start)
  // A ref is enough, because the render that brings a new start also draws it. If there has been
  // no start yet, the agenda is left out.
  lastStart.current = start ?? lastStart.current
  // A running upload holds back both buttons that save, so that a task is not stored without its
  // file. The cancel button and the file field look at busy alone and stay usable during an
  // upload.
  const isBusy = busy || uploads.busy

  // The guard counts a running upload as typed input, so leaving then is treated like leaving
  // unsaved text. The record is required for a new task and for one that had a record before; a
  // stored task without one may stay so. While the task recurs, its date is disabled and shows the
  // start that follows from the rule. The button that saves calls submit with no argument, as true
  // there means going on with the next task.
  return (
    <Form form={{ element, isHeld }} className={styles.form}>
      {guard?.(() => isTyped() || uploads.busy)}
      <div className={styles.columns}>
        <div className={styles.fields}>
          <div className={styles.name}>
            <TypeField value={tasktype} onChange={type => form.setFieldValue('tasktype', type)} />
            <TextInput
              {...field('mission')}
              id={ids.mission}
              label={t('contact.mission')}
              autoFocus={!!task}
              placeholder={taskTypeName(tasktype)}
              autoComplete="off"
              data-autofocus
            />
          </div>
          {!owner && (
            <div>
              <OwnerPicker
                kinds={['contact', 'company', 'deal', 'project']}
                typeId={ids.taskType}
                id={ids.target}
                suggestionClass={classes.suggestion}
                label={t('task.teinat')}
                required={!before || !!before.target.record}
                error={form.errors.target}
                value={typed.target}
                onChange={target => {
                  form.setFieldValue('target', target)
                  // The message spoke of the former choice, so it goes together with it.
                  form.clearFieldError('target')
                }}
              />
              {connected}
            </div>
          )}
          <div className={styles.three}>
            <DateField
              id={ids.date}
              className={classes.dates}
              label={t('startDate')}
              disabled={recurring}
              error={form.errors.deadline}
              value={recurring ? dateText(start) : typed.date}
              onChange={date => form.setFieldValue('date', date)}
            />
            <TimeField
              id={ids.time}
              className={classes.dates}
              label={t('contact.saat')}
              error={!!form.errors.deadline}
              value={typed.time}
              onChange={time => form.setFieldValue('time', time)}
            />
            <SelectField
              id={ids.duration}
              className={classes.dates}
              label={t('contact.muddet')}
              choices={durations}
              value={task_time}
              onChange={duration => form.setFieldValue('task_time', duration)}
            />
          </div>
          <div className={styles.repetition}>
            <Switch
              id={ids.recurring}
              label={t('recurringTask')}
              checked={recurring}
              onChange={event => form.setFieldValue('recurring', event.currentTarget.checked)}
            />
            {recurring && (
              <RecurrenceFields
                ids={ids}
                value={typed.rule}
                start={start ?? new Date()}
                error={form.errors.recurDetails as string | undefined}
                onChange={rule => {
                  // The whole rule is replaced, since RecurrenceFields hands back a complete value
                  // with its change merged in.
                  form.setFieldValue('rule', rule)
                  // The message is kept under recurDetails and not under rule, so setting the rule
                  // does not reach it and it has to be cleared by its own name.
                  form.clearFieldError('recurDetails')
                }}
              />
            )}
          </div>
          <div className={styles.two}>
            <PersonSelect
              id={ids.assignee}
              label={t('contact.tapsiriq_verilen_sexs')}
              value={responsibleUser}
              onChange={person => form.setFieldValue('responsibleUser', person)}
            />
            <SelectField
              id={ids.remindTime}
              label={t('remindBeforeDeadline')}
              prompt={{ value: '', label: t('noReminder') }}
              choices={reminderChoices()}
              value={typed.remindTime}
              onChange={minutes => form.setFieldValue('remindTime', minutes)}
            />
          </div>
          <Textarea
            {...field('description')}
            id={ids.description}
            label={t('contact.metn')}
            autosize
            minRows={2}
            maxRows={10}
          />
          <div className={styles.two}>
            <TagInput id={ids.tags} value={typed.tags} onChange={tags => form.setFieldValue('tags', tags)} />
            <Input.Wrapper labelElement="div" label={t('contact.file')}>
              <FileInput
                uploads={uploads}
                variant="default"
                id={ids.files}
                listId={ids.uploaded}
                buttonClass={classes.upload}
                disabled={busy}
                removeMark={({ _id, collection }) => ({
                  id: _id,
                  className: collection === 'task_images' ? classes.removeImage : classes.removeFile,
                })}
              />
            </Input.Wrapper>
          </div>
        </div>
        <div id={ids.agendaHolder} className={`${classes.agenda} ${styles.agenda}`}>
          {lastStart.current && (
            <Agenda
              id={ids.agenda}
              userId={responsibleUser}
              start={lastStart.current}
              task_time={task_time}
              taskId={task?._id}
            />
          )}
        </div>
      </div>
      <footer className={styles.foot}>
        <SaveButton className={classes.save} busy={isBusy} onClick={() => submit()}>
          {task ? t('accounts.save') : t('contact.contactAdd')}
        </SaveButton>
        {canContinue && (
          <Button
            variant="default"
            className={classes.save}
            data-continue
            disabled={isBusy}
            onClick={() => void submit(true)}
          >
            {t('users.addAndContinue')}
          </Button>
        )}
        {onCancel && (
          <Button
            variant="subtle"
            color="gray"
            className="task_edit_cancel close_edit_task"
            disabled={busy}
            onClick={onCancel}
          >
            {t('cancel')}
          </Button>
        )}
        {buttons}
        <Checkbox
          id={ids.done}
          className={styles.done}
          label={t('contact.bitmis_kimi_qeyd')}
          checked={typed.done}
          onChange={event => form.setFieldValue('done', event.currentTarget.checked)}
        />
      </footer>
    </Form>
  )
})

/**
 * The value is held by the form; choosing a picture only reports the type, and the new one comes
 * back as a prop.
 */
interface TypeFieldProps {
  value: TaskType
  onChange(type: TaskType): void
}

/** The kinds of task as pictures, with the name of the chosen one above them. */
const TypeField = observer(function TypeField({ value, onChange }: TypeFieldProps) {
  return (
    <Input.Wrapper
      labelElement="div"
      label={
        <>
          {t('contact.tasktype')} <span className={styles.type}>{taskTypeName(value)}</span>
        </>
      }
    >
      <Segments
        className={styles.types}
        label={t('contact.tasktype')}
        value={value}
        onChange={onChange}
        options={taskTypes.map(type => {
          // The capital letter matters: JSX would take a lower-case name for an HTML element.
          const Icon = taskIcons[type]
          // The option shows nothing but a picture, so the name is given both as the tooltip and
          // as the label for screen readers.
          const title = taskTypeName(type)
          return {
            value: type,
            title,
            'aria-label': title,
            className: 'choosetype',
            'data-type': type,
            label: <Icon />,
          }
        })}
      />
    </Input.Wrapper>
  )
})

/**
 * Quarter hours from 15 minutes at index 0 to 1425, or 23:45, at index 94. A full day is not
 * offered, and CalendarGrid stops a resize at the same bound.
 */
const durations = Array.from({ length: 95 }, (_, index) => {
  const minutes = (index + 1) * 15
  // The text is both the value and the label. A resize in CalendarGrid stores its duration through
  // hoursText as well, so a stretched task finds its choice here when it lasts whole quarters of
  // an hour.
  const value = hoursText(minutes)
  return { value, label: value }
})
