/*
 * Gives a stored notification its icon, colour and sentence. A record with both a type and an
 * action is handed to entryLook; without either one, its text key is looked up in the two tables
 * below, once for the icon and once for the colour. The two lookups are independent, so they may
 * settle on different words of the same key. The sentence comes from the text key in both cases.
 */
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
import { firstOf, formOf, inside, notificationValues, type Rule } from 'model/activity/notificationText'
import { type EntryLook, entryLook } from './feed/entryLook'
import type { FeedColour } from './feed/FeedLine'

// Of older notifications only the text key tells what happened to what. Each table is tried from its top.

const anywhere = (word: string) => (key: string) => key.includes(word)

/**
 * Order matters where one word contains another: "unsubscribe" stands above "subscribe" and
 * "undone_task" above "done_task". Swapped, the shorter word could claim the key first and an
 * undone task would get the colour of a done one.
 */
const colours: Rule<FeedColour>[] = [
  [inside('_status_back'), 'bg-default'],
  [inside('lead_comp'), 'bg-primary'],
  [inside('project_comp'), 'bg-primary'],
  [inside('lead_fail'), 'bg-danger'],
  [inside('project_fail'), 'bg-danger'],
  [inside('unsubscribe'), 'bg-default'],
  [inside('subscribe'), 'bg-info'],
  [inside('undone_task'), 'bg-default'],
  [inside('done_task'), 'bg-primary'],
  [inside('change_'), 'bg-warning'],
  [inside('add'), 'bg-success'],
  [inside('del'), 'bg-danger'],
  [inside('edit'), 'bg-warning'],
  [inside('missed_call'), 'bg-warning'],
  [inside('callback'), 'bg-warning'],
  [inside('new_payment'), 'bg-success'],
]

/**
 * What happened comes before what it happened to, so "lead_comp" gives a thumb up before the plain
 * "lead" gives a briefcase. A key that names both a task and a lead takes the task's icon, since
 * "task" stands higher.
 */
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

/** A notification looks as the journal's entry does. */
export const notificationLook = ({ type, action, lng_key }: NotificationRecord): EntryLook =>
  type && action ? entryLook(type, action) : { icon: firstOf(icons, lng_key), colour: firstOf(colours, lng_key) }

/**
 * Values from formOf are spread last and replace equally named ones from notificationValues.
 */
export const notificationText = (notification: NotificationRecord): string =>
  textOf(notification.lng_key, { ...notificationValues(notification), ...formOf(notification) })
