import type { Pages } from 'client/platform/pages'

export const productPages = {} satisfies Pages
