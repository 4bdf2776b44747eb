import type { Pages } from 'client/platform/pages'

export const taskPages = {} satisfies Pages
