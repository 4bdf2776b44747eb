import { Notifications, Users } from 'backend/platform/kinds'
import type { Me } from 'backend/platform/me'
import { push } from 'backend/platform/push'
import { namedText } from 'backend/platform/texts'
import type { NotificationRecord } from 'model/activity/notifications'
import { formOf, notificationLink, valuesOf } from 'model/activity/notificationText'
import { newId } from 'model/platform/ids'

/** Longer ones do not fit into a push message. */
const longestText = 500

/** What somebody finds under his bell; where Tolvan is closed, his devices tell him once it is stored. */
export function ring(me: Me, userId: string, told: Omit<NotificationRecord, '_id' | 'read' | 'createdAt'>) {
  const notification = me.insert(Notifications, {
    ...told,
    ...{ _id: newId(), userId, read: false, createdAt: new Date() },
  })
  me.afterwards(() =>
    push(me.backend, userId, async () => {
      const language = me.table(Users).get(userId)?.profile.language
      const values = { ...valuesOf(notification), ...formOf(notification) }
      const text = await namedText(language, notification.lng_key, values)
      return { id: notification._id, text: text.slice(0, longestText), link: notificationLink(notification) }
    }),
  )
}
