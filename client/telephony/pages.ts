import type { Pages } from 'client/platform/pages'

export const telephonyPages = {} satisfies Pages
