import { callbackResolutions } from 'model/platform/codes'
import {
  anyText,
  CreatedAt,
  Id,
  longest,
  OptionalId,
  OwnId,
  openObject,
  optionalText,
  record,
  text,
} from 'model/platform/schema'
import { Customers } from 'model/staged/callers'
import { z } from 'zod'
import { callDispositions, callStatuses } from './telephony'

/** Whether we have reached the company's exchange. */
export const AmiConnectionRecord = record({
  _id: Id,
  connectionResult: record({ success: z.boolean(), errorMessage: optionalText() }),
})
export type AmiConnectionRecord = z.infer<typeof AmiConnectionRecord>

export const CallRecord = record({
  _id: OwnId,
  userId: OptionalId,
  /** The extension or number of our side. */
  userNumber: optionalText(),
  /** The other side, as it can be dialled again; empty where it is withheld. */
  number: anyText().default(''),
  /** Missing where nobody had the number. */
  customers: Customers.optional(),
  createdAt: CreatedAt,
  /** Seconds. */
  callDuration: z.number().default(0),
  callStatus: z.enum(callStatuses).optional(),
  disposition: z.enum(callDispositions).optional(),
  /** The exchange's name for it, which all phones share that ring for one customer. */
  callId: optionalText(),
  /** Nobody answered him, and the company's figures have him by another of these phones. */
  rangToo: z.boolean().optional(),
  recordingUrl: optionalText({ max: longest.link }),
  /** False for a missed call that nobody has looked at. */
  readMissed: z.boolean().optional(),
  asteriskInfo: openObject().optional(),
  fsInfo: openObject().optional(),
})
export type CallRecord = z.infer<typeof CallRecord>

export const CallQueueRecord = record({
  /** Its number at the exchange. */
  _id: Id,
  members: z.array(
    record({
      name: optionalText(),
      /** "dynamic" for people who join and leave. */
      membership: optionalText(),
      extension: text(),
      callsTaken: z.number().optional(),
      status: z.number(),
      interface: optionalText(),
      stateInterface: optionalText(),
      updatedAt: z.date(),
    }),
  ),
  callers: z.array(
    record({
      uniqueId: text(),
      number: text(),
      channel: optionalText(),
      position: z.number().optional(),
      addedAt: CreatedAt,
    }),
  ),
  createdAt: CreatedAt,
})
export type CallQueueRecord = z.infer<typeof CallQueueRecord>

/** A visitor of the company's web site who wants to be called. */
export const CallbackRecord = record({
  _id: OwnId,
  number: text(),
  name: optionalText(),
  /** They want to be called at once. */
  now: z.boolean().default(false),
  callDate: record({ date: z.date(), hour: z.number(), minute: z.number() }).optional(),
  /** The page that he was on. */
  location: optionalText({ max: longest.link }),
  userIp: optionalText(),
  seen: z.boolean().default(false),
  resolution: z.enum(callbackResolutions).optional(),
  /** Those who answer have been told that the time is near. */
  reminded: z.boolean().optional(),
  createdAt: CreatedAt,
})
export type CallbackRecord = z.infer<typeof CallbackRecord>
