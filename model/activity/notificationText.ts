import { displayTableDateTime } from 'model/platform/dates'
import { cardPath, kindOfType, recordKinds } from 'model/record/recordKinds'
import type { NotificationRecord } from './notifications'

// Of older notifications only the text key tells what happened to what. Each table is tried from its top.

/** The word stands in the key, but not at its very start. */
export const inside = (word: string) => (key: string) => key.indexOf(word, 1) !== -1

export type Rule<Result> = [test: (key: string) => boolean, result: Result]
export const firstOf = <Result>(rules: Rule<Result>[], key: string) => rules.find(([test]) => test(key))?.[1]

const links: Rule<string>[] = [
  [inside('contact'), recordKinds.contact.path],
  [inside('company'), recordKinds.company.path],
  [inside('lead'), recordKinds.deal.path],
  [inside('product'), recordKinds.product.path],
  [inside('project'), recordKinds.project.path],
  [inside('callback'), '/callbackList?id='],
  [inside('call'), '/call?callId='],
  [inside('report'), recordKinds.report.path],
]

/** The record that it speaks of; none for a deleted one. */
export function notificationLink({ lng_key, type, action, kind, main_link }: NotificationRecord): string | undefined {
  if (!main_link) return undefined
  if (type) {
    // Of a note that is gone, the record is still there.
    const isGone = action === 'del' && kindOfType[type] === kind
    return kind && !isGone ? cardPath(kind, main_link) : undefined
  }
  const start = firstOf(links, lng_key)
  return start && !inside('del')(lng_key) ? start + encodeURIComponent(main_link) : undefined
}

/** What fills the places of its text. */
export const notificationValues = (notification: NotificationRecord) => {
  const { user, object, task, newPipe, oldPipe, oldLine, newLine } = notification
  return {
    // Several records that went at once are one text.
    user,
    object,
    objects: object,
    task,
    newPipe,
    oldPipe,
    oldLine,
    newLine,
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
