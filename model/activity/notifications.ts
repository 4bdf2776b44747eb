import { method, publication } from 'model/platform/contract'
import { CreatedAt, Id, OptionalId, optionalText, record, text } from 'model/platform/schema'
import { kindNames } from 'model/record/recordKinds'
import { z } from 'zod'
import { JournalEntry } from './journal'

/** Something that happened, as the person it concerns is told. The other fields fill the places of the text. */
export const NotificationRecord = record({
  _id: Id,
  lng_key: text(),
  /** What happened to what, as the journal says it. Older ones tell it by their text alone. */
  type: JournalEntry.shape.object_type.optional(),
  action: JournalEntry.shape.action.optional(),
  /** The record that it is about, and of which kind that is. */
  main_link: optionalText(),
  kind: z.enum(kindNames).optional(),
  read: z.boolean().default(false),
  createdAt: CreatedAt,
  user: optionalText(),
  object: optionalText(),
  task: optionalText(),
  newPipe: optionalText(),
  oldPipe: optionalText(),
  newLine: optionalText(),
  oldLine: optionalText(),
  context: optionalText(),
  /** Minutes. */
  remindTime: z.number().optional(),
  /** When the task begins of which it reminds. */
  starts: z.date().optional(),
  form_name: optionalText(),
  lead_name: optionalText(),
})
export type NotificationRecord = z.infer<typeof NotificationRecord>

/** Today, this week, this month, or overdue. */
export const taskPeriods = ['day', 'week', 'month', 'last'] as const
export type TaskPeriod = (typeof taskPeriods)[number]

/** An open task of the person, with the record that it belongs to. */
export const TaskReminderRow = record({
  _id: Id,
  teyinat_nov: z.enum(['contact', 'company', 'lead', 'project']).optional(),
  teyinat_link: OptionalId,
  teyinati: optionalText(),
  mission: text(),
  originalDeadline: z.date(),
})
export type TaskReminderRow = z.infer<typeof TaskReminderRow>

export const notificationMethods = {
  /** Turns the state round. The second argument is the state so far: "true" for read. */
  readNotify: method([Id, z.literal('true').nullable()], z.boolean()),
  /** Read, because the person opened it. */
  readNotifyDiv: method([Id], z.boolean()),
  deleteNotify: method([Id], z.boolean()),
  readAllNotify: method([], z.boolean()),
  removeAllNotify: method([], z.boolean()),
  allNotifyCount: method([], z.number()),
}

export const notificationPublications = {
  notifyTask: publication([z.enum(taskPeriods)], { notify_task: TaskReminderRow }),
  thisNavbarNotify: publication([], { notify_navbar: NotificationRecord }),
  /** So many of the newest. */
  allNotify: publication([z.number().int().min(1)], { notify: NotificationRecord }),
}
