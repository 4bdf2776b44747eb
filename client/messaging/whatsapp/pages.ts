import type { Pages } from 'client/platform/pages'

export const whatsappPages = {} satisfies Pages
