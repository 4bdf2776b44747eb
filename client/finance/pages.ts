import type { Pages } from 'client/platform/pages'

export const financePages = {} satisfies Pages
