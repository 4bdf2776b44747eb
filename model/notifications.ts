import { z } from 'zod'
import { method, publication } from './contract'
import { NotificationRecord } from './reference'
import { Id, OptionalId, optionalText, record, text } from './schema'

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
}

export const notificationPublications = {
  notifyTask: publication([z.enum(taskPeriods)], { notify_task: TaskReminderRow }),
  thisNavbarNotify: publication([], { notify_navbar: NotificationRecord }),
}
