import type { CardRecord } from './cardSpec'

/** What the lists among the changes were when the form was opened: the back-end keeps what others do to them meanwhile. */
export const seenLists = (
  opened: CardRecord,
  changes: object,
): Pick<CardRecord, 'phones' | 'emails' | 'social' | 'tagIds'> =>
  Object.fromEntries(Object.entries(opened).filter(([name, value]) => name in changes && Array.isArray(value)))
