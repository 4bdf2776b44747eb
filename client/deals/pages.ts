import type { Pages } from 'client/platform/pages'

export const dealPages = {} satisfies Pages
