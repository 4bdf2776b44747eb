import type { Backend } from 'backend/platform/backend'
import { caretaker, worksHere } from 'backend/platform/caretakers'
import { CompanyMe, type Me } from 'backend/platform/me'
import { inSteps } from 'backend/platform/portions'
import { ring } from 'backend/record/bell'
import type { NotificationRecord } from 'model/activity/notifications'
import type { CallbackRecord } from 'model/telephony/calls'
import { Callbacks } from './kinds'

/** Somebody on a page of the company's site wants to be called. The same id is the same request sent again. */
export function newCallback(me: Me, callback: CallbackRecord): true {
  if (me.get(Callbacks, callback._id)) return true
  me.insert(Callbacks, callback)
  return tell(me, callback, { lng_key: 'actions.callback.new' })
}

/** Tells them again before the time that he has chosen: once, also when the back-end was away at that minute. */
export async function remindOfCallbacks(backend: Backend, now = Date.now()) {
  for (const tenant of backend.tenants) {
    const me = new CompanyMe(backend, tenant)
    const { remindTime } = me.tenant.callbackSettings ?? {}
    if (!remindTime) continue
    const near = { start: new Date(now), end: new Date(now + remindTime * 60_000) }
    const soon = await inSteps(() => me.between(Callbacks, 'callDate.date', near))
    const due = soon.filter(({ resolution, reminded }) => !resolution && !reminded)
    me.transaction(() => {
      for (const callback of due) {
        me.change(Callbacks, callback._id, { reminded: true })
        tell(me, callback, { lng_key: 'actions.callback.remind', starts: callback.callDate!.date })
      }
    })
  }
}

/** Those who answer such requests, as far as they still work here. */
export const answerers = (me: Me) =>
  me.tenant.callbackSettings?.assigned.filter(({ userId }) => worksHere(me, userId)) ?? []

/** All who answer; of a request for a call at once those who take calls now, if there are any. */
function tell(me: Me, callback: CallbackRecord, told: Pick<NotificationRecord, 'lng_key' | 'starts'>): true {
  const all = answerers(me)
  const online = callback.now ? all.filter(({ online }) => online) : []
  const people = [online, all].find(({ length }) => length > 0) ?? [{ userId: caretaker(me) }]
  const object = [callback.name, callback.number].filter(Boolean).join(', ')
  for (const { userId } of people) if (userId) ring(me, userId, { ...told, main_link: callback._id, object })
  return true
}
