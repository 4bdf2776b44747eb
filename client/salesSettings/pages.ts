import type { Pages } from 'client/platform/pages'

export const salesSettingsPages = {} satisfies Pages
