import { kind } from 'backend/platform/kinds'

interface OutgoingRecord {
  _id: string
  channel: string
  /** The mailbox that it leaves. */
  from?: string
  isHandedOver: boolean
  /** How often its gateway has put it off, and until when. */
  delays?: number
  until?: Date
}

/** Messages that have yet to leave, or whose gateway has yet to answer; their ids are those of the messages. */
export const Outgoing = kind<OutgoingRecord>('outgoing', {
  keys: { waiting: ({ channel, from = '', isHandedOver }) => (isHandedOver ? [] : [`${channel} ${from}`]) },
})
