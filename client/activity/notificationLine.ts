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
import { firstOf, formOf, inside, type Rule, valuesOf } from 'model/activity/notificationText'

const anywhere = (word: string) => (key: string) => key.includes(word)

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

export const displayColorNotify = ({ lng_key }: NotificationRecord) => firstOf(colours, lng_key)
export const displayIconNotify = ({ lng_key }: NotificationRecord) => firstOf(icons, lng_key)

export const notificationText = (notification: NotificationRecord): string =>
  textOf(notification.lng_key, { ...valuesOf(notification), ...formOf(notification) })
