import type { Pages } from 'client/platform/pages'

export const activityPages = {} satisfies Pages
