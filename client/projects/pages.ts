import type { Pages } from 'client/platform/pages'

export const projectPages = {} satisfies Pages
