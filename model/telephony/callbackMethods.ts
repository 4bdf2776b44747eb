import { callbackResolutions } from 'model/platform/codes'
import { done, method, publication } from 'model/platform/contract'
import { anyText, Id, Ids, OptionalId, record } from 'model/platform/schema'
import { searchValues } from 'model/record/searchValues'
import { Caller } from 'model/staged/callers'
import { z } from 'zod'
import { onPage } from './callHistory'
import { CallbackRecord } from './calls'

/** A visitor who wants to be called, with whom he is, as far as the person may know. */
export const CallbackRow = CallbackRecord.omit({ reminded: true }).extend(Caller.omit({ leads: true }).shape)
export type CallbackRow = z.infer<typeof CallbackRow>

/** Empty fields ask nothing. */
export const CallbackSearch = record({
  number: anyText(),
  name: anyText(),
  /** When he wants to be called: the days, and the time of the day. */
  callDate: searchValues.dates,
  callTimeS: anyText(),
  callTimeE: anyText(),
  createdAt: searchValues.dates,
  resolution: z.enum([...callbackResolutions, '']),
  contact: OptionalId.nullable(),
  company: OptionalId.nullable(),
  nonRead: z.boolean(),
}).partial()
export type CallbackSearch = z.infer<typeof CallbackSearch>

export const callbackMethods = {
  'callback.seen': method([Ids], done),
  'callback.status': method([Id, z.enum(callbackResolutions)], done),
  /** Whether one takes requests for a call at once. */
  'change.callbackSettingsOnline': method([z.boolean()], done),
}

export const callbackPublications = {
  /** One more than a page has, where there are more. An id finds that request alone. */
  callbackHistory: publication(
    [record({ searchQuery: CallbackSearch, ...onPage, callId: OptionalId, today: z.boolean() })],
    { callbacks: CallbackRow },
  ),
}
