import type { OpenList } from 'client/record/list/listSpec'

/** Writes to everybody who is ticked. */
export const BulkEmail = (_: { list: OpenList }) => null
