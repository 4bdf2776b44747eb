import type { OpenList } from 'client/record/list/listSpec'

/** Writes to everybody who is ticked. */
export const BulkSms = (_: { list: OpenList }) => null

/** Writes to all whom the list has found, without a tick. */
export const SmsToAll = (_: { list: OpenList }) => null
