/*
 * Names the telephony pages and gives each a dynamic import, so that its code can be loaded
 * separately.
 */
import { type Pages, page } from 'client/platform/pages'

export const telephonyPages = {
  callbackList: page(() => import('./CallbackList'), 'CallbackList'),
  callbackSettings: page(() => import('./settings/WidgetPage'), 'WidgetPage'),
  callHistoryV2: page(() => import('./CallHistory'), 'CallHistory'),
  sipSettings: page(() => import('./settings/ExchangePage'), 'ExchangePage'),
} satisfies Pages
