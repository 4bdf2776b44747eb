/*
 * Defines the kinds under which notes, journal entries and notifications are stored and found.
 */
import type { EntryKind } from 'backend/platform/entries'
import { kind } from 'backend/platform/kinds'
import type { JournalEntry } from 'model/activity/journal'
import type { NoteRecord } from 'model/activity/notes'
import type { NotificationRecord } from 'model/activity/notifications'

export const Notes = kind<NoteRecord>('notes', { guarded: 'withOwner' })
/** Who reads which entry follows from the records that it speaks of. */
export const Journal: EntryKind<JournalEntry> = {
  name: 'journal',
  // One entry can be found by its actor, by its object and by its main object.
  keysOf: ({ action_user, action_object, main_object }) => [action_user, action_object, main_object],
}
export const Notifications = kind<NotificationRecord & { userId: string }>('notify')
