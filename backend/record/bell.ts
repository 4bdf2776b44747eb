import { Notifications } from 'backend/activity/kinds'
import type { Backend } from 'backend/platform/backend'
import { Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { push } from 'backend/platform/push'
import { namedText } from 'backend/platform/texts'
import type { NotificationRecord } from 'model/activity/notifications'
import { formOf, notificationLink, notificationValues } from 'model/activity/notificationText'
import { newId } from 'model/platform/ids'
import type { LanguageCode } from 'model/platform/reference'

/** Longer ones do not fit into a push message. */
const longestText = 500

/** What people have been told, until somebody takes it from here to tell them elsewhere too. */
const rung = new WeakMap<Backend, Map<string, NotificationRecord[]>>()

export function takeRung(backend: Backend) {
  const taken = rung.get(backend) ?? new Map<string, NotificationRecord[]>()
  rung.delete(backend)
  return taken
}

/** Whoever takes it the next time has these first. */
export function putBack(backend: Backend, userId: string, notifications: NotificationRecord[]) {
  const people = rung.get(backend) ?? new Map<string, NotificationRecord[]>()
  rung.set(backend, people.set(userId, [...notifications, ...(people.get(userId) ?? [])]))
}

/** As people read it outside of Tolvan, with the page that it leads to. */
export async function told(language: LanguageCode | undefined, notification: NotificationRecord) {
  const values = { ...notificationValues(notification), ...formOf(notification) }
  return { text: await namedText(language, notification.lng_key, values), link: notificationLink(notification) }
}

/** What somebody finds under his bell; where Tolvan is closed, his devices tell him once it is stored. */
export function ring(me: Me, userId: string, said: Omit<NotificationRecord, '_id' | 'read' | 'createdAt'>) {
  const notification = me.insert(Notifications, {
    ...said,
    _id: newId(),
    userId,
    read: false,
    createdAt: new Date(),
  })
  me.afterwards(() => {
    const people = rung.get(me.backend) ?? new Map<string, NotificationRecord[]>()
    rung.set(me.backend, people.set(userId, [...(people.get(userId) ?? []), notification]))
    return push(me.backend, userId, async () => {
      const { text, link } = await told(me.table(Users).get(userId)?.profile.language, notification)
      return { id: notification._id, text: text.slice(0, longestText), link }
    })
  })
}
