import { kind } from 'backend/platform/kinds'
import type { AmiConnectionRecord, CallbackRecord, CallQueueRecord } from 'model/telephony/calls'
import type { RunningCall } from 'model/telephony/followCalls'

export const Callbacks = kind<CallbackRecord>('callbacks')
/** The calls that go on; the id is the extension. */
export const RunningCalls = kind<{ _id: string; calls: readonly RunningCall[] }>('running_calls')
export const CallQueues = kind<CallQueueRecord>('callQueues')
export const AmiConnections = kind<AmiConnectionRecord>('amiConnections')
