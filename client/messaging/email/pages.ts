/*
 * Ties page names to their screens; emailView and generalBox both lead to Mailbox.
 */
import { type Pages, page } from 'client/platform/pages'

export const emailPages = {
  emailView: page(() => import('./Mailbox'), 'Mailbox'),
  generalBox: page(() => import('./Mailbox'), 'Mailbox'),
  emailSettings: page(() => import('./EmailSettings'), 'EmailSettings'),
} satisfies Pages
