import {
  type Icon,
  IconAddressBook,
  IconArrowBackUp,
  IconArrowDownLeft,
  IconArrowForwardUp,
  IconArrowUpRight,
  IconBriefcase,
  IconBuilding,
  IconFolder,
  IconListCheck,
  IconMessage2,
  IconPackage,
  IconPhone,
  IconReceipt,
  IconRss,
  IconThumbDown,
  IconThumbUp,
} from '@tabler/icons-react'
import { textOf } from 'client/platform/texts'
import type { NotificationRecord } from 'model/activity/notifications'
import { displayTableDateTime } from 'model/platform/dates'

// The text key of a notification tells what happened to what. Each table is tried from its top.

/** The word stands in the key, but not at its very start. */
const inside = (word: string) => (key: string) => key.indexOf(word, 1) !== -1
const anywhere = (word: string) => (key: string) => key.includes(word)

type Rule<Result> = [test: (key: string) => boolean, result: Result]
const firstOf = <Result>(rules: Rule<Result>[], key: string) => rules.find(([test]) => test(key))?.[1]

const colours: Rule<string>[] = [
  [inside('_status_back'), 'text-muted'],
  [inside('lead_comp'), 'text-green'],
  [inside('project_comp'), 'text-green'],
  [inside('lead_fail'), 'text-danger'],
  [inside('project_fail'), 'text-danger'],
  [inside('unsubscribe'), 'text-muted'],
  [inside('subscribe'), 'text-info'],
  [inside('undone_task'), 'text-muted'],
  [inside('done_task'), 'text-green'],
  [inside('change_'), 'text-warning'],
  [inside('add'), 'text-success'],
  [inside('del'), 'text-danger'],
  [inside('edit'), 'text-warning'],
  [inside('missed_call'), 'text-warning'],
  [inside('callback'), 'text-warning'],
  [inside('new_payment'), 'text-success'],
]

const icons: Rule<Icon>[] = [
  [anywhere('note'), IconMessage2],
  [inside('subscribe'), IconRss],
  [inside('done_task'), IconListCheck],
  [inside('change_'), IconArrowForwardUp],
  [inside('lead_comp'), IconThumbUp],
  [inside('project_comp'), IconThumbUp],
  [inside('lead_fail'), IconThumbDown],
  [inside('project_fail'), IconThumbDown],
  [inside('_status_back'), IconArrowBackUp],
  [anywhere('task'), IconListCheck],
  [anywhere('contact'), IconAddressBook],
  [anywhere('company'), IconBuilding],
  [anywhere('lead'), IconBriefcase],
  [anywhere('product'), IconPackage],
  [anywhere('project'), IconFolder],
  [inside('missed_call'), IconPhone],
  [inside('callback'), IconPhone],
  [inside('expense'), IconArrowUpRight],
  [inside('report'), IconReceipt],
  [inside('income'), IconArrowDownLeft],
]

const links: Rule<string>[] = [
  [inside('contact'), '/contact/'],
  [inside('company'), '/company/'],
  [inside('lead'), '/lead/'],
  [inside('product'), '/product/'],
  [inside('project'), '/project/'],
  [inside('callback'), '/callbackList?id='],
  [inside('call'), '/call?callId='],
  [inside('report'), '/report/'],
]

export const displayColorNotify = ({ lng_key }: NotificationRecord) => firstOf(colours, lng_key)
export const displayIconNotify = ({ lng_key }: NotificationRecord) => firstOf(icons, lng_key)

/** The record that it speaks of; none for a deleted one. */
export function notificationLink({ lng_key, main_link }: NotificationRecord): string | undefined {
  const start = firstOf(links, lng_key)
  return main_link && start && !inside('del')(lng_key) ? start + encodeURIComponent(main_link) : undefined
}

/** What fills the places of its text. */
export const valuesOf = (notification: NotificationRecord) => {
  const { user, object, task, newPipe, oldPipe, oldLine, newLine } = notification
  return {
    // Several records that went at once are one text.
    ...{ user, object, objects: object, task, newPipe, oldPipe, oldLine, newLine },
    time: displayTableDateTime(notification.starts),
    formName: notification.form_name,
    leadName: notification.lead_name,
  }
}

/** Which form of the text it takes. */
export const formOf = ({ context, remindTime }: NotificationRecord) => ({
  gender: context === 'male' || context === 'female' ? context : undefined,
  count: remindTime,
})

export const notificationText = (notification: NotificationRecord): string =>
  textOf(notification.lng_key, { ...valuesOf(notification), ...formOf(notification) })
