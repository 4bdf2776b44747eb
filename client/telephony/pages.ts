import { type Pages, page } from 'client/platform/pages'

export const telephonyPages = {
  callHistoryV2: page(() => import('./CallHistory'), 'CallHistory'),
  sipSettings: page(() => import('./settings/ExchangePage'), 'ExchangePage'),
} satisfies Pages
