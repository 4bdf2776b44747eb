/*
 * Names the SMS pages, each loading its module through a dynamic import.
 */
import { type Pages, page } from 'client/platform/pages'

export const smsPages = {
  smsBox: page(() => import('./SmsBox'), 'SmsBox'),
  sms_settings: page(() => import('./SmsSettings'), 'SmsSettings'),
} satisfies Pages
