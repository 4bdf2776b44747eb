import { done, method, publication } from 'model/platform/contract'
import { anyText, Id, record, text } from 'model/platform/schema'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { AmiConnectionRecord, CallQueueRecord } from './calls'
import { RunningCall } from './followCalls'

/** A call of one's own extension, with whoever is at the other end. */
export const OwnCall = RunningCall.pick({
  _id: true,
  state: true,
  number: true,
  isIncoming: true,
  answeredAt: true,
}).extend({ caller: Caller.optional() })
export type OwnCall = z.infer<typeof OwnCall>

export const CallQueueRow = CallQueueRecord.pick({ _id: true }).extend({
  members: z.array(record({ extension: text(), membership: text().optional() })),
  callers: z.array(record({ uniqueId: text(), number: text() })),
})
export type CallQueueRow = z.infer<typeof CallQueueRow>

// Whose extension it is follows from who asks.
export const phoneMethods = {
  'phone.dial': method([text({ max: 100 })], done),
  'phone.hangUp': method([Id], done),
  /** Who calls, as far as the person may know it. */
  'get.CallingUserInfo': method([anyText({ max: 100 })], Caller),
  /** True joins the queue, false leaves it. */
  'phone.queue': method([Id, z.boolean()], done),
}

export const phonePublications = {
  /** The current one first. */
  ownCalls: publication([], { ownCalls: OwnCall }),
  callQueues: publication([], { callQueues: CallQueueRow }),
  companyAmiConnection: publication([], { amiConnections: AmiConnectionRecord }),
}
