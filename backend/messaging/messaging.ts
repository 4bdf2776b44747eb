/*
 * Answers the messaging publications for the person who asks: where records can be reached, and
 * how many messages one record has.
 */
import { feeds } from 'backend/platform/answers'
import { reachOf } from 'backend/staged/reach'
import { missedCallsOf } from 'backend/telephony/callHistory'
import { messagingPublications } from 'model/messaging/messagingMethods'
import { countReceived } from './email/reading'
import { countSms } from './sms/history'
import { chatsOf } from './whatsapp/whatsapp'

export const messagingFeeds = feeds(messagingPublications, {
  reach: (me, kind, ids) => ({
    reach: reachOf(me, kind, ids).map(({ _id, phones, emails }) => ({ _id, phones, emails })),
  }),
  // One row in a list, under the record's own id. `newChats` counts messages, not chats: two chats
  // with 2 and 3 unread ones give 5.
  messageCounts: (me, kind, id) => ({
    message_counts: [
      {
        _id: id,
        emails: countReceived(me, { kind, obj_id: id }),
        sms: countSms(me, kind, id),
        missedCalls: missedCallsOf(me, kind, id),
        newChats: chatsOf(me, kind, id).reduce((count, { unreadCount }) => count + unreadCount, 0),
      },
    ],
  }),
})
