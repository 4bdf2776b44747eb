import { type Pages, page } from 'client/platform/pages'

export const emailPages = {
  emailSettings: page(() => import('./EmailSettings'), 'EmailSettings'),
} satisfies Pages
