/*
 * Shows the task reminders of one period in a dropdown of the top bar. The chosen period is an
 * argument of the notifyTask subscription, so another choice asks for other rows. Rows, count and
 * keepStill come from that same feed, and the number on the icon is therefore that of the chosen
 * period alone. Each task becomes a NavbarRow that closes the list when it is opened.
 */
import {
  type Icon,
  IconAddressBook,
  IconAlarm,
  IconBriefcase,
  IconBuilding,
  IconFolder,
  IconListCheck,
} from '@tabler/icons-react'
import { currentUser } from 'client/platform/account'
import { now } from 'client/platform/clock'
import { useSubscription } from 'client/platform/connection'
import { type TextKey, t } from 'client/platform/texts'
import { Segments } from 'client/ui/Segments'
import { observer } from 'mobx-react-lite'
import { profilePath } from 'model/accounts/userHelpers'
import type { TaskPeriod, TaskReminderRow } from 'model/activity/notifications'
import { showDate } from 'model/platform/dates'
import { useState } from 'react'
import { NavbarList, NavbarRow } from './NavbarList'

/**
 * Holds text keys, which are translated only while drawing. Each value serves both as the id of
 * its segment and as the argument of the subscription.
 */
const periods: { value: TaskPeriod; text: TextKey }[] = [
  { value: 'day', text: 'task.gun' },
  { value: 'week', text: 'task.hefte' },
  { value: 'month', text: 'task.ay' },
  { value: 'last', text: 'task.vaxti_kecmis' },
]

/** What a task hangs on, and how that is said. */
const owners: Record<NonNullable<TaskReminderRow['teyinat_nov']>, { icon: Icon; text: TextKey }> = {
  contact: { icon: IconAddressBook, text: 'task.notifyTaskContact' },
  company: { icon: IconBuilding, text: 'task.notifyTaskCompany' },
  lead: { icon: IconBriefcase, text: 'task.notifyTaskLead' },
  project: { icon: IconFolder, text: 'task.notifyTaskProject' },
}

/** The open tasks of the person, the latest first. */
export const NavbarTaskNotify = observer(function NavbarTaskNotify() {
  const [period, setPeriod] = useState<TaskPeriod>('day')
  const feed = useSubscription('notifyTask', period)
  return (
    <NavbarList
      icon={IconAlarm}
      title={t('task.task_notify')}
      names={{ title: 'header_task', rows: 'scroll_tasks' }}
      count={feed.docs.length}
      tools={() => (
        <Segments<TaskPeriod>
          className="typeButtons"
          label={t('task.task_notify')}
          value={period}
          onChange={setPeriod}
          options={periods.map(({ value, text }) => ({ value, id: value, label: t(text) }))}
        />
      )}
      rows={feed.docs}
      keepStill={feed.keepStill}
      row={(task, close) => <TaskRow key={task._id} task={task} close={close} />}
      empty={t('task.no_notify')}
      allAt={profilePath(currentUser()?.username ?? '')}
    />
  )
})

/**
 * The row turns to "text-danger" once the deadline lies before now(); at the very same millisecond
 * it is still "text-warning".
 */
const TaskRow = observer(function TaskRow({ task, close }: { task: TaskReminderRow; close(): void }) {
  const { teyinat_nov: kind, teyinat_link: id, teyinati, mission, originalDeadline } = task
  // Stays undefined for a task that hangs on nothing, which then gets the list icon and its bare
  // mission as text. The link needs kind and id together: "lead" with the id "a b" gives
  // "/lead/a%20b", and if either is missing it is "/task".
  const owner = kind && owners[kind]
  return (
    <NavbarRow
      icon={owner?.icon ?? IconListCheck}
      colour={originalDeadline.getTime() < now() ? 'text-danger' : 'text-warning'}
      isNew={false}
      time={showDate(originalDeadline, 'DD.MM.YYYY, HH:mm')}
      text={owner && teyinati ? t(owner.text, { nameTask: mission, teyinati }) : mission}
      to={kind && id ? `/${kind}/${encodeURIComponent(id)}` : '/task'}
      onOpen={close}
    />
  )
})
