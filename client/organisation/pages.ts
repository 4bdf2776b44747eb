import type { Pages } from 'client/platform/pages'

export const organisationPages = {} satisfies Pages
