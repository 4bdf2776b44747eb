import { PhoneEntry } from 'model/contacts/contacts'
import { Receiving } from 'model/messaging/messagingMethods'
import { done, method, publication } from 'model/platform/contract'
import { anyText, Id, Ids, OptionalId, record } from 'model/platform/schema'
import { searchValues } from 'model/record/searchValues'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { CallRecord } from './calls'
import { callDispositions, callStatuses } from './telephony'

/** So many calls or call-back requests stand on a page. */
export const Call_History_Limit = 30

/** A call with whom it was, as far as the person may know. Where its recording lies is told to nobody. */
export const CallRow = CallRecord.pick({
  _id: true,
  userId: true,
  userNumber: true,
  number: true,
  createdAt: true,
  callDuration: true,
  callStatus: true,
  disposition: true,
  readMissed: true,
}).extend({ hasRecording: z.boolean(), ...Caller.shape })
export type CallRow = z.infer<typeof CallRow>

/** What a search for calls asks; empty fields ask nothing. */
export const CallSearch = record({
  /** Parts of the number that called, and of the one that was called. */
  from: anyText(),
  to: anyText(),
  /** Seconds. */
  durationS: z.number(),
  durationE: z.number(),
  createdAt: searchValues.dates,
  callStatus: z.enum([...callStatuses, '']),
  disposition: z.enum([...callDispositions, '']),
  /** Whose numbers are meant. */
  contact: OptionalId.nullable(),
  company: OptionalId.nullable(),
  userId: OptionalId,
  /** Missed calls that nobody has looked at. */
  nonRead: z.boolean(),
}).partial()
export type CallSearch = z.infer<typeof CallSearch>

const addNumber = method([Id, PhoneEntry.shape.number, PhoneEntry.shape.type], done)

export const callHistoryMethods = {
  'read.missedCall': method([Ids], done),
  /** Marks all that such a search finds. */
  'read.allMissedCall': method([CallSearch], done),
  /** Opens the recording of this call for some minutes: `HTTPFileEndpoint` takes it as its token. */
  'get.recordHttpLink': method([Id], z.string()),
  'contact.addNewPhoneNumber': addNumber,
  'company.addNewPhoneNumber': addNumber,
}

/** Which part of a list. */
export const onPage = { pageNum: z.int().min(1), limit: z.int().min(1).max(100) }

export const callHistoryPublications = {
  /** One more than a page has, where there are more. An id finds that call alone. */
  callHistory: publication([record({ searchQuery: CallSearch, ...onPage, callId: OptionalId })], {
    callHistory: CallRow,
  }),
  /** The calls with the numbers behind a record. */
  callHistoryByNumber: publication([record({ kind: Receiving, id: Id, ...onPage })], {
    callHistory: CallRow,
  }),
  /** Today's, of everybody whose calls one sees or of one person. */
  callStatusCounts: publication([OptionalId], {
    callStatusCounts: record({ _id: Id, outgoing: z.number(), incoming: z.number(), noAnswer: z.number() }),
  }),
  /** Who wait now in the queues of everybody, or of one person. */
  totalQueueCallersCount: publication([OptionalId], {
    totalQueueCallersCount: record({ _id: Id, count: z.number() }),
  }),
}
