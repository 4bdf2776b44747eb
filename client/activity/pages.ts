/*
 * Registers the journal and the notifications page, each behind its own dynamic import.
 */
import { type Pages, page } from 'client/platform/pages'

export const activityPages = {
  journal: page(() => import('./JournalPage'), 'JournalPage'),
  notifications: page(() => import('./NotificationsPage'), 'NotificationsPage'),
} satisfies Pages
