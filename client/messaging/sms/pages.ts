import { type Pages, page } from 'client/platform/pages'

export const smsPages = {
  sms_settings: page(() => import('./SmsSettings'), 'SmsSettings'),
} satisfies Pages
